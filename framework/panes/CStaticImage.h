// An icon in the middle of a frame, in the state of its view.
#pragma once

#include "framework/draw/CIcon.h"
#include "framework/panes/CFramePane.h"

namespace Vantor {

class CStaticImage : public CFramePane {
 public:
  CStaticImage(CView* parent, CViewParams& params)
      : CFramePane(parent, params), icon_(params.GetIcon()) {}

  void SetIcon(const CIcon& icon, bool now);  // `now` draws it at once
  CPoint GetNaturalSize() const override;

 protected:
  void DrawInterior(const CDrawRequest& request) override;

 private:
  CIcon icon_;
};

template <>
class CPaneBuilder<CStaticImage> : public CPaneBuilder<CFramePane> {
 public:
  using CPaneBuilder<CFramePane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
