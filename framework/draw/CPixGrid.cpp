/*
 * Splits a rectangle into cells, one axis at a time. SetGrid works out the count and the outer
 * sizes, and GetCell derives edges from them on demand, so SetOrigin can move the grid by changing
 * the starts alone.
 */
#include "framework/draw/CPixGrid.h"

#include <algorithm>

namespace Vantor {

void CPixGrid::Axis::Set(std::int32_t from, std::int32_t to, std::int32_t cellFrom,
                         std::int32_t cellTo) {
  *this = {from, 0, std::max(cellTo - cellFrom, 1), 0, 0};
  const std::int32_t length = std::max(to - from, 0);
  if (!length) return;
  // From 0 to 10 with a cell from 3 to 7: size 4, first 3, rest 7, count 1 + 10 / 4 = 3, last 3.
  first = (cellFrom - from) % size;  // to the next grid line
  // The remainder can be negative when the cell starts before the rectangle. It is 0 on a grid
  // line, where the first cell gets the full size.
  if (first < 1) first += size;
  if (length <= first) {
    first = length;
    count = 1;
    return;
  }
  const std::int32_t rest = length - first;
  count = 1 + (rest + size - 1) / size;
  last = rest - (count - 2) * size;
}

std::int32_t CPixGrid::Axis::GetStart(std::int32_t cell) const {
  return cell == 0 ? start : start + first + (cell - 1) * size;
}

std::int32_t CPixGrid::Axis::GetEnd(std::int32_t cell) const {
  if (cell == 0) return start + first;
  return GetStart(cell) + (cell == count - 1 ? last : size);
}

void CPixGrid::SetOrigin(std::int32_t x, std::int32_t y) {
  x_.start = x;
  y_.start = y;
}

void CPixGrid::SetGrid(const CRect& bounds, const CRect& cell) {
  x_.Set(bounds.left, bounds.right, cell.left, cell.right);
  y_.Set(bounds.top, bounds.bottom, cell.top, cell.bottom);
}

CRect CPixGrid::GetCell(std::int32_t column, std::int32_t row) const {
  return {x_.GetStart(column), y_.GetStart(row), x_.GetEnd(column), y_.GetEnd(row)};
}

}  // namespace Vantor
