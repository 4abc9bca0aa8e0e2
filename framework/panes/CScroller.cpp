/*
 * Surrounds a scrolling pane with bars and a corner box, and carries changes both ways between
 * them. The pane announces its ID, and it is looked up by that ID whenever it is needed, so no
 * pointer can go stale. Changes of size or content run through UpdateScrollBars, which may hide
 * bars and resize the pane before it writes the bars' values. A bar moved by the user arrives in
 * HandleValue and scrolls the pane untold. Scrolls by wheel or key are told, and come back through
 * HandleOther to move the bars.
 */
#include "framework/panes/CScroller.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CScrollBar.h"
#include "framework/panes/CSizeBox.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CScrollMessage.h"

namespace Vantor {
namespace {

const CPaneBuilder<CScroller> builder("CScroller");

std::uint32_t GetFrameKind(const CViewParams& params) {
  const auto kind = static_cast<std::uint32_t>(params.GetFrameStyle(kFrameEmpty));
  // The well replaces only an empty frame; any other style from the layout wins over the
  // attribute.
  const bool well = params.GetScrollerAttributes(kScroller_AllControls) & kScroller_WellFrame;
  return kind == kFrameEmpty && well ? kFrameScrollerWell : kind;
}

}  // namespace

// The frame kind is worked out from params, because attributes_ isn't set yet while the base is
// being built.
CScroller::CScroller(CView* parent, CViewParams& params)
    : CFramePane(parent, params, params.GetFrameInterior(parent), params.GetFrameSize({}),
                 params.GetViewOptions(0), params.GetViewBinding(0), params.GetViewID(CObjID()),
                 GetFrameKind(params)),
      attributes_(params.GetScrollerAttributes(kScroller_AllControls)),
      style_(static_cast<std::uint32_t>(params.GetScrollbarStyle(kScrollbarStyle_Default))),
      gaps_(params.GetScrollerGaps({})) {
  MakeControls();
}

// The parts

CRect CScroller::GetFrameContent() const { return ShrinkBy(GetBounds(), GetEffectiveFrameSizes()); }

void CScroller::MakeControls() {
  const bool xBar = Has(kScroller_XBar);
  const bool yBar = Has(kScroller_YBar);
  const bool box = Has(kScroller_SizeBox);
  const std::int32_t t = GetThickness();
  const CRect all = GetFrameContent();
  // A square at the bottom right, as wide as a bar is thick. With content of 200 by 100 and a
  // thickness of 16 it is {184, 84, 200, 100}. A bar stops at it if the other bar or the size box
  // exists, and otherwise runs on to the edge. Negative gaps count as zero, so they can't push a
  // bar beyond its place.
  const CRect corner = {all.right - t, all.bottom - t, all.right, all.bottom};
  if (xBar) {
    MakeBar(kScrollerHorizontalBar,
            {all.left + std::max(gaps_.left, 0), corner.top,
             (yBar || box ? corner.left : all.right) - std::max(gaps_.right, 0), all.bottom},
            kBind_Bottom | kBind_XSizeable, kScrollbar_Horizontal);
  }
  if (yBar) {
    MakeBar(kScrollerVerticalBar,
            {corner.left, all.top + std::max(gaps_.top, 0), all.right,
             (xBar || box ? corner.top : all.bottom) - std::max(gaps_.bottom, 0)},
            kBind_Right | kBind_YSizeable, kScrollbar_Vertical);
  }
  // Two bars leave a free corner even if no size box was asked for, so the view is made then as
  // well, with true as its last argument.
  if (box || (xBar && yBar)) {
    new CSizeBox(this, corner, 0, kBind_Right | kBind_Bottom, kScrollerSizeBox, true, !box);
  }
}

void CScroller::MakeBar(CObjID id, const CRect& frame, std::uint32_t binding,
                        std::int32_t orientation) {
  // The bars begin with all values zero, and ShowAxis fills them in once there is a pane. The
  // pointers aren't kept: the scroller finds its bars again by ID among its direct subviews.
  if (style_ == kScrollbarStyle_Default) {
    new CScrollBar(this, frame, 0, binding, id, orientation, 0, 0, 0, 0);
  } else {
    new CCustomScrollbar(this, frame, 0, binding, id, style_, orientation, 0, 0, 0, 0, true);
  }
}

CRect CScroller::GetInterior(std::uint32_t interior) const {
  const CRect all = GetFrameContent();
  const std::int32_t t = GetThickness();
  const bool box = Has(kScroller_SizeBox);
  // Gaps at the right and bottom end where the corner begins. With the content of 200 by 100, a
  // thickness of 16 and a right gap of 10, that gap is {174, 84, 184, 100}.
  const std::int32_t right = Has(kScroller_YBar) || box ? all.right - t : all.right;
  const std::int32_t bottom = Has(kScroller_XBar) || box ? all.bottom - t : all.bottom;
  switch (interior) {
    case kInterior_FrameInsertTop:
    case kInterior_FrameInsertLeft:
    case kInterior_FrameInsertBottom:
    case kInterior_FrameInsertRight:
      return CFramePane::GetInterior(interior);
    case kInterior_ScrollerGapLeft:
      return {all.left, all.bottom - t, all.left + gaps_.left, all.bottom};
    case kInterior_ScrollerGapTop:
      return {all.right - t, all.top, all.right, all.top + gaps_.top};
    case kInterior_ScrollerGapRight:
      return {right - gaps_.right, all.bottom - t, right, all.bottom};
    case kInterior_ScrollerGapBottom:
      return {all.right - t, bottom - gaps_.bottom, all.right, bottom};
    default:
      // The pane's place loses room to bars only, not to a size box that stands alone. It goes by
      // the attributes, so a bar that is hidden at the moment still counts here; HideUselessBars
      // hands its room to the pane later.
      return {all.left, all.top, Has(kScroller_YBar) ? all.right - t : all.right,
              Has(kScroller_XBar) ? all.bottom - t : all.bottom};
  }
}

CScrollPane* CScroller::GetScrollPane() const {
  // Null until a pane has announced itself, and also when no scrolling pane with that ID is found
  // inside. Callers have to test for it.
  return scrollPane_ == CObjID() ? nullptr
                                 : dynamic_cast<CScrollPane*>(FindSubview(scrollPane_, true));
}

CScrollbarControl* CScroller::GetHorizontalBar() const {
  return dynamic_cast<CScrollbarControl*>(FindSubview(kScrollerHorizontalBar, false));
}

CScrollbarControl* CScroller::GetVerticalBar() const {
  return dynamic_cast<CScrollbarControl*>(FindSubview(kScrollerVerticalBar, false));
}

CSizeBox* CScroller::GetSizeBox() const {
  return dynamic_cast<CSizeBox*>(FindSubview(kScrollerSizeBox, false));
}

// The bars show the pane

void CScroller::SetScrollPane(CObjID id) {
  scrollPane_ = id;
  UpdateScrollBars();
}

void CScroller::ResizeWithParent(const CRect& delta) {
  // The base goes first, so that the bars are computed from the new sizes.
  CFramePane::ResizeWithParent(delta);
  UpdateScrollBars();
}

// A pane that gets another size may change its content, and ask for this again.
void CScroller::UpdateScrollBars() {
  constexpr int kMostPasses = 4;
  // Set before the test for a running update, so that a nested call leaves its request behind and
  // the outer loop makes another pass.
  outdated_ = true;
  if (updating_) return;
  updating_ = true;
  const ScopeExit done([this] { updating_ = false; });
  // The flag is cleared before the work, not after it, or a request made during the pass would be
  // lost. The limit stops a pane that changes its content at every new size from keeping the loop
  // going forever.
  for (int pass = 0; pass < kMostPasses && std::exchange(outdated_, false); ++pass) {
    if (Has(kScroller_AutoHideScrollBars)) HideUselessBars();
    ShowAxis(GetHorizontalBar(), &CPoint::x);
    ShowAxis(GetVerticalBar(), &CPoint::y);
  }
}

// Useless is a bar when all could be seen without it. The pane gets its place.
void CScroller::HideUselessBars() {
  CScrollPane* pane = GetScrollPane();
  if (!pane) return;
  CView* xBar = FindSubview(kScrollerHorizontalBar, false);
  CView* yBar = FindSubview(kScrollerVerticalBar, false);
  const std::int32_t t = GetThickness();
  // Adding back what the visible bars take gives the room the pane would have without them.
  const std::int32_t lostWidth = yBar && yBar->IsVisible() ? t : 0;
  const std::int32_t lostHeight = xBar && xBar->IsVisible() ? t : 0;
  const std::int32_t width = pane->GetBounds().GetWidth() + lostWidth;
  const std::int32_t height = pane->GetBounds().GetHeight() + lostHeight;
  const CRect& content = pane->GetContent();
  // Each bar takes room from the other axis, so the horizontal one is judged twice. Take a room of
  // 200 by 100, a thickness of 16 and content of 190 by 300: at first the width fits, but the
  // vertical bar is needed and leaves 184, so the horizontal bar is needed too. A third look isn't
  // necessary, since a needed bar can't become useless when the room shrinks.
  bool needsX = xBar && content.GetWidth() > width;
  const bool needsY = yBar && content.GetHeight() > height - (needsX ? t : 0);
  if (xBar && needsY) needsX = content.GetWidth() > width - t;

  if (xBar) xBar->SetVisible(needsX);
  if (yBar) yBar->SetVisible(needsY);
  // The corner goes only when both bars exist and neither is needed; beside a single bar it stays.
  if (CSizeBox* box = GetSizeBox()) box->SetVisible(!xBar || !yBar || needsX || needsY);
  // Only the difference is applied: a bar that stays or stays away gives 0, one that vanishes
  // gives its thickness to the pane, one that appears takes it. The resize may call
  // UpdateScrollBars again, which then only asks for another pass.
  pane->ResizeFrameBy({0, 0, lostWidth - (needsY ? t : 0), lostHeight - (needsX ? t : 0)});
}

void CScroller::ShowAxis(CScrollbarControl* bar, std::int32_t CPoint::*axis) {
  if (!bar) return;
  const CScrollPane* pane = GetScrollPane();
  // With all zeros the range is empty, and the system's bar can't be enabled then.
  if (!pane) return bar->SetValues4(0, 0, 0, 0);
  CPoint line, page;
  pane->GetScrollUnits(line, page);
  const CPoint size = {pane->GetBounds().GetWidth(), pane->GetBounds().GetHeight()};
  // The page size is the whole visible length, while the page step below comes from the pane's
  // scroll units and may be shorter: 200 against 184 for a plain CScrollPane.
  bar->SetValues4(pane->GetScrollPosition().*axis, 0, pane->GetScrollRange().*axis, size.*axis);
  bar->SetArrowStep(line.*axis);
  bar->SetPageStep(page.*axis);
}

bool CScroller::HandleOther(const CMessage& message) {
  const auto* scroll = dynamic_cast<const CScrollMessage*>(&message);
  CScrollPane* pane = GetScrollPane();
  // The source must be this very pane. Scroll messages from others, and all other kinds, go to the
  // base.
  if (!scroll || !pane || message.GetSource() != pane) return CFramePane::HandleOther(message);
  const auto show = [&](CObjID barID, std::int32_t CPoint::*axis) {
    CView* view = FindSubview(barID, false);
    auto* bar = dynamic_cast<CScrollbarControl*>(view);
    // An axis that didn't move keeps its bar as it is, without a redraw.
    if (!bar || scroll->GetScroll().delta.*axis == 0) return;
    bar->AssignValue(scroll->GetScroll().position.*axis);
    view->RefreshAll(true);
  };
  show(kScrollerHorizontalBar, &CPoint::x);
  show(kScrollerVerticalBar, &CPoint::y);
  return true;
}

// The user scrolls the pane

bool CScroller::HandleValue(const CValueMessage& message) {
  const bool horizontal = message.GetID() == kScrollerHorizontalBar;
  if (!horizontal && message.GetID() != kScrollerVerticalBar) {
    return CFramePane::HandleValue(message);
  }
  const auto* change = dynamic_cast<const CValMsg<CNumber>*>(&message);
  CScrollPane* pane = GetScrollPane();
  // A message from a bar ends here even when there is nothing to scroll.
  if (!change || !pane) return true;
  // The beginning, the changes and the end are treated alike: the pane goes to the value that the
  // message carries. The other axis keeps its present position.
  CPoint position = pane->GetScrollPosition();
  (horizontal ? position.x : position.y) = RoundToInt(change->GetValue());
  pane->ScrollTo(position, false);  // the bar is where it should be
  return true;
}

bool CScroller::DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) {
  CScrollPane* pane = GetScrollPane();
  return pane && pane->DoWheel(ForPane(event, *pane), axis, lines);
}

bool CScroller::DoScrollDelta(const CEventInfo& event, const CPoint& delta) {
  CScrollPane* pane = GetScrollPane();
  return pane && pane->DoScrollDelta(ForPane(event, *pane), delta);
}

CEventInfo CScroller::ForPane(const CEventInfo& event, const CScrollPane& pane) const {
  // The location goes from the scroller's coordinates through the context's to the pane's, since
  // the pane may lie several views deep.
  return {pane.ContextToLocal(LocalToContext(event.location)), event.modifiers, event.time};
}

bool CScroller::HandleKey(const CKeyboardMessage& message) {
  // Calls through these pointers are virtual, so a derived scroller that overrides one of the
  // methods gets the key too.
  constexpr std::pair<EKeyCode, void (CScroller::*)()> kKeys[] = {
      {EKeyCode::kPageUp, &CScroller::ScrollPageUp},
      {EKeyCode::kPageDown, &CScroller::ScrollPageDown},
      {EKeyCode::kHome, &CScroller::ScrollHome},
      {EKeyCode::kEnd, &CScroller::ScrollEnd}};
  for (const auto& [key, scroll] : kKeys) {
    if (!message.IsKeyDown(key)) continue;
    (this->*scroll)();
    return true;
  }
  return CFramePane::HandleKey(message);
}

void CScroller::ScrollUnits(std::int32_t lines, std::int32_t pages) {
  CScrollPane* pane = GetScrollPane();
  if (!pane) return;
  CPoint line, page;
  pane->GetScrollUnits(line, page);
  const CPoint position = pane->GetScrollPosition();
  // Only the vertical position changes, and the sum isn't limited here. Page Up from 300 in a
  // plain pane 200 high asks for 300 - 184 = 116.
  pane->ScrollTo({position.x, position.y + lines * line.y + pages * page.y}, true);
}

void CScroller::ScrollLineUp() { ScrollUnits(-1, 0); }
void CScroller::ScrollLineDown() { ScrollUnits(1, 0); }
void CScroller::ScrollPageUp() { ScrollUnits(0, -1); }
void CScroller::ScrollPageDown() { ScrollUnits(0, 1); }

void CScroller::ScrollHome() {
  // Home and End move both axes, unlike the line and page methods, and a pane can set its own ends
  // by overriding the minimum and maximum.
  if (CScrollPane* pane = GetScrollPane()) pane->ScrollTo(pane->GetScrollMinimum(), true);
}

void CScroller::ScrollEnd() {
  if (CScrollPane* pane = GetScrollPane()) pane->ScrollTo(pane->GetScrollMaximum(), true);
}

// Building

void CPaneBuilder<CScroller>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kInterior_ScrollerPane), NAMED(kInterior_ScrollerGapLeft),
                          NAMED(kInterior_ScrollerGapTop), NAMED(kInterior_ScrollerGapRight),
                          NAMED(kInterior_ScrollerGapBottom), NAMED(kScroller_XBar),
                          NAMED(kScroller_YBar), NAMED(kScroller_SizeBox),
                          NAMED(kScroller_WellFrame), NAMED(kScroller_AutoHideScrollBars),
                          NAMED(kScroller_NoControls), NAMED(kScroller_AllControls)});
}

void CPaneBuilder<CScroller>::ResolveSize(CWindow* context, CViewParams& params) {
  const std::uint32_t attributes = params.GetScrollerAttributes(kScroller_AllControls);
  const auto style = static_cast<std::uint32_t>(params.GetScrollbarStyle(kScrollbarStyle_Default));
  const std::int32_t t = CCustomScrollbar::GetThickness(style);
  const std::int32_t bar = CCustomScrollbar::GetMinLength(style);
  const bool xBar = attributes & kScroller_XBar;
  const bool yBar = attributes & kScroller_YBar;
  const std::int32_t box = attributes & kScroller_SizeBox ? GetScrollbarThickness() : 0;
  const CRect gaps = params.GetScrollerGaps({});
  CRect margins = CFramePane::GetEffectiveFrameSizes(GetFrameKind(params), params.GetFrameSize({}));
  // Along a bar its least length and its gaps count, across it the thickness. With a least length
  // of 40, a thickness of 16 and neither frame nor gaps, both bars make 40 by 40, and a vertical
  // bar alone 16 by 40.
  params.CompleteSize(margins.left + margins.right +
                          (xBar   ? bar + gaps.left + gaps.right
                           : yBar ? t
                                  : box),
                      margins.top + margins.bottom +
                          (yBar   ? bar + gaps.top + gaps.bottom
                           : xBar ? t
                                  : box));
  // Added only now, because the size above has already counted the bars. A size box alone adds no
  // margin, which agrees with the pane's place in GetInterior.
  if (yBar) margins.right += t;
  if (xBar) margins.bottom += t;
  DefaultMargins(params, margins);
  CPaneBuilder<CFramePane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CScroller>::Build(CView* parent, CViewParams& params) {
  return new CScroller(parent, params);  // the parent owns it
}

}  // namespace Vantor
