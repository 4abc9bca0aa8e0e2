// The selection of a sheet of cells, and what the user does with mouse and keyboard.
#include <algorithm>

#include "framework/draw/CCursor.h"
#include "framework/foundation/CMessage.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"
#include "framework/panes/CCellSheet.h"

namespace Vantor {
namespace {

// Stands for all cells without an item.
class PlainCell : public CCellSheetItem {
 public:
  CPoint GetSize() const override { return {}; }  // unused: the sheet knows their size
  void Draw(CCellSheet& sheet, std::int32_t index, const CRect& cell, const CRect& frame,
            CCellDamage& damage) override {
    sheet.DrawCell(index, cell, frame, damage);
  }
};

}  // namespace

// What an item leaves to its sheet

bool CCellSheetItem::GetHotPart(CCellSheet& sheet, std::int32_t index, CPoint p,
                                std::int32_t& part) {
  return sheet.GetHotPart(index, p, part);
}

CMenu* CCellSheetItem::GetMenu(CCellSheet& sheet, std::int32_t index, CPoint p, bool& selects) {
  return sheet.GetCellMenu(index, p, selects);
}

void CCellSheetItem::AdjustCursor(CCellSheet& sheet, const CEventInfo& event, std::int32_t index,
                                  CPoint p) {
  sheet.AdjustCellCursor(event, index, p);
}

void CCellSheetItem::AdjustContextCursor(CCellSheet& sheet, const CEventInfo& event,
                                         std::int32_t index, CPoint p) {
  sheet.AdjustCellContextCursor(event, index, p);
}

void CCellSheetItem::Click(CCellSheet& sheet, const CMouseButtonEvent& event, std::int32_t index,
                           CPoint p) {
  sheet.ClickCell(event, index, p);
}

void CCellSheetItem::ContextClick(CCellSheet& sheet, const CMouseButtonEvent& event,
                                  std::int32_t index, CPoint p) {
  sheet.ContextClickCell(event, index, p);
}

bool CCellSheetItem::MultiClick(CCellSheet& sheet, const CMouseButtonEvent& event,
                                std::uint32_t count, std::int32_t index, CPoint p) {
  return sheet.MultiClickCell(event, count, index, p);
}

CCellSheetItem& CCellSheet::GetAnswering(std::int32_t index) const {
  static PlainCell plain;
  CCellSheetItem* item = GetItem(index);
  return item ? *item : plain;
}

// The selection

bool CCellSheet::HasSelection() const { return GetSelectionRange().count > 0; }

CCellSheet::Selection CCellSheet::GetSelectionRange() const {
  Selection selection;
  for (std::int32_t i = 0; i < geometry_.count; ++i) {
    const CCellSheetItem* item = GetItem(i);
    if (!item || !item->IsSelected()) continue;
    if (selection.count++ == 0) selection.first = i;
    selection.last = i;
  }
  return selection;
}

CCellSheet::Flags CCellSheet::GetSelection() const {
  Flags flags(geometry_.count);
  for (std::int32_t i = 0; i < geometry_.count; ++i) {
    const CCellSheetItem* item = GetItem(i);
    flags[i] = item && item->IsSelected();
  }
  return flags;
}

bool CCellSheet::SetSelection(const Flags& flags, std::uint32_t code, bool now) {
  if (flags.size() != static_cast<std::size_t>(geometry_.count)) return false;
  bool changed = false;
  CRegion damage;
  for (std::int32_t i = 0; i < geometry_.count; ++i) {
    CCellSheetItem* item = GetItem(i);
    if (!item || item->IsSelected() == flags[i]) continue;
    item->SetSelected(flags[i]);
    changed = true;
    const CRect seen = GetCellFrameRect(CellFromIndex(i)).Intersect(GetBounds());
    if (!seen.IsEmpty()) damage.Union(seen, damage);
  }
  if (!damage.IsEmpty() && IsShown()) RefreshInContent(damage, now);
  if (changed) NotifySelectionChange(code);
  return changed;
}

void CCellSheet::NotifySelectionChange(std::uint32_t code) {
  if (code != 0 && !GetID().IsNull()) PassUpValue(CValueMessage(this, GetID(), code));
}

void CCellSheet::SelectNone(std::uint32_t code, bool now) {
  anchor_ = -1;
  SetSelection(Flags(geometry_.count), code, now);
}

void CCellSheet::SelectAll(std::uint32_t code, bool now) {
  anchor_ = geometry_.count - 1;
  SetSelection(Flags(geometry_.count, true), code, now);
}

void CCellSheet::SelectCell(std::int32_t index, bool extend, bool toggle, std::uint32_t code,
                            bool now) {
  if (!IsCell(index)) return;
  const Selection before = GetSelectionRange();
  extend = extend && before.count > 0;
  Flags flags = toggle ? GetSelection() : Flags(geometry_.count);
  const auto selectRange = [&flags](std::int32_t a, std::int32_t b) {
    std::fill(flags.begin() + std::min(a, b), flags.begin() + std::max(a, b) + 1, true);
  };
  bool selects = true;
  if (extend && (!toggle || IsCell(anchor_))) {
    selectRange(toggle ? anchor_ : index >= before.first ? before.first : before.last, index);
  } else {
    selects = !toggle || !flags[index];
    flags[index] = selects;
  }
  anchor_ = selects ? index : -1;
  SetSelection(flags, code, now);
}

// The mouse

CPoint CCellSheet::ToCell(const CPoint& p, std::int32_t index) const {
  return p - GetCellRect(CellFromIndex(index)).GetTopLeft();
}

void CCellSheet::HandlePrimaryDown(const CMouseButtonEvent& event) {
  const std::int32_t index = CanAct() ? HitTest(event.location) : -1;
  if (index < 0) {
    lastClicked_ = -1;
    if (CanAct()) ClickOutside(event);
    return;
  }
  // A double click needs both on the same cell.
  if (index != lastClicked_) RecordClick(event);
  lastClicked_ = index;
  GetAnswering(index).Click(*this, event, index, ToCell(event.location, index));
}

void CCellSheet::ClickCell(const CMouseButtonEvent& event, std::int32_t index, CPoint) {
  const bool multi = Has(kCellSheet_MultiSelect);
  const bool extend = multi && event.modifiers.HasShift();
  const bool toggle = multi && !Has(kCellSheet_ContiguousSelect) && event.modifiers.HasCommand();
  SelectCell(index, extend, toggle, kValueCommitted, true);
}

void CCellSheet::ClickOutside(const CMouseButtonEvent&) {
  if (Has(kCellSheet_DeselectOutside)) SelectNone(kValueCommitted, true);
}

void CCellSheet::HandleContextDown(const CMouseButtonEvent& event) {
  lastClicked_ = -1;
  if (!CanAct()) return;
  const std::int32_t index = HitTest(event.location);
  if (index < 0) return ContextClickOutside(event);
  GetAnswering(index).ContextClick(*this, event, index, ToCell(event.location, index));
}

void CCellSheet::ContextClickCell(const CMouseButtonEvent& event, std::int32_t index, CPoint p) {
  bool selects = false;
  CCellSheetItem& item = GetAnswering(index);
  CMenu* menu = item.GetMenu(*this, index, p, selects);
  if (!menu) return item.Click(*this, event, index, p);
  const CViewWatch watch(this);
  if (selects) SelectCell(index, false, false, kValueCommitted, true);
  if (watch.IsAlive()) PopUpMenu(event, *menu, index);
}

void CCellSheet::ContextClickOutside(const CMouseButtonEvent& event) {
  CMenu* menu = GetSheetMenu(event);
  menu ? PopUpMenu(event, *menu, -1) : ClickOutside(event);
}

void CCellSheet::PopUpMenu(const CMouseButtonEvent& event, CMenu& menu, std::int32_t index) {
  menuCell_ = index;
  RedrawCell(index, true);
  if (!ShowMenu(menu, event, event.location + kMenuDistance)) return;
  menuCell_ = -1;
  RedrawCell(index, true);
}

bool CCellSheet::HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) {
  const std::int32_t index = CanAct() ? HitTest(event.location) : -1;
  if (index >= 0 && index == lastClicked_) {
    return GetAnswering(index).MultiClick(*this, event, count, index,
                                          ToCell(event.location, index));
  }
  if (index >= 0) RecordClick(event);
  lastClicked_ = index;
  return false;
}

void CCellSheet::TrackHot(CPoint p) {
  const std::int32_t index = CanAct() ? HitTest(p) : -1;
  std::int32_t part = 0;
  const bool hot =
      index >= 0 && GetAnswering(index).GetHotPart(*this, index, ToCell(p, index), part);
  hot ? SetHotCell(index, part, true) : SetHotCell(-1, 0, true);
}

void CCellSheet::SetHotCell(std::int32_t index, std::int32_t part, bool now) {
  if (index == hotCell_ && part == hotPart_) return;
  const std::int32_t former = std::exchange(hotCell_, index);
  hotPart_ = part;
  if (former != index) RedrawCell(former, now);
  RedrawCell(index, now);
}

// Cursors

void CCellSheet::AdjustCursor(const CEventInfo& event) {
  const std::int32_t index = HitTest(event.location);
  if (index < 0) return AdjustCursorOutside(event);
  GetAnswering(index).AdjustCursor(*this, event, index, ToCell(event.location, index));
}

void CCellSheet::AdjustContextCursor(const CEventInfo& event) {
  const std::int32_t index = HitTest(event.location);
  if (index < 0) return AdjustContextCursorOutside(event);
  GetAnswering(index).AdjustContextCursor(*this, event, index, ToCell(event.location, index));
}

void CCellSheet::AdjustCursorOutside(const CEventInfo&) { CSystemCursor::GetArrow().Set(); }

void CCellSheet::AdjustContextCursorOutside(const CEventInfo& event) {
  GetSheetMenu(event) ? CSystemCursor::GetMenuArrow().Set() : AdjustCursorOutside(event);
}

void CCellSheet::AdjustCellCursor(const CEventInfo&, std::int32_t, CPoint) {
  CSystemCursor::GetArrow().Set();
}

void CCellSheet::AdjustCellContextCursor(const CEventInfo& event, std::int32_t index, CPoint p) {
  bool selects = false;
  CCellSheetItem& item = GetAnswering(index);
  if (item.GetMenu(*this, index, p, selects)) return CSystemCursor::GetMenuArrow().Set();
  item.AdjustCursor(*this, event, index, p);
}

// Keys

bool CCellSheet::HandleEditKey(const CKeyboardMessage& message) {
  const CKeyModifiers modifiers = message.GetModifiers();
  const bool plain = !modifiers.HasControl() && !modifiers.HasAlt() && !modifiers.HasCommand();
  if (!plain || IsEditing() || !IsUsable()) return CSheet::HandleEditKey(message);

  static constexpr struct {
    EKeyCode key;
    void (CCellSheet::*move)(bool extend);
  } kArrows[] = {{EKeyCode::kRight, &CCellSheet::MoveRight},
                 {EKeyCode::kLeft, &CCellSheet::MoveLeft},
                 {EKeyCode::kDown, &CCellSheet::MoveDown},
                 {EKeyCode::kUp, &CCellSheet::MoveUp}};
  for (const auto& [key, move] : kArrows) {
    if (!message.IsKeyDown(key)) continue;
    (this->*move)(modifiers.HasShift());
    return true;
  }
  const bool home = message.IsKeyDown(EKeyCode::kHome);
  if (modifiers.HasShift() || (!home && !message.IsKeyDown(EKeyCode::kEnd))) {
    return CSheet::HandleEditKey(message);
  }
  home ? MoveHome() : MoveEnd();
  return true;
}

void CCellSheet::MoveTo(std::int32_t index) {
  if (!IsCell(index)) return;
  const CViewWatch watch(this);
  SelectCell(index, false, false, kValueCommitted, false);
  if (watch.IsAlive()) ScrollToCell(index, false);
}

void CCellSheet::Move(std::int32_t columns, std::int32_t rows, bool extend) {
  const Selection selection = GetSelectionRange();
  const bool forward = columns + rows > 0;
  if (selection.count == 0) return forward ? MoveHome() : MoveEnd();
  const std::int32_t from = forward ? selection.last : selection.first;
  std::int32_t target = from + columns + rows * columns_;
  if (!IsCell(target)) target = from;
  if (!extend || !Has(kCellSheet_MultiSelect)) return MoveTo(target);
  const CViewWatch watch(this);
  if (target != from) SelectCell(target, true, false, kValueCommitted, false);
  if (watch.IsAlive()) ScrollToCell(target, false);
}

// Messages: the cell whose menu is open first. What has deleted the sheet counts as handled.

template <typename Message>
bool CCellSheet::AskMenuItem(bool (CCellSheetItem::*handle)(const Message&),
                             const Message& message) {
  CCellSheetItem* item = GetItem(menuCell_);
  if (!item) return false;
  const CViewWatch watch(this);
  return (item->*handle)(message) || !watch.IsAlive();
}

bool CCellSheet::HandleKey(const CKeyboardMessage& message) {
  if (IsUsable() && (AskMenuItem(&CCellSheetItem::HandleKey, message) || HandleEditKey(message))) {
    return true;
  }
  return CSheet::HandleKey(message);
}

bool CCellSheet::HandleMenu(const CMenuMessage& message) {
  return AskMenuItem(&CCellSheetItem::HandleMenu, message) || OnSheetMenu(message);
}

bool CCellSheet::HandleCommand(const CCommandMessage& message) {
  return AskMenuItem(&CCellSheetItem::HandleCommand, message) || OnSheetCommand(message);
}

bool CCellSheet::HandleValue(const CValueMessage& message) {
  return AskMenuItem(&CCellSheetItem::HandleValue, message) || OnSheetValue(message);
}

}  // namespace Vantor
