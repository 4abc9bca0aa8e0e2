// The common base of the panes that show many things in rows or cells. It has a field to edit one
// of them in place, and may have a context menu.
//
//   sheet->StartEdit(area, font, name, kAlign_Left, true);
//
// The field's messages pass through the sheet to its supervisor, under the name kSheetEditField.
// Editing ends with Enter, when the sheet scrolls or changes its size, and when the field loses the
// keyboard, as by a click on another cell.
#pragma once

#include "framework/panes/CEditString.h"
#include "framework/panes/CScrollPane.h"

namespace Vantor {

class CMenu;

class CSheet : public CScrollPane {
 public:
  CSheet(CView* parent, CViewParams& params);
  CSheet(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
         std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);
  ~CSheet() override { Dispose(); }

  CMenu* GetContextMenu() const { return contextMenu_; }
  void SetContextMenu(CMenu* menu) { contextMenu_ = menu; }  // the caller's own

  bool IsEditing() const { return GetActiveEditField(); }
  CEditString* GetActiveEditField() const;  // null unless something is being edited
  virtual CEditString* StartEdit(const CRect& area, const CFont& font, const CString& text,
                                 std::int32_t align, bool takesKeyboard);
  virtual void EndEdit();

  void RemoveSubview(CView* view) override;
  void ResizeWithParent(const CRect& delta) override;
  void Deactivate() override;
  void HandleMouseDown(const CMouseButtonEvent& event) override;

 protected:
  virtual CEditString* MakeEditField(const CRect& area, const CFont& font, std::int32_t align);

  // What no row or cell has answered.
  virtual bool OnSheetMenu(const CMenuMessage&) { return false; }
  virtual bool OnSheetCommand(const CCommandMessage&) { return false; }
  virtual bool OnSheetValue(const CValueMessage&) { return false; }
  virtual bool HandleEditKey(const CKeyboardMessage& message);

  static constexpr CPoint kMenuDistance = {4, 0};  // from the press
  // False when a command of the menu has deleted the sheet.
  bool ShowMenu(CMenu& menu, const CMouseButtonEvent& event, const CPoint& place);

  // Draws what no cell or row has.
  virtual void EraseBackground(const CRegion& region);

  // What of the rectangle is to be seen.
  void RefreshVisible(const CRect& rect, bool now);

  void Dispose() override;
  void OnDutyEnd() override;
  void OnTargetChanged() override;
  bool DidScrollHook(std::int32_t dx, std::int32_t dy) override;

 private:
  void DeleteFormerFields();

  CMenu* contextMenu_ = nullptr;
  CEditString* editField_ = nullptr;  // a subview; hidden and disabled while nothing is edited
  std::uint32_t endings_ = 0;         // that are under way, one out of the other
};

template <>
class CPaneBuilder<CSheet> : public CPaneBuilder<CScrollPane> {
 public:
  using CPaneBuilder<CScrollPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
