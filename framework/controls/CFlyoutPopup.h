// The small button with a list sign that opens a menu of settings and commands. Without a menu it
// looks disabled.
#pragma once

#include "framework/controls/CMenuPopup.h"

namespace Vantor {

class CFlyoutPopup : public CMenuPopup {
 public:
  using CMenuPopup::CMenuPopup;
  static constexpr CPoint kSize = {18, 13};

  CPoint GetNaturalSize() const override { return kSize; }
  void Draw(const CDrawRequest& request) override;
};

template <>
class CPaneBuilder<CFlyoutPopup> : public CPaneBuilder<CMenuPopup> {
 public:
  using CPaneBuilder<CMenuPopup>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
