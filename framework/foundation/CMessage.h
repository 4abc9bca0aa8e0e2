// Messages from one framework object to another: a command, a changed value, a key. Senders build
// them on the stack; a message that must outlive the call is cloned.
//
// The class of a message decides its route through the messengers (see CMessenger).
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/Events.h"
#include "framework/foundation/Identifiers.h"

namespace Vantor {

class CMessenger;

class CMessage {
 public:
  CMessage(const CMessage& other);  // a copy is not posted
  CMessage& operator=(const CMessage&) = delete;
  virtual ~CMessage() = default;

  virtual std::unique_ptr<CMessage> Clone() const = 0;

  // Offers the message to the messenger's route for its class.
  virtual bool RouteTo(CMessenger& messenger) const;

  CMessenger* GetSource() const { return source_; }  // null when nobody in particular
  void ForgetSource() { source_ = nullptr; }
  CKeyModifiers GetModifiers() const { return modifiers_; }
  double GetTime() const { return time_; }  // seconds on the tick clock
  CObjID GetID() const { return id_; }      // what the message is
  bool IsPosted() const { return posted_; }
  void SetPosted(bool posted) { posted_ = posted; }

 protected:
  // Without a time the message is of now.
  explicit CMessage(CObjID id) : CMessage(nullptr, id) {}
  CMessage(CMessenger* source, CObjID id);
  CMessage(CKeyModifiers modifiers, double time, CObjID id)
      : CMessage(nullptr, modifiers, time, id) {}
  CMessage(CMessenger* source, CKeyModifiers modifiers, double time, CObjID id)
      : source_(source), modifiers_(modifiers), time_(time), id_(id) {}

  void SetID(CObjID id) { id_ = id; }

 private:
  CMessenger* source_;
  CKeyModifiers modifiers_;
  double time_;
  CObjID id_;
  bool posted_ = false;
};

// How a value changed.
inline constexpr std::uint32_t kValueEditBegins = 1;  // a field has got the keyboard
inline constexpr std::uint32_t kValueCommitted = 2;
inline constexpr std::uint32_t kValueStepped = 3;       // by a key
inline constexpr std::uint32_t kValueEdited = 4;        // by typing, which may go on
inline constexpr std::uint32_t kValueEditEnds = 5;      // the field's text is committed
inline constexpr std::uint32_t kValueChangeBegins = 6;  // a drag, a live move or resize
inline constexpr std::uint32_t kValueChanging = 7;
inline constexpr std::uint32_t kValueChangeEnds = 8;
inline constexpr std::uint32_t kValueHeld = 9;  // a drag pauses with the button down

// The value of a control or window changed.
class CValueMessage : public CMessage {
 public:
  CValueMessage(CMessenger* source, CObjID id, std::uint32_t code)
      : CMessage(source, id), code_(code) {}
  CValueMessage(CMessenger* source, CKeyModifiers modifiers, double time, CObjID id,
                std::uint32_t code)
      : CMessage(source, modifiers, time, id), code_(code) {}

  std::unique_ptr<CMessage> Clone() const override;
  bool RouteTo(CMessenger& messenger) const override;
  std::uint32_t GetCode() const { return code_; }

 private:
  std::uint32_t code_;
};

// A command; the message's identifier is the command's.
class CCommandMessage : public CMessage {
 public:
  explicit CCommandMessage(CObjID id) : CMessage(id) {}
  explicit CCommandMessage(CCommandID id) : CMessage(ToObjID(id)) {}
  CCommandMessage(CMessenger* source, CObjID id) : CMessage(source, id) {}
  CCommandMessage(CMessenger* source, CCommandID id) : CMessage(source, ToObjID(id)) {}
  CCommandMessage(CMessenger* source, CKeyModifiers modifiers, double time, CObjID id)
      : CMessage(source, modifiers, time, id) {}
  CCommandMessage(CMessenger* source, CKeyModifiers modifiers, double time, CCommandID id)
      : CMessage(source, modifiers, time, ToObjID(id)) {}

  std::unique_ptr<CMessage> Clone() const override;
  bool RouteTo(CMessenger& messenger) const override;
  CCommandID GetCommand() const { return CCommandID(GetID().GetValue()); }

 private:
  static CObjID ToObjID(CCommandID id) { return CObjID(id.GetValue()); }
};

}  // namespace Vantor
