// The value message of a control: what its value is now, what it was before, and what it was when
// the present drag or other gesture began (for a change outside of one: the same as before).
//
//   if (auto* change = dynamic_cast<const CValMsg<EButtonValue>*>(&message)) ...
#pragma once

#include "framework/foundation/CMessage.h"

namespace Vantor {

template <typename T>
class CValMsg : public CValueMessage {
 public:
  CValMsg(CMessenger* source, CObjID id, std::uint32_t code, const T& value, const T& oldValue,
          const T& startValue)
      : CValueMessage(source, id, code),
        value_(value),
        oldValue_(oldValue),
        startValue_(startValue) {}
  CValMsg(CMessenger* source, CKeyModifiers modifiers, double time, CObjID id, std::uint32_t code,
          const T& value, const T& oldValue, const T& startValue)
      : CValueMessage(source, modifiers, time, id, code),
        value_(value),
        oldValue_(oldValue),
        startValue_(startValue) {}

  // The change of a part, as the control that it belongs to tells it on.
  CValMsg(CMessenger* source, CObjID id, const CValMsg& change)
      : CValMsg(source, change.GetModifiers(), change.GetTime(), id, change.GetCode(),
                change.value_, change.oldValue_, change.startValue_) {}

  std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CValMsg>(*this); }

  const T& GetValue() const { return value_; }
  const T& GetOldValue() const { return oldValue_; }
  const T& GetStartValue() const { return startValue_; }

 private:
  T value_;
  T oldValue_;
  T startValue_;
};

}  // namespace Vantor
