// A list of items in one column, as wide as the widest of them or as the view. Its items stand at
// positions from 1 on; 0 is none.
//
//   list->AppendItem(std::make_unique<Name>("Wall"), false, false);  // and, after the last one:
//   list->Rebuild(false);
//
// A change of the selection by the user comes as a CValueMessage.
#pragma once

#include "framework/panes/CCellSheet.h"

namespace Vantor {

// The layout language's names. Each sets the option of that name of the cell sheet.
enum EListBoxOption : std::uint32_t {
  kListBox_NoOptions = 0,
  kListBox_MultiSelect = 0x1,
  kListBox_ContiguousSelect = 0x2,
  kListBox_TrackSelect = 0x4,
  kListBox_TrackRange = 0x8,
  kListBox_DeselectOutside = 0x10,
};

// Whoever fills the list says how its items look.
class CListBoxItem : public CCellSheetItem {};

class CListBox : public CCellSheet {
 public:
  CListBox(CView* parent, CViewParams& params);
  ~CListBox() override { Dispose(); }

  std::uint32_t GetItemCount() { return static_cast<std::uint32_t>(GetItems().size()); }
  CListBoxItem* GetItemAt(std::uint32_t position) const;
  std::uint32_t GetPositionOf(const CListBoxItem* item) const;
  std::uint32_t GetSelectedPosition() const;  // of the first one
  void SelectPosition(std::uint32_t position, bool notify);

  // `update` rebuilds the list, for the last of several changes. Positions that are too large stand
  // for the end.
  void AppendItem(std::unique_ptr<CListBoxItem> item, bool update, bool redrawNow);
  void PrependItem(std::unique_ptr<CListBoxItem> item, bool update, bool redrawNow);
  void InsertItem(std::unique_ptr<CListBoxItem> item, std::uint32_t position, bool update,
                  bool redrawNow);
  void RemoveItem(std::uint32_t position, bool update, bool redrawNow);
  void RemoveAllItems(bool redrawNow) { Clear(redrawNow); }
  void Rebuild(bool redrawNow);  // nothing is selected then

  const CFont* GetFont() const override { return &font_; }
  std::int32_t GetItemWidth();  // the widest one's
  std::int32_t GetItemHeight() const;

  void FinishCreate() override;
  bool GetHotPart(std::int32_t, CPoint, std::int32_t&) override { return false; }

 protected:
  virtual void FillItems(Items&) {}
  std::int32_t GetModelCount() override;

 private:
  CFont font_;
};

template <>
class CPaneBuilder<CListBox> : public CPaneBuilder<CCellSheet> {
 public:
  using CPaneBuilder<CCellSheet>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
