// A key message of the system, translated for the framework.
#pragma once

#include <cstdint>

#include "framework/foundation/CMessage.h"
#include "framework/menus/CKeyCommand.h"
#include "platform/Types.h"

namespace Vantor {

// The key of a key message and the character that belongs to it; both 0 for any other message.
struct CKeyStroke {
  std::uint32_t virtualKey = 0;
  std::uint32_t character = 0;

  CKeyStroke() = default;
  CKeyStroke(UINT message, WPARAM wParam, LPARAM lParam);

  bool IsHorizontalArrow() const;
  bool IsVerticalArrow() const;
  bool IsControlChar() const { return character < 32 || character == 127; }
  bool IsDigit() const { return character >= '0' && character <= '9'; }
  bool IsPrintable() const { return !IsControlChar(); }
  bool IsDecimalPoint() const;  // '.' or the user's own

  // The keys themselves, not the Control key with a letter that types the same character.
  bool IsEnter() const;
  bool IsEscape() const;
};

class CKeyboardMessage : public CMessage {
 public:
  CKeyboardMessage(const MSG& message, bool repeat);                          // from the queue
  CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool repeat);  // in a window

  std::unique_ptr<CMessage> Clone() const override;
  bool RouteTo(CMessenger& messenger) const override;

  const CKeyStroke& GetStroke() const { return stroke_; }
  std::uint32_t GetRepeatCount() const { return repeatCount_; }
  bool IsRepeated() const { return repeated_; }

  bool IsChar(std::uint32_t character) const;
  bool IsKeyDown(EKeyCode key) const;
  bool Matches(EKeyCode key, CKeyModifiers modifiers, bool allowRepeat) const;
  bool IsEnter() const;
  bool IsEscape() const;
  bool IsMnemonic(std::uint32_t letter) const;  // typed alone or with Alt, in either case

 private:
  CKeyboardMessage(CKeyModifiers modifiers, double time, UINT message, WPARAM wParam, LPARAM lParam,
                   bool repeat);
  bool IsAnyKeyDown() const;

  CKeyStroke stroke_;
  std::uint32_t repeatCount_ = 1;
  bool repeated_;
};

}  // namespace Vantor
