// One drag of a slider: it moves the thumb and sends the messages. What they cause may delete the
// slider.
#pragma once

#include "framework/controls/CDragSlider.h"
#include "framework/window/CTracker.h"

namespace Vantor {

class CSliderTracker : public CTracker {
 public:
  explicit CSliderTracker(CDragSlider& slider);

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  bool Idle(const CEventInfo& event) override;
  void End(bool aborted) override;

 private:
  void Follow(bool sendAnyway = false);
  void Send(std::uint32_t code, const CNumber& value, const CNumber& former);

  CDragSlider& slider_;       // gone when GetView answers null
  CDragSlider::State start_;  // before the press
  double grip_ = 0;           // from the mouse to the thumb's place, when it was pressed itself
  bool active_ = false;
};

}  // namespace Vantor
