// Drags a marquee of moving stripes over a view. Track answers whether the user has completed it.
#pragma once

#include "framework/window/CTracker.h"

namespace Vantor {

class CZoomTracker : public CTracker {
 public:
  CZoomTracker(CView* view, std::uint32_t options);

  const CRect& GetRect() const { return marquee_; }
  virtual void DrawMarquee(const CRect& rect, const CRegion& region);

  void DrawSelf(const CDrawRequest& request) override;

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  bool Idle(const CEventInfo& event) override;
  void End(bool aborted) override;
  bool Finish() override { return isComplete_ && GetView(); }
  void PointsShifted(const CPoint& d) override;

 private:
  CRect marquee_;  // the pixels at both ends included
  CRect drawn_;
  std::uint32_t phase_ = 0;
  double lastPhaseTime_;
  bool isComplete_ = false;
};

}  // namespace Vantor
