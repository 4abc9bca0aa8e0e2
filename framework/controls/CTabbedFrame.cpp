/*
 * Lays out, hit-tests and switches the tabs of a frame that shows one case at a time. The list of
 * shown tabs is built afresh whenever it is needed, so the cases themselves are the only record of
 * it. LayoutTabs stores a rectangle in each shown tab; hit tests and drawing call it first and
 * then go through the tabs in the order of GetTabsFromBack. A press goes from HandlePrimaryDown
 * through PressTab to SelectTabByID, which passes up the value message. Its receivers may delete
 * the frame, so code that goes on after it checks a CViewWatch.
 */
#include "framework/controls/CTabbedFrame.h"

#include <algorithm>
#include <ranges>

#include "framework/controls/PopUpMenu.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/CMessage.h"
#include "framework/panes/CFramePane.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

constexpr std::int32_t kFolderStripHeight = 16;

const CPaneBuilder<CTabbedFrame> builder("CTabbedFrame");

}  // namespace

// GetMetrics fills these by position, so a new order of the fields needs the same change in both
// of its tables.
struct CTabbedFrame::Metrics {
  std::int32_t leftInset;
  std::int32_t rightInset;
  std::int32_t topInset;
  std::int32_t squeezeStep;    // what of each tab is to be seen at least
  std::int32_t textAllowance;  // a tab is that much wider than its title
  std::int32_t leastWidth;
  // With 24, the neighbour of a tab 100 wide begins 76 further on; with -2 and a width of 22, it
  // begins 24 further on.
  std::int32_t overlap;  // less than 0: a gap
};

const CTabbedFrame::Metrics& CTabbedFrame::GetMetrics() const {
  static constexpr Metrics kFolders = {0, 2, 1, 8, 37, 43, 24};
  static constexpr Metrics kIcons = {2, 2, 1, 10, 22, 22, -2};
  return IsIconBar() ? kIcons : kFolders;
}

// For a bar of icons the 30 are the icon row of 25, a line of 1 and 4 to spare around the title:
// ascent 11 and descent 3 give 44. Without a port the font can't be measured, and the height of
// folders is returned.
std::int32_t CTabbedFrame::GetStripHeight(std::int32_t style, CSystemPort* port,
                                          const CFont& boldFont) {
  if (style != kTabStyle_IconBar || !port) return kFolderStripHeight;
  const CFontInfo info = port->GetFontInfo(boldFont);
  return info.ascent + info.descent + 30;
}

// stripHeight_ is computed from boldFont_, so boldFont_ has to stay declared before it in the
// class.
CTabbedFrame::CTabbedFrame(CView* parent, CViewParams& params)
    : CSwitchPane(parent, params),
      style_(static_cast<std::uint32_t>(params.GetTabStyle(kTabStyle_Default))),
      font_(params.GetLabelFont()),
      boldFont_(params.GetBoldLabelFont()),
      stripHeight_(GetStripHeight(params.GetTabStyle(kTabStyle_Default), GetPort(), boldFont_)) {
  SetDrawBuffer(true);
  SetInvalidOnActivate(true);
}

// Tabs

CTabbedPane* CTabbedFrame::GetTab(std::uint32_t index) const {
  return dynamic_cast<CTabbedPane*>(GetCaseByIndex(index));
}

CTabbedPane* CTabbedFrame::GetCurrentTab() const {
  return dynamic_cast<CTabbedPane*>(GetCurrentCase());
}

// SelectTabByID doesn't ask whether a tab is shown, so the current case may be one without a tab.
// Then this is null, and there is neither an option menu nor a title.
const CTabbedPane* CTabbedFrame::GetFrontTab() const {
  const CTabbedPane* current = GetCurrentTab();
  return current && current->IsTabShown() ? current : nullptr;
}

std::vector<CTabbedPane*> CTabbedFrame::GetShownTabs() const {
  std::vector<CTabbedPane*> tabs;
  for (std::uint32_t i = 1; i <= CountCases(); ++i) {
    CTabbedPane* tab = GetTab(i);
    if (tab && tab->IsTabShown()) tabs.push_back(tab);
  }
  return tabs;
}

// The current tab lies on top, and on each side of it the nearer ones over the farther ones. Then
// comes the one that is just being pressed.
std::vector<CTabbedPane*> CTabbedFrame::GetTabsFromBack() const {
  std::vector<CTabbedPane*> tabs = GetShownTabs();
  const auto current = std::ranges::find(tabs, GetCurrentTab());
  // Without a shown current tab the first one lies on top: 1, 2, 3 become 3, 2, 1.
  if (current == tabs.end()) {
    std::ranges::reverse(tabs);
    return tabs;
  }
  // Of tabs 1 to 5 with 3 current, this gives 5, 4 and the next line adds 1, 2; with 3 put on at
  // the end the order is 5, 4, 1, 2, 3. If 5 is being pressed, it moves up to just below 3.
  std::vector<CTabbedPane*> ordered(tabs.rbegin(), std::make_reverse_iterator(current + 1));
  ordered.insert(ordered.end(), tabs.begin(), current);
  std::ranges::stable_partition(ordered,
                                [this](const CTabbedPane* tab) { return tab != pressedTab_; });
  ordered.push_back(*current);
  return ordered;
}

// Selecting the current case again sends no message. The message goes last: receivers find the new
// case in place, and nothing here touches the frame after they may have deleted it.
void CTabbedFrame::SelectTabByID(CObjID id) {
  if (id == GetCurrentCaseID()) return;
  SetCurrentCase(id);
  InvalidateAll();
  PassUpValue(CValueMessage(this, GetID(), kValueCommitted));
}

// A current tab hands over before it is hidden, while GetShownTabs still has it and its neighbours
// can be found. Of 1, 2, 3 with 2 current, 1 takes over; if 1 was current, 2 does; a sole tab
// leaves no case. The message sent on the way may delete the frame or the tab, hence the two
// watches.
void CTabbedFrame::SetTabShown(CTabbedPane* tab, bool shown) {
  if (!tab || tab->IsTabShown() == shown) return;
  CViewWatch frameWatch(this);
  CViewWatch tabWatch(tab);
  if (!shown && tab == GetCurrentTab()) {
    // The one before it, or else the one after it.
    const std::vector<CTabbedPane*> tabs = GetShownTabs();
    const auto place = std::ranges::find(tabs, tab);
    const CTabbedPane* next = place != tabs.begin()     ? *(place - 1)
                              : place + 1 != tabs.end() ? *(place + 1)
                                                        : nullptr;
    SelectTabByID(next ? next->GetID() : CObjID());
  }
  if (tabWatch.IsAlive()) tab->SetTabShown(shown);
  if (frameWatch.IsAlive()) InvalidateAll();
}

// An id whose case is no CTabbedPane gives null, which SetTabShown ignores.
void CTabbedFrame::ShowTabByID(CObjID id, bool shown) {
  SetTabShown(dynamic_cast<CTabbedPane*>(FindCase(id)), shown);
}

// Places

CRect CTabbedFrame::GetInnerRect() const {
  const CRect& b = GetBounds();
  return {b.left + 1, b.top + 1, b.right - 1, b.bottom - 1};
}

CRect CTabbedFrame::GetStripRect() const {
  const CRect inner = GetInnerRect();
  return {inner.left, inner.top, inner.right, inner.top + stripHeight_};
}

CRect CTabbedFrame::GetOptionRect() const {
  const CRect strip = GetStripRect();
  if (!IsIconBar()) return {strip.right - 18, strip.top, strip.right, strip.top + 16};
  return {strip.right - 18, strip.top + kIconRowHeight, strip.right, strip.bottom - 1};
}

// Bounds of 200 by 150 at the origin with folders give {2, 18, 198, 148}. These are the margins
// that ResolveSize of the builder sets, so the two have to change together.
CRect CTabbedFrame::GetInterior(std::uint32_t) const {
  const CRect inner = GetInnerRect();
  return {inner.left + 1, inner.top + stripHeight_ + 1, inner.right - 1, inner.bottom - 1};
}

const CBrush* CTabbedFrame::GetBackgroundBrush(CPoint& patternOrigin) const {
  patternOrigin = {};
  return CDrawTools::Get()->GetTabBrush();
}

// One beside the other as wide as their titles need. When there is no room for that they come
// closer, in proportion, as long as something of each can be seen.
void CTabbedFrame::LayoutTabs() {
  const std::vector<CTabbedPane*> tabs = GetShownTabs();
  if (tabs.empty() || !GetPort()) return;
  const Metrics& m = GetMetrics();
  const CRect strip = GetStripRect();
  const std::int32_t start = strip.left + m.leftInset;
  const std::int32_t end = strip.right - m.rightInset;
  const auto count = static_cast<std::int32_t>(tabs.size());
  // Leaves a strip of squeezeStep for each of the other tabs, so that one long title can't push
  // them all out of sight.
  const std::int32_t room = std::max(end - start - m.squeezeStep * (count - 1), m.leastWidth);

  std::vector<CRect> places;
  std::int32_t x = start;
  for (const CTabbedPane* tab : tabs) {
    // Measured in bold for all tabs, though only the current one is drawn so; otherwise tabs would
    // shift with each selection.
    const std::int32_t wanted =
        IsIconBar() ? m.leastWidth
                    : GetPort()->GetTextWidth(tab->GetTitle(), boldFont_) + m.textAllowance;
    const std::int32_t width = std::max(std::min(wanted, room), m.leastWidth);
    places.push_back({x, strip.top + m.topInset, x + width,
                      strip.top + (IsIconBar() ? kIconRowHeight : stripHeight_)});
    x += width - m.overlap;
  }

  // Squeezing scales the starts so that the last tab ends at the right limit. Three tabs 100 wide
  // in a room from 0 to 200 start at 0, 76 and 152, and the last ends at 252. That is 52 too far,
  // so the last start becomes 100 and the middle one 50. The test for lastStart keeps a single tab
  // from dividing by zero.
  const std::int32_t lastStart = places.back().left - start;
  const std::int32_t newLastStart = lastStart - std::max(0, places.back().right - end);
  if (lastStart > 0 && newLastStart < lastStart) {
    const auto moveTo = [](CRect& place, std::int32_t left) { place.Offset(left - place.left, 0); };
    // From the left, each tab starts at least one squeezeStep after the least start of the one
    // before.
    std::int32_t floor = start;
    for (CRect& place : places) {
      const std::int32_t scaled =
          ((place.left - start) * newLastStart + lastStart / 2) / lastStart + start;
      moveTo(place, std::max(scaled, floor));
      floor += m.squeezeStep;
    }
    // From the right, each tab ends at least one squeezeStep before the limit of the next. This
    // pass comes second, so in a very narrow strip the right limit wins over the left.
    std::int32_t limit = end;
    for (CRect& place : std::views::reverse(places)) {
      moveTo(place, std::min(place.right, limit) - place.GetWidth());
      limit -= m.squeezeStep;
    }
  }
  for (std::size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetTabRect(places[i]);
}

// Folder tabs lose their slanting sides. Icons gain the gap of 2 beside them, so there is no dead
// space in the row.
CRect CTabbedFrame::GetHitRect(const CTabbedPane& tab) const {
  const CRect& rect = tab.GetTabRect();
  return IsIconBar() ? CRect{rect.left - 2, rect.top, rect.right + 2, rect.bottom - 1}
                     : CRect{rect.left + 5, rect.top, rect.right - 14, rect.bottom - 1};
}

// Goes from the front to the back, so where hit rectangles overlap the tab seen on top gets the
// point.
CTabbedPane* CTabbedFrame::FindTabAt(const CPoint& p) {
  if (!GetStripRect().Contains(p)) return nullptr;
  LayoutTabs();
  for (CTabbedPane* tab : std::views::reverse(GetTabsFromBack())) {
    if (GetHitRect(*tab).Contains(p)) return tab;
  }
  return nullptr;
}

CMenu* CTabbedFrame::GetOptionMenu() const {
  return GetFrontTab() ? GetFrontTab()->GetOptionMenu() : nullptr;
}

// The mouse

void CTabbedFrame::SetHotTab(CTabbedPane* tab) {
  // MouseWithin comes here with each move, so only a real change may cause a redraw.
  if (tab == hotTab_) return;
  hotTab_ = tab;
  RefreshInContent(GetStripRect(), true);
}

void CTabbedFrame::SetOptionState(bool pressed, bool rollover) {
  if (pressed == optionPressed_ && rollover == optionRollover_) return;
  optionPressed_ = pressed;
  optionRollover_ = rollover;
  RefreshInContent(GetOptionRect(), true);
}

void CTabbedFrame::MouseEnter(const CEventInfo& event) {
  SetHotTab(FindTabAt(event.location));
  SetOptionState(optionPressed_, GetOptionMenu() && GetOptionRect().Contains(event.location));
}

void CTabbedFrame::MouseLeave() {
  SetOptionState(optionPressed_, false);
  SetHotTab(nullptr);
}

void CTabbedFrame::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct() || !GetStripRect().Contains(event.location)) return;
  // Tabs are asked before the option button, so where both lie the tab gets the press.
  if (CTabbedPane* tab = FindTabAt(event.location)) return PressTab(event, tab);
  const CRect option = GetOptionRect();
  if (!option.Contains(event.location)) return;
  CMessenger* target = GetCurrentTab();
  if (target && target->IsOnDuty()) target = GetTarget();
  // Closing clears the rollover as well, since the pointer may be elsewhere by then; the next move
  // over the frame sets it again.
  PopUpMenu(*this, GetOptionMenu(), event, {option.left + 1, option.bottom}, 0, 0, target,
            [this](bool open) { SetOptionState(open, open && optionRollover_); });
}

// The tab becomes current with the press. Whoever is told may delete any of this.
void CTabbedFrame::PressTab(const CMouseButtonEvent& event, CTabbedPane* tab) {
  // The release has to happen on an exception too, or the tab would stay drawn as pressed. Each
  // step may delete the frame, so the watch is asked before the next one.
  CViewWatch watch(this);
  const auto release = [&] {
    if (!watch.IsAlive()) return;
    pressedTab_ = nullptr;
    RefreshInContent(GetStripRect(), true);
  };
  pressedTab_ = tab;
  try {
    SelectTabByID(tab->GetID());
    if (watch.IsAlive()) RefreshAll(true);
    if (watch.IsAlive()) CViewTracker(this).Track(event);
  } catch (...) {
    release();
    throw;
  }
  release();
}

// Only a bar of icons shows tips for its tabs, as its icons carry no titles; over folders the
// current tip is cleared.
void CTabbedFrame::ShowTip(const CEventInfo& event) {
  const CTabbedPane* tab = IsIconBar() ? FindTabAt(event.location) : nullptr;
  CTip::SetCurrent(tab ? tab->FindTip(IsEnabledNow() ? kTip_Enabled : kTip_Disabled, kTip_Always)
                       : nullptr);
}

// The builder

void CPaneBuilder<CTabbedFrame>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kTabStyle_Default), NAMED(kTabStyle_IconBar)});
}

void CPaneBuilder<CTabbedFrame>::ResolveSize(CWindow* context, CViewParams& params) {
  CSystemPort* port = context;
  const std::int32_t top = 2 + CTabbedFrame::GetStripHeight(params.GetTabStyle(kTabStyle_Default),
                                                            port, params.GetBoldLabelFont());
  // The size is that of the margins alone, with nothing left for a case: 4 by 20 for folders.
  params.CompleteSize(4, top + 2);
  CPaneBuilder<CFramePane>::DefaultMargins(params, {2, top, 2, 2});
  CPaneBuilder<CSwitchPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CTabbedFrame>::Build(CView* parent, CViewParams& params) {
  return new CTabbedFrame(parent, params);
}

}  // namespace Vantor
