// A grid of cells laid over a rectangle. Its lines need not start at the rectangle's corner, so the
// outer cells may be smaller than the others.
#pragma once

#include <cstdint>

#include "framework/foundation/Geometry.h"

namespace Vantor {

class CPixGrid {
 public:
  virtual ~CPixGrid() = default;

  virtual void Reset() { x_ = y_ = {}; }
  void SetOrigin(std::int32_t x, std::int32_t y);

  // Grid lines repeat those of `cell` in both directions.
  virtual void SetGrid(const CRect& bounds, const CRect& cell);

  std::int32_t GetColumns() const { return x_.count; }
  std::int32_t GetRows() const { return y_.count; }
  CRect GetCell(std::int32_t column, std::int32_t row) const;

 private:
  // The cells along one axis.
  struct Axis {
    std::int32_t start = 0;
    std::int32_t count = 0;
    std::int32_t size = 0;   // of the inner cells
    std::int32_t first = 0;  // size of the first cell
    std::int32_t last = 0;   // size of the last cell, 0 when there is only one

    void Set(std::int32_t from, std::int32_t to, std::int32_t cellFrom, std::int32_t cellTo);
    std::int32_t GetStart(std::int32_t cell) const;
    std::int32_t GetEnd(std::int32_t cell) const;
  };

  Axis x_;
  Axis y_;
};

}  // namespace Vantor
