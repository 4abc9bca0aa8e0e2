#include "framework/menus/CKeyboardMessage.h"

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/NumberText.h"
#include "framework/foundation/StandardIDs.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

struct KeyMessageRow {
  UINT message;
  const CNamedObjID* id;
  bool isChar;     // carries a character, not a key
  bool isCounted;  // its lParam counts repeats
};

constexpr KeyMessageRow kKeyMessages[] = {
    {WM_KEYDOWN, &kMessageKeyDown, false, true},
    {WM_KEYUP, &kMessageKeyUp, false, false},
    {WM_CHAR, &kMessageKeyChar, true, true},
    {WM_DEADCHAR, &kMessageKeyDeadChar, true, true},
    {WM_SYSKEYDOWN, &kMessageSysKeyDown, false, true},
    {WM_SYSKEYUP, &kMessageSysKeyUp, false, false},
    {WM_SYSCHAR, &kMessageSysKeyChar, true, true},
    {WM_SYSDEADCHAR, &kMessageSysKeyDeadChar, true, true},
};

const KeyMessageRow* FindKeyMessage(UINT message) {
  for (const KeyMessageRow& row : kKeyMessages) {
    if (row.message == message) return &row;
  }
  return nullptr;
}

std::uint32_t ToLower(std::uint32_t character) {
  return character >= 'A' && character <= 'Z' ? character + 32 : character;
}

}  // namespace

CKeyStroke::CKeyStroke(UINT message, WPARAM wParam, LPARAM lParam) {
  const KeyMessageRow* row = FindKeyMessage(message);
  if (!row) return;
  const auto code = static_cast<UINT>(wParam);
  if (row->isChar) {
    character = code;
    virtualKey = MapVirtualKeyW((lParam >> 16) & 255, MAPVK_VSC_TO_VK);
  } else {
    virtualKey = code;
    character = MapVirtualKeyW(code, MAPVK_VK_TO_CHAR);
  }
}

bool CKeyStroke::IsHorizontalArrow() const {
  return virtualKey == VK_LEFT || virtualKey == VK_RIGHT;
}

bool CKeyStroke::IsVerticalArrow() const { return virtualKey == VK_UP || virtualKey == VK_DOWN; }

bool CKeyStroke::IsDecimalPoint() const {
  return character == '.' || character == GetDecimalSeparator();
}

bool CKeyStroke::IsEnter() const {
  return (character == 13 && virtualKey != 'M') || (character == 3 && virtualKey != 'C');
}

bool CKeyStroke::IsEscape() const {
  return character == 27 && virtualKey != KeyCodeToVirtualKey(EKeyCode::kLeftBracket);
}

CKeyboardMessage::CKeyboardMessage(const MSG& message, bool repeat)
    : CKeyboardMessage(CKeyModifiers(true), MessageTimeSeconds(message), message.message,
                       message.wParam, message.lParam, repeat) {}

CKeyboardMessage::CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool repeat)
    : CKeyboardMessage(CKeyModifiers(true), GetTickSeconds(), message, wParam, lParam, repeat) {}

CKeyboardMessage::CKeyboardMessage(CKeyModifiers modifiers, double time, UINT message,
                                   WPARAM wParam, LPARAM lParam, bool repeat)
    : CMessage(modifiers, time, CObjID()), stroke_(message, wParam, lParam) {
  if (const KeyMessageRow* row = FindKeyMessage(message)) {
    SetID(*row->id);
    if (row->isCounted) repeatCount_ = lParam & 0xFFFF;
  }
  repeated_ = repeat || repeatCount_ >= 2;
}

std::unique_ptr<CMessage> CKeyboardMessage::Clone() const {
  return std::make_unique<CKeyboardMessage>(*this);
}

bool CKeyboardMessage::RouteTo(CMessenger& messenger) const { return messenger.DispatchKey(*this); }

bool CKeyboardMessage::IsChar(std::uint32_t character) const {
  return GetID() == kMessageKeyChar && stroke_.character == character;
}

bool CKeyboardMessage::IsAnyKeyDown() const {
  return GetID() == kMessageKeyDown || GetID() == kMessageSysKeyDown;
}

bool CKeyboardMessage::IsKeyDown(EKeyCode key) const {
  return IsAnyKeyDown() && stroke_.virtualKey == KeyCodeToVirtualKey(key);
}

bool CKeyboardMessage::Matches(EKeyCode key, CKeyModifiers modifiers, bool allowRepeat) const {
  return (allowRepeat || !repeated_) && IsKeyDown(key) &&
         GetModifiers().SameCommandModifiers(modifiers);
}

bool CKeyboardMessage::IsEnter() const { return GetID() == kMessageKeyChar && stroke_.IsEnter(); }
bool CKeyboardMessage::IsEscape() const { return GetID() == kMessageKeyChar && stroke_.IsEscape(); }

bool CKeyboardMessage::IsMnemonic(std::uint32_t letter) const {
  const bool isChar = GetID() == kMessageKeyChar || GetID() == kMessageSysKeyChar;
  return isChar && !GetModifiers().HasControl() && !GetModifiers().HasCommand() &&
         ToLower(stroke_.character) == ToLower(letter);
}

}  // namespace Vantor
