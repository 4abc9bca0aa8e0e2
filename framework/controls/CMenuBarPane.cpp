/*
 * Shows the sub-menus of one menu as a row of titles and opens the one whose title is pressed. The
 * places of the titles are measured on first need and kept in layout_, from which hit testing,
 * highlighting and drawing all read, until InvalidateLayout drops them. The menus themselves are
 * looked up afresh each time, so a change of titles has to be followed by InvalidateLayout. hot_
 * and open_ change only in SetHighlight, which redraws just the titles concerned.
 */
#include "framework/controls/CMenuBarPane.h"

#include <utility>

#include "framework/controls/PopUpMenu.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFrameGraphic.h"
#include "framework/menus/CMenu.h"

namespace Vantor {
namespace {

constexpr TextStyle kTitleStyle = kTextMnemonics | kTextHideMnemonics;

const CPaneBuilder<CMenuBarPane> builder("CMenuBarPane");

}  // namespace

CMenuBarPane::CMenuBarPane(CView* parent, CViewParams& params)
    : CPane(parent, params), font_(params.GetMenuBarFont()) {
  SetInvalidOnActivate(true);
}

void CMenuBarPane::SetBarMenu(CMenu* menu) {
  // The same menu with other titles changes nothing here; that case needs InvalidateLayout.
  if (menu == menu_) return;
  menu_ = menu;
  InvalidateLayout();
}

void CMenuBarPane::InvalidateLayout() {
  layout_.reset();
  InvalidateAll();
}

// Items that aren't menus are left out, so an index into this list is a title's index and not the
// item's index in menu_.
std::vector<CMenu*> CMenuBarPane::GetMenus() const {
  std::vector<CMenu*> menus;
  for (std::uint32_t i = 0; menu_ && i < menu_->GetItemCount(); ++i) {
    if (auto* menu = dynamic_cast<CMenu*>(menu_->GetItem(i))) menus.push_back(menu);
  }
  return menus;
}

// Places

const CMenuBarPane::Layout& CMenuBarPane::GetLayout() {
  if (layout_) return *layout_;
  CSystemPort& port = *GetPort();
  const CFontInfo info = port.GetFontInfo(font_);
  Layout layout;
  layout.textHeight = info.ascent + info.descent;
  layout.pad = port.GetTextWidth("0", font_);
  // Texts stand two pads apart: with a pad of 6 and widths of 20 and 30, the offsets are 12 and 12
  // + 20 + 12 = 44. The frames, one pad wider on each side, then run from 6 to 38 and from 38 to
  // 80, so they meet without overlapping.
  std::int32_t x = 2 * layout.pad;
  for (const CMenu* menu : GetMenus()) {
    const std::int32_t width = port.GetTextWidth(menu->GetText(), font_, kTitleStyle);
    layout.titles.push_back({menu->GetText(), x, width});
    x += width + 2 * layout.pad;
  }
  return layout_.emplace(std::move(layout));
}

CRect CMenuBarPane::GetTitleRect(std::int32_t index) {
  const Layout& layout = GetLayout();
  const CRect& b = GetBounds();
  const std::int32_t top = b.top + (b.GetHeight() - layout.textHeight) / 2;
  CRect rect{b.left, top, b.left, top + layout.textHeight};
  // An index without a title gives a rectangle of no width at the left edge.
  if (index < 0 || index >= static_cast<std::int32_t>(layout.titles.size())) return rect;
  rect.left += layout.titles[index].offset;
  rect.right = rect.left + layout.titles[index].width;
  return rect;
}

CRect CMenuBarPane::GetTitleFrame(std::int32_t index) {
  const CRect text = GetTitleRect(index);
  const std::int32_t pad = GetLayout().pad;
  return {text.left - pad, GetBounds().top, text.right + pad, GetBounds().bottom};
}

std::int32_t CMenuBarPane::TitleAt(const CPoint& p) {
  const auto count = static_cast<std::int32_t>(GetLayout().titles.size());
  for (std::int32_t i = 0; i < count; ++i) {
    if (GetTitleFrame(i).Contains(p)) return i;
  }
  return kNone;
}

// The mouse

void CMenuBarPane::GetHighlight(std::int32_t& hot, std::int32_t& open) const {
  hot = hot_;
  open = open_;
}

void CMenuBarPane::SetHighlight(std::int32_t hot, std::int32_t open, bool redrawNow) {
  CRegion changed;
  const auto change = [&](std::int32_t& index, std::int32_t to) {
    if (index == to) return;
    // Both the title that loses the mark and the one that gets it have to be drawn. kNone must be
    // skipped, as its frame would be a strip at the pane's left edge.
    for (const std::int32_t title : {index, to}) {
      if (title != kNone) changed.Union(GetTitleFrame(title), changed);
    }
    index = to;
  };
  change(hot_, hot);
  change(open_, open);
  if (!changed.IsEmpty()) RefreshInContent(changed, redrawNow);
}

void CMenuBarPane::MouseEnter(const CEventInfo& event) {
  SetHighlight(TitleAt(event.location), open_, true);
}

void CMenuBarPane::HandlePrimaryDown(const CMouseButtonEvent& event) {
  const std::int32_t index = TitleAt(event.location);
  const std::vector<CMenu*> menus = GetMenus();
  // The titles may come from an older layout than the menus, so an index can lie past the end of
  // the menus.
  if (index == kNone || index >= static_cast<std::int32_t>(menus.size())) return;
  const CRect frame = GetTitleFrame(index);
  PopUpMenu(*this, menus[index], event, {frame.left, frame.bottom + 1}, 0, 0, GetCommandTarget(),
            [this, index](bool open) {
              open ? SetHighlight(hot_, index, true) : SetHighlight(kNone, kNone, true);
            });
}

// Drawing

const CBrush* CMenuBarPane::GetBackgroundBrush(CPoint& patternOrigin) const {
  patternOrigin = {};
  return CDrawTools::Get()->GetButtonBrush();
}

void CMenuBarPane::Draw(const CDrawRequest& request) {
  CSystemPort& port = *GetPort();
  port.FillRegion(request.GetRegion(), *CDrawTools::Get()->GetButtonBrush());
  const bool isUsable = CanAct();
  const std::vector<CMenu*> menus = GetMenus();
  const std::vector<Title>& titles = GetLayout().titles;
  // Stops at the shorter list, for the same reason as in HandlePrimaryDown.
  for (std::size_t i = 0; i < titles.size() && i < menus.size(); ++i) {
    const auto index = static_cast<std::int32_t>(i);
    const bool isOpen = isUsable && index == open_;
    const bool isHot = isUsable && index == hot_;
    if (isOpen || isHot) {
      CRect frame = GetTitleFrame(index);
      ++frame.top;
      --frame.bottom;
      port.DrawGraphic(CFrameGraphic(frame, isOpen ? kFrameIn3D : kFrameOut3D));
    }
    CPoint place = GetTitleRect(index).GetTopLeft();
    if (isOpen) place = place + CPoint{1, 1};
    // An open title keeps its normal text even if its menu is disabled; in a pane that can't act,
    // no title counts as open and all are dimmed.
    const bool isDimmed = !isOpen && (!isUsable || !menus[i]->IsEnabled());
    port.DrawString(titles[i].text, place, font_, kAlign_Left, kAnchor_Top,
                    isDimmed ? kTitleStyle | kTextDisabled : kTitleStyle);
  }
}

void CPaneBuilder<CMenuBarPane>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(100, 23);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CMenuBarPane>::Build(CView* parent, CViewParams& params) {
  return new CMenuBarPane(parent, params);
}

}  // namespace Vantor
