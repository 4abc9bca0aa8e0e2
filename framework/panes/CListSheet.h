// A sheet that shows a tree of rows as an indented outline. Nodes expand and collapse, and one row
// at a time is the focus row: the selected one. The rows themselves are CListSheetSlots.
//
//   sheet->GetRoot()->AppendChild(std::make_unique<Layer>(...), true, false);
//   sheet->SetExpanded(sheet->GetRoot(), true, false);
#pragma once

#include "framework/panes/CListSheetSlot.h"
#include "framework/panes/CSheet.h"

namespace Vantor {

class CListSheet : public CSheet {
 public:
  using CSheet::CSheet;
  ~CListSheet() override { Dispose(); }

  // ---- Rows ----

  CListSheetRoot* GetRoot();
  virtual void LoadRootRows(CListSheetNode::Children&) {}
  virtual void RowRemoved(const CListSheetSlot* row);  // it is about to go

  void InvalidateLayout() { laidOut_ = false; }
  void RelayoutRows(bool now);  // when something has changed
  void LoadNode(CListSheetNode* node, bool now);
  void ReloadNode(CListSheetNode* node, bool now);
  void SetExpanded(CListSheetNode* node, bool expand, bool now);
  void SetChildrenExpanded(CListSheetNode* node, bool expand, bool now);

  // ---- The focus row ----

  CListSheetSlot* GetFocusRow() const { return focusRow_; }
  bool SetFocusRow(CListSheetSlot* row, bool now);  // null: none; false: it is that one already
  void ClearFocusRow(bool now) { SetFocusRow(nullptr, now); }
  virtual void FocusRowChanged(bool /*now*/) {}

  void ScrollToRow(CListSheetSlot* row, bool minimal);
  void ScrollToRowSubtree(CListSheetSlot* row, bool minimal);
  // Shows a row, wherever it is: each step when asked for.
  void GoToRow(CListSheetSlot* row, bool scroll, bool focus, bool expand, bool paint);
  void RedrawRow(CListSheetSlot* row, bool now);
  void RedrawRowSubtree(CListSheetSlot* row, bool now);
  CListSheetSlot* FindRowAt(CPoint p, std::int32_t& top);
  CRect GetBand(std::int32_t top, std::int32_t height) const;  // as wide as all rows

  // ---- What rows leave to the sheet ----

  virtual void EraseRowRect(CListSheetSlot& row, const CRect& rect, std::int32_t level);
  virtual CMenu* GetRowMenu(CListSheetSlot&, CPoint, bool& /*selects*/) { return GetContextMenu(); }
  virtual CPoint PlaceRowMenu(CListSheetSlot&, CPoint press) { return press + kMenuDistance; }
  virtual void AdjustRowCursor(CListSheetSlot& row, const CEventInfo& event, CPoint p);
  virtual void AdjustRowContextCursor(CListSheetSlot& row, const CEventInfo& event, CPoint p);
  virtual void ClickRow(CListSheetSlot& row, const CMouseButtonEvent& event, CPoint p);
  virtual void ContextClickRow(CListSheetSlot& row, const CMouseButtonEvent& event, CPoint p);
  virtual bool MultiClickRow(CListSheetSlot& row, const CMouseButtonEvent& event,
                             std::uint32_t count, CPoint p);

  // And below the last one.
  virtual CMenu* GetListMenu(const CEventInfo&) { return GetContextMenu(); }
  virtual void AdjustCursorOutsideRows(const CEventInfo& event);
  virtual void AdjustContextCursorOutsideRows(const CEventInfo& event);
  virtual void ClickOutsideRows(const CMouseButtonEvent&) { ClearFocusRow(true); }
  virtual void ContextClickOutsideRows(const CMouseButtonEvent& event);

  // ---- As a view ----

  void FinishCreate() override;
  CPoint GetScrollMaximum() const override;
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override { TrackHotRow(event.location); }
  void MouseWithin(const CEventInfo& event) override { TrackHotRow(event.location); }
  void MouseLeave() override { SetHotRow(nullptr, 0, true); }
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
  virtual std::unique_ptr<CListSheetRoot> CreateRoot();
  virtual bool HandleRowKey(const CKeyboardMessage& message);

  const CListSheetSlot* GetHotRow() const { return hotRow_; }
  std::int32_t GetHotRowPart() const { return hotPart_; }
  const CListSheetSlot* GetMenuRow() const { return menuRow_; }  // whose menu is open

  bool HandleEditKey(const CKeyboardMessage& message) override;
  void Dispose() override;

 private:
  CPoint ToRow(CPoint p, std::int32_t top) const { return {p.x - GetContent().left, p.y - top}; }
  void TrackHotRow(CPoint p);
  void SetHotRow(CListSheetSlot* row, std::int32_t part, bool now);
  void PopUpRowMenu(const CMouseButtonEvent& event, CMenu& menu, CListSheetSlot* row);
  void ScrollToRect(const CRect& rect, bool minimal);
  template <typename Message>
  bool AskRows(bool (CListSheetSlot::*handle)(const Message&), const Message& message);

  std::unique_ptr<CListSheetRoot> root_;
  bool laidOut_ = false;

  // Rows of the tree; RowRemoved forgets them.
  CListSheetSlot* focusRow_ = nullptr;
  CListSheetSlot* hotRow_ = nullptr;
  std::int32_t hotPart_ = 0;
  CListSheetSlot* menuRow_ = nullptr;
  CListSheetSlot* lastClicked_ = nullptr;
};

template <>
class CPaneBuilder<CListSheet> : public CPaneBuilder<CSheet> {
 public:
  using CPaneBuilder<CSheet>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
