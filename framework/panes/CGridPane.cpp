/*
 * Lays out equal cells in rows and columns and gives children the rectangle of the cell they name.
 * The builder and the pane both read the same Grid from the layout, so the size that is asked for
 * matches the cells handed out later.
 */
#include "framework/panes/CGridPane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CGridPane> builder("CGridPane");

}  // namespace

CGridPane::Grid CGridPane::Grid::Read(const CViewParams& params) {
  return {params.GetCellCount({1, 1}), params.GetCellSize({1, 1}), params.GetCellSpacing({}),
          params.GetFrameSize({})};
}

CPoint CGridPane::Grid::GetSize() const {
  // There is one space fewer than there are cells: three columns of 20 with a spacing of 5 take 60
  // + 10 = 70, plus the frame.
  return {frame.left + count.x * cell.x + (count.x - 1) * spacing.x + frame.right,
          frame.top + count.y * cell.y + (count.y - 1) * spacing.y + frame.bottom};
}

CRect CGridPane::GetGridCellRect(const CPoint& cell) const {
  const std::int32_t left =
      GetBounds().left + grid_.frame.left + cell.x * (grid_.cell.x + grid_.spacing.x);
  const std::int32_t top =
      GetBounds().top + grid_.frame.top + cell.y * (grid_.cell.y + grid_.spacing.y);
  return {left, top, left + grid_.cell.x, top + grid_.cell.y};
}

CRect CGridPane::GetInterior(std::uint32_t cell) const {
  // Also keeps the division below from a column count of zero. The child gets an empty rectangle
  // at the first cell's corner.
  if (grid_.count.x < 1 || grid_.count.y < 1) {
    const CPoint corner = GetBounds().GetTopLeft() + grid_.frame.GetTopLeft();
    return {corner.x, corner.y, corner.x, corner.y};
  }
  const auto columns = static_cast<std::uint32_t>(grid_.count.x);
  // In three columns, cell 5 is column 2 of row 1. Numbers past the last cell go on in rows below
  // the grid.
  return GetGridCellRect(
      {static_cast<std::int32_t>(cell % columns), static_cast<std::int32_t>(cell / columns)});
}

void CPaneBuilder<CGridPane>::ResolveSize(CWindow* context, CViewParams& params) {
  const CPoint size = CGridPane::Grid::Read(params).GetSize();
  params.CompleteSize(size.x, size.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CGridPane>::Build(CView* parent, CViewParams& params) {
  return new CGridPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
