/*
 * Runs an outline of rows in a scrolling view: lays the rows out, draws them, and passes mouse,
 * cursor and key events to the row concerned. A point goes through FindRowAt to a row, which gets
 * it relative to its own top left and by default calls back into one of the virtual row methods
 * here. Changes to the shown part of the tree clear laidOut_, and the next RelayoutRows measures
 * it again and sets the content rectangle. The focus, hot, menu and last clicked rows are plain
 * pointers into the tree, so RowRemoved has to run before a row is deleted.
 */
#include "framework/panes/CListSheet.h"

#include <utility>

#include "framework/draw/CCursor.h"
#include "framework/draw/CSystemPort.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"

namespace Vantor {
namespace {

const CPaneBuilder<CListSheet> builder("CListSheet");

}  // namespace

CView* CPaneBuilder<CListSheet>::Build(CView* parent, CViewParams& params) {
  return new CListSheet(parent, params);  // the parent owns it
}

void CListSheet::Dispose() {
  // The rows go first: their removal calls RowRemoved on this sheet, which must still be whole.
  root_.reset();
  CSheet::Dispose();
}

void CListSheet::FinishCreate() {
  // This loads the topmost rows. By default a root without rows refuses to expand and stays
  // collapsed, so rows added later need another SetExpanded.
  GetRoot()->SetExpanded(true);
  RelayoutRows(false);
}

// Rows

std::unique_ptr<CListSheetRoot> CListSheet::CreateRoot() {
  return std::make_unique<CListSheetRoot>(this);
}

CListSheetRoot* CListSheet::GetRoot() {
  // Made on first use and not in the constructor, where a call to the virtual CreateRoot wouldn't
  // reach an override.
  if (!root_) root_ = CreateRoot();
  return root_.get();
}

void CListSheet::RowRemoved(const CListSheetSlot* row) {
  // Rows below a removed node are reported one by one when the node is destroyed, so comparing
  // with this one row is enough. FocusRowChanged is not called for a focus row lost this way.
  for (CListSheetSlot** known : {&focusRow_, &hotRow_, &menuRow_, &lastClicked_}) {
    if (*known == row) *known = nullptr;
  }
  if (!hotRow_) hotPart_ = 0;
}

void CListSheet::RelayoutRows(bool now) {
  // Without an InvalidateLayout since the last time there is nothing to do. Changes below a
  // collapsed node don't get that far.
  if (laidOut_) return;
  const CPoint size = GetRoot()->IsExpanded() ? GetRoot()->GetSubtreeSize() : CPoint{};
  SetContentRect({0, 0, size.y == 0 ? 0 : size.x, size.y}, true);
  // Set after measuring, since GetSubtreeSize may load rows, and loading clears the flag.
  laidOut_ = true;
  RefreshAll(now);
}

void CListSheet::LoadNode(CListSheetNode* node, bool now) {
  if (node->EnsureChildren()) RelayoutRows(now);
}

void CListSheet::ReloadNode(CListSheetNode* node, bool now) {
  // A focus row somewhere below the node is about to be deleted. Clearing it first lets it be
  // deselected, and FocusRowChanged run, while it still exists. The search starts at its parent,
  // so the node itself keeps the focus.
  const CListSheetSlot* above = focusRow_ ? focusRow_->GetParent() : nullptr;
  while (above && above != node) above = above->GetParent();
  if (above) ClearFocusRow(now);
  if (node->ReloadChildren()) RelayoutRows(now);
}

void CListSheet::SetExpanded(CListSheetNode* node, bool expand, bool now) {
  if (expand == node->IsExpanded()) return;
  node->SetExpanded(expand);
  // The layout comes before the scrolling, which needs the node's new extent. A focus row hidden
  // by collapsing stays the focus row.
  RelayoutRows(now);
  ScrollToRowSubtree(node, true);
}

void CListSheet::SetChildrenExpanded(CListSheetNode* node, bool expand, bool now) {
  for (std::uint32_t i = 0; i < node->CountChildren(); ++i) {
    // Just the direct children, with a single layout at the end.
    if (CListSheetNode* child = node->GetChild(i)->AsNode()) child->SetExpanded(expand);
  }
  RelayoutRows(now);
}

// The focus row

bool CListSheet::SetFocusRow(CListSheetSlot* row, bool now) {
  if (row == focusRow_) return false;
  const auto select = [&](CListSheetSlot* changed, bool selected) {
    if (!changed) return;
    changed->SetSelected(selected);
    CListSheetNode* node = changed->AsNode();
    node && node->SelectsChildren() ? RedrawRowSubtree(changed, now) : RedrawRow(changed, now);
  };
  // focusRow_ is already the new row while the former one is deselected. The order matters when
  // the former is a node that selects its children and the new row is one of them: the first call
  // takes its mark away, the second sets it again.
  select(std::exchange(focusRow_, row), false);
  select(row, true);
  FocusRowChanged(now);
  return true;
}

void CListSheet::ScrollToRect(const CRect& rect, bool minimal) {
  minimal ? ScrollRectIntoView(rect, true, true) : CenterRectInView(rect, true);
}

void CListSheet::ScrollToRow(CListSheetSlot* row, bool minimal) {
  CRect rect;
  // A row below a collapsed node scrolls nothing. The row must not be null, unlike in RedrawRow.
  if (row->IsVisible() && row->GetRowRect(*this, rect)) ScrollToRect(rect, minimal);
}

void CListSheet::ScrollToRowSubtree(CListSheetSlot* row, bool minimal) {
  CRect rect;
  if (row->IsVisible() && row->GetTotalRect(*this, rect)) ScrollToRect(rect, minimal);
}

void CListSheet::GoToRow(CListSheetSlot* row, bool scroll, bool focus, bool expand, bool paint) {
  if (focus) SetFocusRow(row, false);
  CListSheetNode* node = expand ? row->AsNode() : nullptr;
  if (node) node->SetExpanded(true);
  // Opening nodes moves rows, so the layout follows it, and the scrolling comes last, when the
  // content rectangle fits the tree again.
  if (!row->IsVisible()) row->Reveal();
  RelayoutRows(false);
  if (paint && IsShown()) RedrawAll();
  if (scroll) ScrollToRow(row, false);
}

void CListSheet::RedrawRow(CListSheetSlot* row, bool now) {
  CRect rect;
  if (row && row->GetRowRect(*this, rect)) RefreshVisible(rect, now);
}

void CListSheet::RedrawRowSubtree(CListSheetSlot* row, bool now) {
  CRect rect;
  if (row && row->GetTotalRect(*this, rect)) RefreshVisible(rect, now);
}

CListSheetSlot* CListSheet::FindRowAt(CPoint p, std::int32_t& top) {
  // `top` starts as the top of the content and ends as the top of the row found; without a row it
  // is of no use. p.x isn't looked at, so a row is hit across the whole width.
  top = GetContent().top;
  return root_ && root_->IsExpanded() ? root_->FindInChildren(p.y, top) : nullptr;
}

CRect CListSheet::GetBand(std::int32_t top, std::int32_t height) const {
  return {GetContent().left, top, GetImage().right, top + height};
}

// Drawing

CPoint CListSheet::GetScrollMaximum() const {
  // The horizontal maximum is the present position, which leaves nothing further to the right to
  // scroll to.
  return {GetScrollPosition().x, CSheet::GetScrollMaximum().y};
}

void CListSheet::EraseRowRect(CListSheetSlot&, const CRect& rect, std::int32_t) {
  CPoint origin;
  GetPort()->FillRect(rect, *GetBackgroundBrush(origin));
}

void CListSheet::Draw(const CDrawRequest& request) {
  // Rows take their bands out of `rest` as they are drawn, and the background fills what is left.
  // No band is erased beforehand, so a row has to paint its whole rectangle.
  CRegion rest = request.GetRegion();
  if (root_ && root_->IsExpanded()) {
    const CRect band = request.GetBounds();
    root_->DrawChildren(*this, rest, band.top, band.bottom, GetContent().top, 0);
  }
  if (!rest.IsEmpty()) EraseBackground(rest);
}

// The mouse

void CListSheet::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct()) return;
  std::int32_t top;
  // Kept for HandleMultiPrimary, and set before Click, which may delete the row: RowRemoved then
  // clears it.
  lastClicked_ = FindRowAt(event.location, top);
  if (!lastClicked_) return ClickOutsideRows(event);
  lastClicked_->Click(*this, event, ToRow(event.location, top));
}

void CListSheet::HandleContextDown(const CMouseButtonEvent& event) {
  if (!CanAct()) return;
  // A context click ends the series, so a multiple click that follows isn't taken as one on the
  // earlier row.
  lastClicked_ = nullptr;
  std::int32_t top;
  CListSheetSlot* row = FindRowAt(event.location, top);
  if (!row) return ContextClickOutsideRows(event);
  row->ContextClick(*this, event, ToRow(event.location, top));
}

bool CListSheet::HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) {
  if (!CanAct()) return false;
  std::int32_t top;
  CListSheetSlot* row = FindRowAt(event.location, top);
  // The clicks count together when they hit the same row. Otherwise this one starts a new series
  // on the row under it.
  if (row && row == lastClicked_) {
    return row->MultiClick(*this, event, count, ToRow(event.location, top));
  }
  if (row) RecordClick(event);
  lastClicked_ = row;
  return false;
}

void CListSheet::ClickRow(CListSheetSlot& row, const CMouseButtonEvent&, CPoint) {
  SetFocusRow(&row, true);
}

void CListSheet::ContextClickRow(CListSheetSlot& row, const CMouseButtonEvent& event, CPoint p) {
  bool selects = false;
  CMenu* menu = row.GetMenu(*this, p, selects);
  // A row without a menu takes the context click as a plain click.
  if (!menu) return row.Click(*this, event, p);
  if (selects) SetFocusRow(&row, true);
  PopUpRowMenu(event, *menu, &row);
}

void CListSheet::ContextClickOutsideRows(const CMouseButtonEvent& event) {
  CMenu* menu = GetListMenu(event);
  menu ? PopUpRowMenu(event, *menu, nullptr) : ClickOutsideRows(event);
}

// A command of the menu may delete the row, which then is the menu row no more.
void CListSheet::PopUpRowMenu(const CMouseButtonEvent& event, CMenu& menu, CListSheetSlot* row) {
  menuRow_ = row;
  RedrawRow(row, true);
  const CPoint place = row ? row->PlaceMenu(*this, event.location) : event.location + kMenuDistance;
  // menuRow_ is cleared before the redraw, so the row is drawn as one without an open menu. After
  // a false result no member is touched.
  if (ShowMenu(menu, event, place)) RedrawRow(std::exchange(menuRow_, nullptr), true);
}

bool CListSheet::MultiClickRow(CListSheetSlot& row, const CMouseButtonEvent&, std::uint32_t count,
                               CPoint) {
  CListSheetNode* node = row.AsNode();
  if (!node || count < 2) return false;
  // Each further count toggles again: a double click opens the node, and a third click reported
  // with count 3 closes it.
  SetExpanded(node, !node->IsExpanded(), true);
  return true;
}

void CListSheet::TrackHotRow(CPoint p) {
  std::int32_t top;
  // While the sheet can't act the row is null, so nothing is hot and `top` is not read.
  CListSheetSlot* row = CanAct() ? FindRowAt(p, top) : nullptr;
  std::int32_t part = 0;
  const bool hot = row && row->GetHotPart(ToRow(p, top), part);
  hot ? SetHotRow(row, part, true) : SetHotRow(nullptr, 0, true);
}

void CListSheet::SetHotRow(CListSheetSlot* row, std::int32_t part, bool now) {
  if (row == hotRow_ && part == hotPart_) return;
  CListSheetSlot* former = std::exchange(hotRow_, row);
  hotPart_ = part;
  // When just the part has changed, both are the same row and one redraw is enough.
  if (former != row) RedrawRow(former, now);
  RedrawRow(row, now);
}

// Cursors

void CListSheet::AdjustCursor(const CEventInfo& event) {
  std::int32_t top;
  CListSheetSlot* row = FindRowAt(event.location, top);
  if (!row) return AdjustCursorOutsideRows(event);
  row->AdjustCursor(*this, event, ToRow(event.location, top));
}

void CListSheet::AdjustContextCursor(const CEventInfo& event) {
  std::int32_t top;
  CListSheetSlot* row = FindRowAt(event.location, top);
  if (!row) return AdjustContextCursorOutsideRows(event);
  row->AdjustContextCursor(*this, event, ToRow(event.location, top));
}

void CListSheet::AdjustCursorOutsideRows(const CEventInfo&) { CSystemCursor::GetArrow().Set(); }

void CListSheet::AdjustContextCursorOutsideRows(const CEventInfo& event) {
  // The menu is fetched merely to see whether there is one. Overrides of GetListMenu are thus
  // called without a click.
  GetListMenu(event) ? CSystemCursor::GetMenuArrow().Set() : AdjustCursorOutsideRows(event);
}

void CListSheet::AdjustRowCursor(CListSheetSlot&, const CEventInfo&, CPoint) {
  CSystemCursor::GetArrow().Set();
}

void CListSheet::AdjustRowContextCursor(CListSheetSlot& row, const CEventInfo& event, CPoint p) {
  bool selects = false;
  if (row.GetMenu(*this, p, selects)) return CSystemCursor::GetMenuArrow().Set();
  // Back through the row, not straight to AdjustRowCursor, so that an override in the row counts
  // here too.
  row.AdjustCursor(*this, event, p);
}

// Keys

bool CListSheet::HandleRowKey(const CKeyboardMessage& message) {
  const bool up = message.IsKeyDown(EKeyCode::kUp);
  if (up || message.IsKeyDown(EKeyCode::kDown)) {
    CListSheetSlot* to = nullptr;
    // Without a focus row, Up starts at the last row shown and Down at the first.
    if (focusRow_) {
      to = up ? focusRow_->Previous(true, true) : focusRow_->Next(true, true);
    } else if (const std::uint32_t count = GetRoot()->CountChildren()) {
      to = up ? GetRoot()->GetChild(count - 1)->FindLastShown() : GetRoot()->GetChild(0);
    }
    // Previous climbs from the first topmost row to the root, which isn't seen, so the focus stays
    // put there. The key counts as handled even when nothing moves.
    if (to && !to->AsRoot()) GoToRow(to, true, true, false, false);
    return true;
  }
  constexpr CKeyModifiers kControl(CKeyModifiers::kCommand);
  const bool expand = message.Matches(EKeyCode::kRight, kControl, false);
  if (!expand && !message.Matches(EKeyCode::kLeft, kControl, false)) return false;
  CListSheetNode* node = focusRow_ ? focusRow_->AsNode() : nullptr;
  // On a row that isn't a node, or without a focus row, the key is swallowed.
  if (node) SetExpanded(node, expand, false);
  return true;
}

bool CListSheet::HandleEditKey(const CKeyboardMessage& message) {
  return HandleRowKey(message) || CSheet::HandleEditKey(message);
}

// Messages: the row whose menu is open first, then the focus row. What has deleted the sheet counts
// as handled.

template <typename Message>
bool CListSheet::AskRows(bool (CListSheetSlot::*handle)(const Message&), const Message& message) {
  const CViewWatch watch(this);
  if (menuRow_ && (menuRow_->*handle)(message)) return true;
  // The handler may have deleted the sheet, and then its members must not be read.
  if (!watch.IsAlive()) return true;
  // focusRow_ is read after the first handler, which may have changed it. A row that is both isn't
  // asked twice.
  const bool handled = focusRow_ && focusRow_ != menuRow_ && (focusRow_->*handle)(message);
  return handled || !watch.IsAlive();
}

bool CListSheet::HandleKey(const CKeyboardMessage& message) {
  // The focus row sees a key before the arrow keys move the focus, so a row can keep them for
  // itself.
  if (IsUsable() && (AskRows(&CListSheetSlot::HandleKey, message) || HandleEditKey(message))) {
    return true;
  }
  return CSheet::HandleKey(message);
}

bool CListSheet::HandleMenu(const CMenuMessage& message) {
  return AskRows(&CListSheetSlot::HandleMenu, message) || OnSheetMenu(message);
}

bool CListSheet::HandleCommand(const CCommandMessage& message) {
  return AskRows(&CListSheetSlot::HandleCommand, message) || OnSheetCommand(message);
}

bool CListSheet::HandleValue(const CValueMessage& message) {
  return AskRows(&CListSheetSlot::HandleValue, message) || OnSheetValue(message);
}

}  // namespace Vantor
