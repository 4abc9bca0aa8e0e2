// A progress bar in the system's classic look, in a sunken frame.
#pragma once

#include "framework/panes/CProgressBar.h"

namespace Vantor {

// Keeps the behaviour of the base bar and replaces only its sizes, the bar's region, the outside
// drawing and the brush for the rest.
class CSystemProgress : public CProgressBar {
 public:
  using CProgressBar::CProgressBar;

  // Both sizes below take their height from here, so a change moves them together.
  static std::int32_t GetHeight() { return 14; }
  CPoint GetNaturalSize() const override { return {16, GetHeight()}; }
  CPoint GetPreferredSize() const override { return {100, GetHeight()}; }

  CRegion GetBarRegion() const override;
  void DrawOutside(const CDrawRequest& request) override;

 protected:
  const CBrush& GetRestBrush() const override;
};

template <>
class CPaneBuilder<CSystemProgress> : public CPaneBuilder<CProgressBar> {
 public:
  using CPaneBuilder<CProgressBar>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
