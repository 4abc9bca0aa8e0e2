/*
 * Keeps a one-column cell sheet in step with a vector of items. Adding and removing change the
 * vector at once, but the sheet learns of it only from Rebuild, which sets the count and the cell
 * size again and clears the selection. A caller that passes `update` as false therefore has to end
 * with a Rebuild. Positions count from 1 and the sheet's indices from 0, so the methods convert
 * between them on the way in and out.
 */
#include "framework/controls/CListBox.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CMessage.h"

namespace Vantor {
namespace {

const CPaneBuilder<CListBox> builder("CListBox");

constexpr std::uint32_t kUsualBinding = kBind_YSizeable | kBind_YScrollable | kBind_LimitTopLeft;
constexpr std::int32_t kRowSpace = 2;

// One multiplication moves all the option bits five places up: 0x11, multi-select with
// deselect-outside, becomes 0x220. That works only while both enums keep the options in the same
// order without gaps, of which the assertion checks the first and the last.
CCellSheet::Geometry ToGeometry(std::uint32_t listOptions) {
  static_assert(kListBox_MultiSelect * 0x20 == kCellSheet_MultiSelect &&
                kListBox_DeselectOutside * 0x20 == kCellSheet_DeselectOutside);
  CCellSheet::Geometry geometry;
  geometry.options = kCellSheet_OneDimension | listOptions * 0x20;
  return geometry;
}

}  // namespace

CListBox::CListBox(CView* parent, CViewParams& params)
    : CCellSheet(parent, params, params.GetFrameInterior(parent),
                 params.GetViewOptions(kView_ContextClick), params.GetViewBinding(kUsualBinding),
                 params.GetViewID(CObjID()), ToGeometry(params.GetListOptions(kListBox_NoOptions))),
      font_(params.GetControlFont()) {
  // The row height needs font_, which is built after the base class, so the geometry can't be
  // completed before this point.
  Rebuild(false);
}

void CPaneBuilder<CListBox>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kListBox_NoOptions), NAMED(kListBox_MultiSelect),
                          NAMED(kListBox_ContiguousSelect), NAMED(kListBox_TrackSelect),
                          NAMED(kListBox_TrackRange), NAMED(kListBox_DeselectOutside)});
}

CView* CPaneBuilder<CListBox>::Build(CView* parent, CViewParams& params) {
  return new CListBox(parent, params);  // the parent owns it
}

// What has been added before the window was complete stays.
void CListBox::FinishCreate() {
  if (GetItems().empty()) CCellSheet::FinishCreate();
}

std::int32_t CListBox::GetModelCount() {
  // FillItems adds to the vector itself, so the count includes items that were there before.
  FillItems(GetItems());
  return static_cast<std::int32_t>(GetItems().size());
}

// Items

CListBoxItem* CListBox::GetItemAt(std::uint32_t position) const {
  return dynamic_cast<CListBoxItem*>(GetItem(static_cast<std::int32_t>(position) - 1));
}

std::uint32_t CListBox::GetPositionOf(const CListBoxItem* item) const {
  return static_cast<std::uint32_t>(IndexOfItem(item) + 1);
}

std::uint32_t CListBox::GetSelectedPosition() const {
  const Selection selection = GetSelectionRange();
  return selection.count > 0 ? selection.first + 1 : 0;
}

void CListBox::SelectPosition(std::uint32_t position, bool notify) {
  const std::uint32_t code = notify ? kValueCommitted : 0;
  // Position 0 and positions past the end clear the selection.
  if (position >= 1 && position <= GetItemCount()) {
    SelectCell(static_cast<std::int32_t>(position) - 1, false, false, code, false);
  } else {
    SelectNone(code, false);
  }
}

void CListBox::AppendItem(std::unique_ptr<CListBoxItem> item, bool update, bool redrawNow) {
  InsertItem(std::move(item), GetItemCount() + 1, update, redrawNow);
}

void CListBox::PrependItem(std::unique_ptr<CListBoxItem> item, bool update, bool redrawNow) {
  InsertItem(std::move(item), 1, update, redrawNow);
}

void CListBox::InsertItem(std::unique_ptr<CListBoxItem> item, std::uint32_t position, bool update,
                          bool redrawNow) {
  if (!item) return;
  // With 3 items, position 0 becomes 1 and position 9 becomes 4, which is the end.
  position = std::clamp(position, 1U, GetItemCount() + 1);
  GetItems().insert(GetItems().begin() + (position - 1), std::move(item));
  if (update) Rebuild(redrawNow);
}

void CListBox::RemoveItem(std::uint32_t position, bool update, bool redrawNow) {
  // Without items the range below would run from 1 to 0, which std::clamp doesn't allow.
  if (GetItems().empty()) return;
  position = std::clamp(position, 1U, GetItemCount());
  GetItems().erase(GetItems().begin() + (position - 1));
  if (update) Rebuild(redrawNow);
}

void CListBox::Rebuild(bool redrawNow) {
  Geometry geometry = GetGeometry();
  geometry.count = static_cast<std::int32_t>(GetItemCount());
  // A row height once found is kept. While it is 0, for want of a port, each Rebuild measures
  // again.
  geometry.cellSize = {GetItemWidth(),
                       geometry.cellSize.y > 0 ? geometry.cellSize.y : GetItemHeight()};
  SetGeometry(geometry, true, false, true);
  SelectNone(0, false);
  if (redrawNow) RedrawAll();
}

// Sizes

std::int32_t CListBox::GetItemWidth() {
  std::int32_t width = 0;
  for (const auto& item : GetItems()) width = std::max(width, item->GetSize().x);
  return width;
}

std::int32_t CListBox::GetItemHeight() const {
  return GetPort() ? GetPort()->GetFontInfo(font_).GetLineHeight() + kRowSpace : 0;
}

}  // namespace Vantor
