// What the process asks of a mouse tracker. Every CTracker is one.
#pragma once

#include "framework/foundation/Events.h"

namespace Vantor {

class CTrackerAccess {
 public:
  virtual CObjID GetButton() const = 0;  // whose release ends the tracking, kMouseButtonPrimary...
  virtual bool Step(const CEventInfo& event) = 0;  // in screen coordinates; whether it did anything
  virtual bool WantsIdle() const = 0;              // after steps that did nothing
  virtual void IdleStep(const CEventInfo& event) = 0;
  virtual void Stop() = 0;

 protected:
  ~CTrackerAccess() = default;
};

}  // namespace Vantor
