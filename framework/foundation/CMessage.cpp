#include "framework/foundation/CMessage.h"

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/Clock.h"

namespace Vantor {

CMessage::CMessage(CMessenger* source, CObjID id)
    : CMessage(source, CKeyModifiers(), GetTickSeconds(), id) {}

CMessage::CMessage(const CMessage& other)
    : CMessage(other.source_, other.modifiers_, other.time_, other.id_) {}

bool CMessage::RouteTo(CMessenger& messenger) const { return messenger.DispatchOther(*this); }

std::unique_ptr<CMessage> CValueMessage::Clone() const {
  return std::make_unique<CValueMessage>(*this);
}

bool CValueMessage::RouteTo(CMessenger& messenger) const { return messenger.DispatchValue(*this); }

std::unique_ptr<CMessage> CCommandMessage::Clone() const {
  return std::make_unique<CCommandMessage>(*this);
}

bool CCommandMessage::RouteTo(CMessenger& messenger) const {
  return messenger.DispatchCommand(*this);
}

}  // namespace Vantor
