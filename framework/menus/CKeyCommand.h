// Keyboard shortcuts: a key and its modifiers, as menus show them and key messages match them.
#pragma once

#include <cstdint>

#include "framework/foundation/CString.h"
#include "framework/foundation/Events.h"

namespace Vantor {

class CKeyboardMessage;

// A key, named by what it shows. Shift is no part of it: '1' and '!' are the same key under two
// names, which differ only in a shortcut's text.
// clang-format off
enum class EKeyCode : std::uint32_t {
  kNone = 0,
  kSpace = 1, kBackspace, kTab, kEnter,
  kA = 10, kB, kC, kD, kE, kF, kG, kH, kI, kJ, kK, kL, kM, kN, kO, kP, kQ, kR, kS, kT, kU, kV, kW,
  kX, kY, kZ,
  k1 = 40, k2, k3, k4, k5, k6, k7, k8, k9, k0,
  kExclamation = 50, kAt, kNumberSign, kDollar, kPercent, kCaret, kAmpersand, kAsterisk,
  kLeftParenthesis, kRightParenthesis,
  kBackquote = 60, kMinus, kEquals, kLeftBracket, kRightBracket, kBackslash, kSemicolon,
  kApostrophe, kComma, kPeriod, kSlash,
  kTilde = 80, kUnderscore, kPlus, kLeftBrace, kRightBrace, kVerticalBar, kColon, kQuote, kLess,
  kGreater, kQuestion,
  kEscape = 99,
  kF1 = 100, kF2, kF3, kF4, kF5, kF6, kF7, kF8, kF9, kF10, kF11, kF12,
  kPrintScreen = 112, kScrollLock, kPause,
  kInsert = 130, kDelete, kHome, kEnd, kPageUp, kPageDown,
  kLeft = 140, kRight, kUp, kDown,
  kPad1 = 150, kPad2, kPad3, kPad4, kPad5, kPad6, kPad7, kPad8, kPad9, kPad0,
  kPadDecimal = 160, kPadPlus, kPadMinus, kPadMultiply, kPadDivide, kPadEquals,
  kNumLock = 166,
  kPadEnter = 167,
};
// clang-format on

// 255 for a code without a key.
std::uint32_t KeyCodeToVirtualKey(EKeyCode key);

struct CKeyCommand {
  EKeyCode key = EKeyCode::kNone;  // kNone: no shortcut
  CKeyModifiers modifiers;

  bool operator==(const CKeyCommand&) const = default;

  // The localised text, "Ctrl+Shft+H". False, and an empty text, when there is no such key.
  bool GetText(CString& text) const;

  // Whether the message is this key going down with the same Alt, command and Shift keys.
  bool Matches(const CKeyboardMessage& message, bool allowRepeat) const;
};

}  // namespace Vantor
