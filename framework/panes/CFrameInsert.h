// A pane in one band of the frame around it, as a title in the upper side. The band becomes as wide
// as the insert. The frame's lines run on behind the insert, but not close to its children.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

class CFrameInsert : public CPane {
 public:
  CFrameInsert(CView* parent, CViewParams& params);  // the layout's alignment tells the side

  // Where the frame is to be seen, and what lies around the children.
  virtual void GetDrawRegions(CRegion& open, CRegion& children) const;

  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void Draw(const CDrawRequest& request) override;
};

template <>
class CPaneBuilder<CFrameInsert> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
