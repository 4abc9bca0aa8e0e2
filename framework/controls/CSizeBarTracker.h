// One drag of a size bar, in screen coordinates. The bar makes it; its neighbours follow as long as
// all of them are there.
#pragma once

#include "framework/controls/CSizeBar.h"
#include "framework/window/CTracker.h"

namespace Vantor {

class CSizeBarTracker : public CTracker {
 public:
  explicit CSizeBarTracker(CSizeBar& bar);

  bool IsComplete() const;  // the bar and the neighbours it began with are still there

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  void End(bool aborted) override;

  // How far the bar goes when the mouse has gone so far: to where the neighbours' sizes allow it.
  virtual std::int32_t ConstrainDelta(std::int32_t delta) const;
  virtual void ApplyLeftFrame(const CRect& frame);
  virtual void ApplyRightFrame(const CRect& frame);

 private:
  void MoveTo(std::int32_t delta);

  CSizeBar& bar_;
  const CSizeBar::Arrangement start_;
  const CViewWatch watches_[3];  // the bar and its neighbours
  std::int32_t delta_ = 0;
};

}  // namespace Vantor
