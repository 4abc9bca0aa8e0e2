// Resizes a window as the mouse drags its size box.
#pragma once

#include "framework/window/CTracker.h"
#include "framework/window/CView.h"

namespace Vantor {

// Shift keeps a drag on one axis: the horizontal one with Alt, the vertical one with the command
// modifier, else the one that it has gone further on.
CPoint LimitToAxis(CPoint drag, CKeyModifiers modifiers);

class CLiveResizer : public CTracker {
 public:
  explicit CLiveResizer(CWindow& window);

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  void End(bool aborted) override;

 private:
  CWindow& window_;
  CViewWatch watch_;  // the window may close in the middle
  CPoint startSize_;
  CPoint size_;
  CRect monitor_;
  CRect workArea_;
};

}  // namespace Vantor
