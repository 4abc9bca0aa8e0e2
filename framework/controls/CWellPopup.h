// A field with a drop-down arrow: a click in the well sends the control's identifier as a command,
// the arrow opens a menu. What the well shows is the subclass's business.
#pragma once

#include "framework/controls/CMenuPopup.h"

namespace Vantor {

class CWellPopup : public CMenuPopup {
 public:
  CWellPopup(CView* parent, CViewParams& params) : CMenuPopup(parent, params) {}

  CRect GetWellRect() const;
  CRect GetArrowRect() const;

  bool Press();  // clicks the well; false when it can't be pressed now
  virtual void Click(CKeyModifiers modifiers, double time);

  void Draw(const CDrawRequest& request) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;

 protected:
  virtual void DrawWell(const CDrawRequest& request, const CRect& well);
};

template <>
class CPaneBuilder<CWellPopup> : public CPaneBuilder<CMenuPopup> {
 public:
  using CPaneBuilder<CMenuPopup>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
