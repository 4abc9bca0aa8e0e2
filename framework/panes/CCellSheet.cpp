#include "framework/panes/CCellSheet.h"

#include <algorithm>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCellSheet> builder("CCellSheet");

constexpr std::int32_t kUsualLine = 16;
constexpr CColor kMarkColor(0x00FF0000);

CCellSheet::Geometry Sound(CCellSheet::Geometry geometry) {
  const auto raise = [](std::int32_t& number) { number = std::max(number, 0); };
  raise(geometry.count);
  raise(geometry.cellSize.x);
  raise(geometry.cellSize.y);
  raise(geometry.spacing.x);
  raise(geometry.spacing.y);
  raise(geometry.frameSizes.left);
  raise(geometry.frameSizes.top);
  raise(geometry.frameSizes.right);
  raise(geometry.frameSizes.bottom);
  return geometry;
}

}  // namespace

CCellSheet::CCellSheet(CView* parent, CViewParams& params)
    : CSheet(parent, params),
      geometry_(
          Sound({params.GetCellCountTotal(0), params.GetCellSize({}), params.GetCellSpacing({}),
                 params.GetFrameSize({}), params.GetCellOptions(kCellSheet_NoOptions)})) {
  CCellSheet::Relayout(true, true, false);
}

CCellSheet::CCellSheet(CView* parent, CViewParams& params, const CRect& frame,
                       std::uint32_t options, std::uint32_t binding, CObjID id,
                       const Geometry& geometry)
    : CSheet(parent, params, frame, options, binding, 0, 0, id), geometry_(Sound(geometry)) {
  CCellSheet::Relayout(true, true, false);
}

void CPaneBuilder<CCellSheet>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kCellSheet_NoOptions), NAMED(kCellSheet_FlowRight),
                          NAMED(kCellSheet_OneDimension), NAMED(kCellSheet_SizeVariable),
                          NAMED(kCellSheet_VariableResizes), NAMED(kCellSheet_FillEmpty),
                          NAMED(kCellSheet_MultiSelect), NAMED(kCellSheet_ContiguousSelect),
                          NAMED(kCellSheet_TrackSelect), NAMED(kCellSheet_TrackRange),
                          NAMED(kCellSheet_DeselectOutside)});
}

CView* CPaneBuilder<CCellSheet>::Build(CView* parent, CViewParams& params) {
  return new CCellSheet(parent, params);  // the parent owns it
}

void CCellSheet::Dispose() {
  DeleteItems();
  CSheet::Dispose();
}

// Cells and items

CCellSheetItem* CCellSheet::GetItem(std::int32_t index) const {
  const bool exists = index >= 0 && index < static_cast<std::int32_t>(items_.size());
  return exists ? items_[index].get() : nullptr;
}

std::int32_t CCellSheet::IndexOfItem(const CCellSheetItem* item) const {
  const auto found = std::ranges::find(items_, item, &std::unique_ptr<CCellSheetItem>::get);
  return item && found != items_.end() ? static_cast<std::int32_t>(found - items_.begin()) : -1;
}

void CCellSheet::DeleteItems() {
  Items items = std::move(items_);
  items_.clear();
  for (const auto& item : items) {
    if (item) WillDeleteItem(*item);
  }
  while (!items.empty()) items.pop_back();
}

void CCellSheet::SetGeometry(Geometry geometry, bool redraw, bool now, bool force) {
  geometry = Sound(geometry);
  if (geometry == geometry_ && !force) return;
  geometry_ = geometry;
  Relayout(false, redraw, now);
}

void CCellSheet::SetCellCount(std::int32_t count, std::int32_t changed, bool now) {
  CellRange shown;
  const bool redraw = !GetCellsInRect(GetBounds(), shown) || changed <= IndexFromCell(shown.last);
  if (count == geometry_.count) {
    if (redraw) RefreshAll(now);
    return;
  }
  Geometry geometry = geometry_;
  geometry.count = count;
  SetGeometry(geometry, redraw, now, true);
}

void CCellSheet::DropCells() {
  SetHotCell(-1, 0, false);
  lastClicked_ = -1;
  SelectNone(0, false);
  DeleteItems();
}

void CCellSheet::Clear(bool now) {
  DropCells();
  SetCellCount(0, 0, now);
}

// Not by way of an empty sheet, which would scroll to the top.
void CCellSheet::Reload(bool now) {
  DropCells();
  Geometry geometry = geometry_;
  geometry.count = GetModelCount();
  SetGeometry(geometry, true, false, true);
  RefreshAll(now);
}

// Layout

void CCellSheet::MeasureItems() {
  starts_.clear();
  if (!IsVariable()) return;
  const bool down = IsColumn();
  const std::int32_t spacing = down ? geometry_.spacing.y : geometry_.spacing.x;
  starts_.reserve(geometry_.count + 1);
  starts_.push_back(0);
  for (std::int32_t i = 0; i < geometry_.count; ++i) {
    CCellSheetItem* item = GetItem(i);
    if (item && Has(kCellSheet_VariableResizes)) item->Resize();
    const CPoint size = item ? item->GetSize() : geometry_.cellSize;
    starts_.push_back(starts_.back() + std::max(down ? size.y : size.x, 0) + spacing);
  }
}

// By the nominal size: as many as fit, before they share what is left.
CPoint CCellSheet::ComputeGrid() const {
  const auto& [count, size, spacing, frame, options] = geometry_;
  const auto fit = [](std::int32_t room, std::int32_t extent, std::int32_t gap) {
    return std::max(1, std::max(0, room + gap) / (extent + gap));
  };
  if (IsRow()) return {count, 1};
  if (IsColumn()) return {1, count};
  if (Has(kCellSheet_FlowRight)) {
    if (size.y <= 0) return {};
    const auto rows = fit(GetBounds().GetHeight() - frame.top - frame.bottom, size.y, spacing.y);
    return {(count + rows - 1) / rows, rows};
  }
  if (size.x <= 0) return {};
  const auto columns = fit(GetBounds().GetWidth() - frame.left - frame.right, size.x, spacing.x);
  return {columns, (count + columns - 1) / columns};
}

CPoint CCellSheet::GetCellSize() const {
  const auto& [count, nominal, spacing, frame, options] = geometry_;
  const std::int32_t width = GetBounds().GetWidth() - frame.left - frame.right;
  const std::int32_t height = GetBounds().GetHeight() - frame.top - frame.bottom;
  CPoint size = nominal;
  if (IsColumn()) {
    size.x = std::max(width, size.x);
  } else if (IsRow()) {
    size.y = std::max(height, size.y);
  } else if (Has(kCellSheet_FillEmpty) && columns_ > 0 && rows_ > 0) {
    const auto share = [](std::int32_t& extent, std::int32_t gap, std::int32_t n,
                          std::int32_t room) {
      const std::int32_t extra = room - (gap + extent) * n + gap;
      if (extra > 0) extent += extra / n;
    };
    Has(kCellSheet_FlowRight) ? share(size.y, spacing.y, rows_, height)
                              : share(size.x, spacing.x, columns_, width);
  }
  return size;
}

CPoint CCellSheet::ComputeContentSize() const {
  if (!valid_) return {};
  const CRect& frame = geometry_.frameSizes;
  return {GetColumns().GetExtent() + frame.left + frame.right,
          GetRows().GetExtent() + frame.top + frame.bottom};
}

void CCellSheet::Relayout(bool resetScroll, bool redraw, bool now) {
  MeasureItems();
  const CPoint grid = ComputeGrid();
  columns_ = grid.x;
  rows_ = grid.y;
  const CPoint cell = GetCellSize();
  valid_ = geometry_.count > 0 && cell.x > 0 && cell.y > 0;
  const CPoint size = ComputeContentSize();
  const CRect content = {0, 0, size.x, size.y};
  resetScroll ? PlaceImage(content, {}, 0, 0, Floor, redraw) : SetContentRect(content, redraw);
  hotCell_ = -1;
  hotPart_ = 0;
  lastClicked_ = -1;
  if (redraw && now && IsShown()) RedrawAll();
}

void CCellSheet::ResizeWithParent(const CRect& delta) {
  CSheet::ResizeWithParent(delta);
  Relayout(false, true, false);
}

// Where cells lie

CCellSheet::Axis CCellSheet::GetColumns() const {
  return {GetContent().left + geometry_.frameSizes.left, GetCellSize().x, geometry_.spacing.x,
          columns_, IsVariable() && IsRow() ? &starts_ : nullptr};
}

CCellSheet::Axis CCellSheet::GetRows() const {
  return {GetContent().top + geometry_.frameSizes.top, GetCellSize().y, geometry_.spacing.y, rows_,
          IsVariable() && IsColumn() ? &starts_ : nullptr};
}

std::int32_t CCellSheet::Axis::GetStart(std::int32_t cell) const {
  if (!starts) return begin + cell * (size + spacing);
  return begin + (*starts)[std::clamp(cell, 0, count)];
}

std::int32_t CCellSheet::Axis::GetSize(std::int32_t cell) const {
  if (!starts) return size;
  return cell < 0 || cell >= count ? 0 : (*starts)[cell + 1] - (*starts)[cell] - spacing;
}

std::int32_t CCellSheet::Axis::GetExtent() const { return GetStart(count) - begin - spacing; }

// A gap between cells of one size is shared; else it belongs to the cell before it.
std::int32_t CCellSheet::Axis::FindCell(std::int32_t p) const {
  const std::int32_t place = p - begin;
  if (count < 1 || place < -spacing || place >= GetExtent() + spacing) return -1;
  if (!starts) return std::clamp((place + spacing / 2) / (size + spacing), 0, count - 1);
  const auto end = std::upper_bound(starts->begin() + 1, starts->end(), place - spacing);
  return std::min(static_cast<std::int32_t>(end - starts->begin()) - 1, count - 1);
}

bool CCellSheet::Axis::FindRange(std::int32_t from, std::int32_t to, std::int32_t& first,
                                 std::int32_t& last) const {
  if (count < 1 || to <= begin - spacing || from >= begin + GetExtent() + spacing) return false;
  if (starts) {
    first = std::max(FindCell(std::max(from, begin - spacing)), 0);
    const auto next = std::lower_bound(starts->begin(), starts->end(), to - begin);
    last = static_cast<std::int32_t>(next - starts->begin()) - 1;
  } else {
    first = (from - begin) / (size + spacing);
    last = (to - begin + spacing - 1) / (size + spacing);
  }
  first = std::clamp(first, 0, count - 1);
  last = std::clamp(last, first, count - 1);
  return true;
}

CRect CCellSheet::GetCellArea() const {
  return GetContent().IsEmpty() ? GetContent() : ShrinkBy(GetContent(), geometry_.frameSizes);
}

CRect CCellSheet::GetCellRect(CPoint cell) const {
  const Axis columns = GetColumns();
  const Axis rows = GetRows();
  const std::int32_t left = columns.GetStart(cell.x);
  const std::int32_t top = rows.GetStart(cell.y);
  return {left, top, left + columns.GetSize(cell.x), top + rows.GetSize(cell.y)};
}

CRect CCellSheet::GetCellFrameRect(CPoint cell) const {
  const CPoint& gap = geometry_.spacing;
  return GrowBy(GetCellRect(cell), {gap.x, gap.y, gap.x, gap.y});
}

CPoint CCellSheet::CellFromIndex(std::int32_t index) const {
  return columns_ < 1 ? CPoint{} : CPoint{index % columns_, index / columns_};
}

std::int32_t CCellSheet::HitTest(CPoint p) const {
  if (!valid_) return -1;
  const CPoint cell = {GetColumns().FindCell(p.x), GetRows().FindCell(p.y)};
  const std::int32_t index = IndexFromCell(cell);
  return cell.x >= 0 && cell.y >= 0 && IsCell(index) ? index : -1;
}

bool CCellSheet::GetCellsInRect(const CRect& rect, CellRange& range) const {
  return valid_ && !rect.IsEmpty() &&
         GetColumns().FindRange(rect.left, rect.right, range.first.x, range.last.x) &&
         GetRows().FindRange(rect.top, rect.bottom, range.first.y, range.last.y);
}

void CCellSheet::ScrollToCell(std::int32_t index, bool minimal) {
  if (!IsCell(index)) return;
  const CRect frame = GetCellFrameRect(CellFromIndex(index));
  minimal ? ScrollRectIntoView(frame, true, true) : CenterRectInView(frame, true);
}

void CCellSheet::RedrawCell(std::int32_t index, bool now) {
  if (IsCell(index)) RefreshVisible(GetCellFrameRect(CellFromIndex(index)), now);
}

// Scrolling

void CCellSheet::GetScrollUnits(CPoint& line, CPoint& page) const {
  line = {kUsualLine, kUsualLine};
  if (valid_ && !IsColumn()) line.x = GetCellSize().x;
  if (valid_ && !IsRow()) line.y = GetCellSize().y;
  page = {std::max(GetBounds().GetWidth() - line.x, line.x),
          std::max(GetBounds().GetHeight() - line.y, line.y)};
}

// A list scrolls in its own direction only.
CPoint CCellSheet::GetScrollMaximum() const {
  CPoint range = CSheet::GetScrollMaximum();
  if (IsColumn()) range.x = GetScrollPosition().x;
  if (IsRow()) range.y = GetScrollPosition().y;
  return range;
}

// Drawing

void CCellSheet::Draw(const CDrawRequest& request) {
  CCellDamage damage{request.GetRegion(), {}, {}};
  CellRange range;
  if (GetCellsInRect(request.GetBounds(), range)) {
    for (CPoint cell = range.first; cell.y <= range.last.y; ++cell.y) {
      for (cell.x = range.first.x; cell.x <= range.last.x; ++cell.x) {
        const std::int32_t index = IndexFromCell(cell);
        if (!IsCell(index)) continue;
        GetAnswering(index).Draw(*this, index, GetCellRect(cell), GetCellFrameRect(cell), damage);
      }
    }
  }
  CRegion part;
  if (damage.rest.Intersect(damage.marks, part)) PaintMarks(part);
  damage.rest.Subtract(damage.marks, damage.rest);
  if (damage.rest.Intersect(damage.spacing, part)) PaintSpacing(part);
  damage.rest.Subtract(damage.spacing, damage.rest);
  if (!damage.rest.IsEmpty()) EraseBackground(damage.rest);
}

void CCellSheet::PaintMarks(const CRegion& region) {
  GetPort()->FillRegion(region, CBrush(kMarkColor));
}

void CCellSheet::PaintSpacing(const CRegion& region) {
  GetPort()->FillRegion(region, *CDrawTools::Get()->GetBlackBrush());
}

void CCellSheet::DrawCell(std::int32_t, const CRect& cell, const CRect& frame,
                          CCellDamage& damage) {
  CPoint origin;
  GetPort()->FillRect(cell, *GetBackgroundBrush(origin));
  damage.rest.Subtract(cell, damage.rest);
  damage.spacing.Union(frame, damage.spacing);
}

}  // namespace Vantor
