// A small grid of tool buttons in a palette, perhaps with a divider along one side.
#pragma once

#include "framework/panes/CGridPane.h"

namespace Vantor {

enum EToolFrame : std::uint32_t {
  kToolFrame_Normal = 0,
  kToolFrame_LDiv = 1,
  kToolFrame_TDiv = 2,
  kToolFrame_RDiv = 3,
  kToolFrame_BDiv = 4
};

class CToolGrid : public CGridPane {
 public:
  CToolGrid(CView* parent, CViewParams& params);

  static Grid ReadGrid(const CViewParams& params);
  void Draw(const CDrawRequest& request) override;

 private:
  std::uint32_t toolFrame_;
};

template <>
class CPaneBuilder<CToolGrid> : public CPaneBuilder<CGridPane> {
 public:
  using CPaneBuilder<CGridPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
