// A sheet of cells: a grid that fills the view and grows beyond it, or one row or column. Cells are
// numbered from 0, row by row.
//
// An item makes a cell selectable, may draw and answer for it, and in a single row or column may
// have a size of its own. For cells without an item the sheet's own operations do that:
//
//   class Swatches : public CCellSheet {
//     void DrawCell(std::int32_t index, const CRect& cell, const CRect& frame, CCellDamage& damage)
//     ...
//
// The gaps between cells belong to their neighbours: half to each for the mouse, and both are
// redrawn with them.
#pragma once

#include <memory>
#include <vector>

#include "framework/panes/CSheet.h"

namespace Vantor {

class CCellSheet;

// The layout language's names.
enum ECellSheetOption : std::uint32_t {
  kCellSheet_NoOptions = 0,
  kCellSheet_FlowRight = 0x1,          // grows to the right; else downwards
  kCellSheet_OneDimension = 0x2,       // one row (with FlowRight) or column, as wide as the view
  kCellSheet_SizeVariable = 0x4,       // there: each item gives its extent
  kCellSheet_VariableResizes = 0x8,    // and is asked to measure it again before each layout
  kCellSheet_FillEmpty = 0x10,         // the cells share what is left over beside them
  kCellSheet_MultiSelect = 0x20,       // with Shift and Control
  kCellSheet_ContiguousSelect = 0x40,  // with Shift only
  kCellSheet_TrackSelect = 0x80,
  kCellSheet_TrackRange = 0x100,
  kCellSheet_DeselectOutside = 0x200,  // a click beside the cells selects none
};

// What is still to be drawn of a sheet. Whoever draws a cell takes its rectangle out of `rest`, and
// puts what the sheet is to paint around it into one of the others.
struct CCellDamage {
  CRegion rest;
  CRegion spacing;  // in black
  CRegion marks;    // in red
};

// Points are from the top left of the cell. What an item doesn't override, the sheet does.
class CCellSheetItem {
 public:
  virtual ~CCellSheetItem() = default;

  virtual bool IsSelected() const { return selected_; }
  virtual void SetSelected(bool selected) { selected_ = selected; }
  virtual CPoint GetSize() const = 0;
  virtual void Resize() {}  // measures itself again

  virtual void Draw(CCellSheet& sheet, std::int32_t index, const CRect& cell, const CRect& frame,
                    CCellDamage& damage) = 0;
  // Which part of it looks different under the mouse. False: none.
  virtual bool GetHotPart(CCellSheet& sheet, std::int32_t index, CPoint p, std::int32_t& part);
  // `selects` asks for the cell to be selected before the menu shows.
  virtual CMenu* GetMenu(CCellSheet& sheet, std::int32_t index, CPoint p, bool& selects);
  virtual void AdjustCursor(CCellSheet& sheet, const CEventInfo& event, std::int32_t index,
                            CPoint p);
  virtual void AdjustContextCursor(CCellSheet& sheet, const CEventInfo& event, std::int32_t index,
                                   CPoint p);
  virtual void Click(CCellSheet& sheet, const CMouseButtonEvent& event, std::int32_t index,
                     CPoint p);
  virtual void ContextClick(CCellSheet& sheet, const CMouseButtonEvent& event, std::int32_t index,
                            CPoint p);
  virtual bool MultiClick(CCellSheet& sheet, const CMouseButtonEvent& event, std::uint32_t count,
                          std::int32_t index, CPoint p);

  // While its menu is open.
  virtual bool HandleMenu(const CMenuMessage&) { return false; }
  virtual bool HandleCommand(const CCommandMessage&) { return false; }
  virtual bool HandleValue(const CValueMessage&) { return false; }
  virtual bool HandleKey(const CKeyboardMessage&) { return false; }

 private:
  bool selected_ = false;
};

class CCellSheet : public CSheet {
 public:
  struct Geometry {
    std::int32_t count = 0;
    CPoint cellSize;
    CPoint spacing;
    CRect frameSizes;  // free around the cells
    std::uint32_t options = kCellSheet_NoOptions;

    bool operator==(const Geometry&) const = default;
  };

  CCellSheet(CView* parent, CViewParams& params);
  CCellSheet(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
             std::uint32_t binding, CObjID id, const Geometry& geometry);
  ~CCellSheet() override { Dispose(); }

  // ---- Cells and items ----

  std::int32_t GetCellCount() const { return geometry_.count; }
  CCellSheetItem* GetItem(std::int32_t index) const;           // null for a cell without
  std::int32_t IndexOfItem(const CCellSheetItem* item) const;  // -1: it isn't there

  const Geometry& GetGeometry() const { return geometry_; }
  // Nothing happens when nothing changes, unless forced.
  void SetGeometry(Geometry geometry, bool redraw, bool now, bool force);
  // The cells from `changed` on are others now.
  void SetCellCount(std::int32_t count, std::int32_t changed, bool now);
  void Clear(bool now);
  void Reload(bool now);  // with as many cells as GetModelCount says

  // ---- Where cells lie ----
  // Cells have a column (x) and a row (y).

  CPoint GetCellSize() const;  // as they are shown
  CRect GetCellArea() const;
  CRect GetCellRect(CPoint cell) const;
  CRect GetCellFrameRect(CPoint cell) const;  // with the gaps around it
  CPoint CellFromIndex(std::int32_t index) const;
  std::int32_t IndexFromCell(CPoint cell) const { return cell.y * columns_ + cell.x; }
  std::int32_t HitTest(CPoint p) const;  // -1: beside them
  struct CellRange {
    CPoint first;
    CPoint last;
  };
  bool GetCellsInRect(const CRect& rect, CellRange& range) const;  // false: none
  void ScrollToCell(std::int32_t index, bool minimal);
  void RedrawCell(std::int32_t index, bool now);

  // ---- The selection ----
  // Changes are told as a CValueMessage with the code, unless that is 0.

  using Flags = std::vector<bool>;  // one for each cell
  bool HasSelection() const;
  struct Selection {
    std::int32_t first = 0;
    std::int32_t last = 0;
    std::int32_t count = 0;
  };
  Selection GetSelectionRange() const;
  Flags GetSelection() const;
  bool SetSelection(const Flags& flags, std::uint32_t code, bool now);  // true: it has changed
  void SelectNone(std::uint32_t code, bool now);
  void SelectAll(std::uint32_t code, bool now);
  void SelectCell(std::int32_t index, bool extend, bool toggle, std::uint32_t code, bool now);

  // ---- What cells without an item do, and items that leave it to the sheet ----

  virtual void DrawCell(std::int32_t index, const CRect& cell, const CRect& frame,
                        CCellDamage& damage);
  virtual bool GetHotPart(std::int32_t, CPoint, std::int32_t&) { return true; }
  virtual CMenu* GetCellMenu(std::int32_t, CPoint, bool& /*selects*/) { return GetContextMenu(); }
  virtual void AdjustCellCursor(const CEventInfo& event, std::int32_t index, CPoint p);
  virtual void AdjustCellContextCursor(const CEventInfo& event, std::int32_t index, CPoint p);
  virtual void ClickCell(const CMouseButtonEvent& event, std::int32_t index, CPoint p);
  virtual void ContextClickCell(const CMouseButtonEvent& event, std::int32_t index, CPoint p);
  virtual bool MultiClickCell(const CMouseButtonEvent&, std::uint32_t, std::int32_t, CPoint) {
    return false;
  }

  // And beside the cells.
  virtual CMenu* GetSheetMenu(const CEventInfo&) { return GetContextMenu(); }
  virtual void AdjustCursorOutside(const CEventInfo& event);
  virtual void AdjustContextCursorOutside(const CEventInfo& event);
  virtual void ClickOutside(const CMouseButtonEvent& event);
  virtual void ContextClickOutside(const CMouseButtonEvent& event);

  // ---- As a view ----

  void FinishCreate() override { Reload(false); }
  void ResizeWithParent(const CRect& delta) override;
  void GetScrollUnits(CPoint& line, CPoint& page) const override;
  CPoint GetScrollMaximum() const override;
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override { TrackHot(event.location); }
  void MouseWithin(const CEventInfo& event) override { TrackHot(event.location); }
  void MouseLeave() override { SetHotCell(-1, 0, true); }
  void AdjustCursor(const CEventInfo& event) override;
  void AdjustContextCursor(const CEventInfo& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void HandleContextDown(const CMouseButtonEvent& event) override;
  bool HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) override;
  bool HandleKey(const CKeyboardMessage& message) override;
  bool HandleMenu(const CMenuMessage& message) override;
  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleValue(const CValueMessage& message) override;

 protected:
  using Items = std::vector<std::unique_ptr<CCellSheetItem>>;
  Items& GetItems() { return items_; }
  virtual void WillDeleteItem(CCellSheetItem&) {}
  void DeleteItems();
  virtual std::int32_t GetModelCount() { return 0; }

  // The steps of the layout. The grid is the number of columns and rows.
  virtual void Relayout(bool resetScroll, bool redraw, bool now);
  virtual CPoint ComputeGrid() const;
  virtual CPoint ComputeContentSize() const;

  // What cells leave of themselves to the sheet.
  virtual void PaintSpacing(const CRegion& region);
  virtual void PaintMarks(const CRegion& region);

  virtual void NotifySelectionChange(std::uint32_t code);

  // By key, from the end of the selection that lies in that direction.
  virtual void MoveRight(bool extend) { Move(1, 0, extend); }
  virtual void MoveLeft(bool extend) { Move(-1, 0, extend); }
  virtual void MoveDown(bool extend) { Move(0, 1, extend); }
  virtual void MoveUp(bool extend) { Move(0, -1, extend); }
  virtual void MoveHome() { MoveTo(0); }
  virtual void MoveEnd() { MoveTo(geometry_.count - 1); }

  std::int32_t GetHotCell() const { return hotCell_; }
  std::int32_t GetHotCellPart() const { return hotPart_; }
  std::int32_t GetMenuCell() const { return menuCell_; }  // whose menu is open, or -1

  bool HandleEditKey(const CKeyboardMessage& message) override;
  void Dispose() override;

 private:
  bool Has(std::uint32_t option) const { return geometry_.options & option; }
  bool IsRow() const { return Has(kCellSheet_OneDimension) && Has(kCellSheet_FlowRight); }
  bool IsColumn() const { return Has(kCellSheet_OneDimension) && !Has(kCellSheet_FlowRight); }
  bool IsVariable() const { return Has(kCellSheet_OneDimension) && Has(kCellSheet_SizeVariable); }
  bool IsCell(std::int32_t index) const { return index >= 0 && index < geometry_.count; }

  // One direction of the grid.
  struct Axis {
    std::int32_t begin;  // of the first cell
    std::int32_t size;
    std::int32_t spacing;
    std::int32_t count;
    const std::vector<std::int32_t>* starts;  // of cells of different sizes; null: all are alike

    std::int32_t GetStart(std::int32_t cell) const;
    std::int32_t GetSize(std::int32_t cell) const;
    std::int32_t GetExtent() const;               // of all
    std::int32_t FindCell(std::int32_t p) const;  // -1: none
    bool FindRange(std::int32_t from, std::int32_t to, std::int32_t& first,
                   std::int32_t& last) const;
  };
  Axis GetColumns() const;
  Axis GetRows() const;

  void DropCells();
  void MeasureItems();

  // The cell's item, or for a cell without one an item that leaves all to the sheet.
  CCellSheetItem& GetAnswering(std::int32_t index) const;
  CPoint ToCell(const CPoint& p, std::int32_t index) const;
  void TrackHot(CPoint p);
  void SetHotCell(std::int32_t index, std::int32_t part, bool now);
  void PopUpMenu(const CMouseButtonEvent& event, CMenu& menu, std::int32_t index);
  void Move(std::int32_t columns, std::int32_t rows, bool extend);
  void MoveTo(std::int32_t index);
  template <typename Message>
  bool AskMenuItem(bool (CCellSheetItem::*handle)(const Message&), const Message& message);

  Geometry geometry_;
  Items items_;  // by cell; there may be fewer
  std::int32_t columns_ = 0;
  std::int32_t rows_ = 0;
  bool valid_ = false;                // there is something to show
  std::vector<std::int32_t> starts_;  // of cells of different sizes, and where the next would be

  std::int32_t anchor_ = -1;  // where the last plain or toggling selection was made
  std::int32_t hotCell_ = -1;
  std::int32_t hotPart_ = 0;
  std::int32_t menuCell_ = -1;
  std::int32_t lastClicked_ = -1;
};

template <>
class CPaneBuilder<CCellSheet> : public CPaneBuilder<CSheet> {
 public:
  using CPaneBuilder<CSheet>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
