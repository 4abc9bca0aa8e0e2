#include "framework/foundation/CProcessEvent.h"

#include <utility>

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Clock.h"

namespace Vantor {

CProcessEvent::CProcessEvent(std::int8_t priority) : time_(GetTickSeconds()), priority_(priority) {}

CMessageEvent::CMessageEvent(std::unique_ptr<CMessage> message, CMessenger* target,
                             EMessageRouting routing, std::int8_t priority)
    : CProcessEvent(priority), message_(std::move(message)), target_(target), routing_(routing) {}

bool CMessageEvent::IsValid() const {
  return message_ && (routing_ != EMessageRouting::kTo || target_);
}

void CMessageEvent::ForgetMessenger(CMessenger* messenger) {
  if (message_ && message_->GetSource() == messenger) message_->ForgetSource();
  if (target_ == messenger) target_ = nullptr;
}

void CMessageEvent::Run() {
  if (!message_) return;
  CMessenger* receiver = nullptr;
  switch (routing_) {
    case EMessageRouting::kTo:
      receiver = target_;
      break;
    case EMessageRouting::kToProcess:
      receiver = CProcessAccess::GetCurrentMessenger();
      break;
    case EMessageRouting::kToTarget:
      receiver = CMessenger::GetTarget();
      break;
  }
  if (receiver) receiver->Dispatch(*message_);
}

CMessageEvent* PostMessageEvent(const CMessage& message, CMessenger* target,
                                EMessageRouting routing, std::int8_t priority) {
  CProcessAccess* process = CProcessAccess::GetCurrent();
  if (!process || (routing == EMessageRouting::kTo && !target)) return nullptr;
  std::unique_ptr<CMessage> copy = message.Clone();
  copy->SetPosted(true);
  auto event = std::make_unique<CMessageEvent>(std::move(copy), target, routing, priority);
  CMessageEvent* const posted = event.get();
  process->PostProcessEvent(std::move(event));
  return posted;
}

}  // namespace Vantor
