// A press on a scroll bar that the framework draws. The thumb follows the mouse; arrows and page
// areas step once, and again and ever faster while the mouse stays on them.
#pragma once

#include "framework/panes/CCustomScrollbar.h"
#include "framework/window/CTracker.h"

namespace Vantor {

class CScrollbarTracker : public CTracker {
 public:
  explicit CScrollbarTracker(CCustomScrollbar& bar) : CTracker(&bar, kTrack_Idle), bar_(bar) {}

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  bool Idle(const CEventInfo& event) override;
  void End(bool aborted) override;

 private:
  bool Send(std::uint32_t code, const CNumber& value, const CNumber& oldValue);
  void ShowPressed(const CPoint& mouse);

  CCustomScrollbar& bar_;  // as long as there is a GetView
  std::uint32_t pressedPart_ = kScrollbarPart_None;
  std::uint32_t currentPart_ = kScrollbarPart_None;  // the same while the mouse is on it
  CNumber startValue_ = 0;
  std::int32_t grabOffset_ = 0;  // of the thumb
  CNumber step_ = 0;
  double lastStepTime_ = 0;
  double repeatDelay_ = 0;  // seconds
};

}  // namespace Vantor
