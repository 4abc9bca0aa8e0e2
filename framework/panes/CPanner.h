// Drags the content of a scrolling view along with the mouse. Shift keeps it on one axis.
#pragma once

#include "framework/window/CTracker.h"

namespace Vantor {

class CPanner : public CTracker {
 public:
  explicit CPanner(CView* view, bool horizontal = true, bool vertical = true)
      : CTracker(view), horizontal_(horizontal), vertical_(vertical) {}

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;

 private:
  bool horizontal_;
  bool vertical_;
  CPoint startMouse_;  // on the screen: the view's own coordinates move
  CPoint startPosition_;
};

}  // namespace Vantor
