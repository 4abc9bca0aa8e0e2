// A pane divided into equal cells, for a pane in each. A child names its cell as the interior that
// it lies in; cells are numbered row by row.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

class CGridPane : public CPane {
 public:
  struct Grid {
    CPoint count = {1, 1};  // columns and rows
    CPoint cell = {1, 1};
    CPoint spacing;
    CRect frame;  // free on each side

    // Each part that the layout doesn't give is as here.
    static Grid Read(const CViewParams& params);
    CPoint GetSize() const;
  };

  CGridPane(CView* parent, CViewParams& params) : CGridPane(parent, params, Grid::Read(params)) {}
  CGridPane(CView* parent, CViewParams& params, const Grid& grid)
      : CPane(parent, params), grid_(grid) {}

  CRect GetGridCellRect(const CPoint& cell) const;  // also beyond the last
  CRect GetInterior(std::uint32_t cell) const override;

 private:
  Grid grid_;
};

template <>
class CPaneBuilder<CGridPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
