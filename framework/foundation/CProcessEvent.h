// Work put off until the event loop gets to it.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/CMessage.h"

namespace Vantor {

class CProcessEvent {
 public:
  explicit CProcessEvent(std::int8_t priority);  // stamped with the time now
  CProcessEvent(const CProcessEvent&) = delete;
  CProcessEvent& operator=(const CProcessEvent&) = delete;
  virtual ~CProcessEvent() = default;

  double GetTime() const { return time_; }  // seconds on the tick clock
  std::int8_t GetPriority() const { return priority_; }

  virtual bool IsValid() const { return true; }
  virtual void ForgetMessenger(CMessenger*) {}
  virtual void Run() = 0;

 private:
  double time_;
  std::int8_t priority_;
};

// Who gets a posted message.
enum class EMessageRouting : std::int8_t { kTo = 0, kToProcess = 1, kToTarget = 2 };

// Delivers a message to a messenger.
class CMessageEvent : public CProcessEvent {
 public:
  CMessageEvent(std::unique_ptr<CMessage> message, CMessenger* target, EMessageRouting routing,
                std::int8_t priority);

  bool IsValid() const override;
  void ForgetMessenger(CMessenger* messenger) override;
  void Run() override;

 private:
  std::unique_ptr<CMessage> message_;
  CMessenger* target_;  // for kTo only
  EMessageRouting routing_;
};

// Posts a copy of the message to the current process, which owns the event that is returned. Posts
// nothing, and returns null, without a process and for kTo without a target.
CMessageEvent* PostMessageEvent(const CMessage& message, CMessenger* target,
                                EMessageRouting routing, std::int8_t priority);

}  // namespace Vantor
