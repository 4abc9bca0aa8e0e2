// The status strip of a document window: the zoom and, to its right, how far something long has
// got. It may fill the gap beside a scroll bar.
#pragma once

#include "framework/controls/CZoomPanel.h"

namespace Vantor {

class CSystemProgress;

class CZoomProgressCombo : public CPane {
 public:
  CZoomProgressCombo(CView* parent, CViewParams& params);

  CZoomPanel* GetZoomPanel() const;  // null when it has been taken out
  CSystemProgress* GetProgressBar() const;

  static CPoint GetSize(bool inScrollGap) {
    return CZoomPanel::GetSize(inScrollGap) + CPoint{120, 0};
  }
  CPoint GetNaturalSize() const override { return GetSize(inScrollGap_); }

  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void Draw(const CDrawRequest& request) override;

 private:
  bool inScrollGap_;
};

template <>
class CPaneBuilder<CZoomProgressCombo> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
