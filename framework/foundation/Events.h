// Mouse events as the framework hands them on, and the state of keys and buttons.
#pragma once

#include <cstdint>

#include "framework/foundation/Geometry.h"
#include "framework/foundation/Identifiers.h"

struct MSG;

namespace Vantor {

// A set of modifier keys. The command modifier is the Control key.
class CKeyModifiers {
 public:
  static constexpr std::uint32_t kControl = 0x1;
  static constexpr std::uint32_t kAlt = 0x2;
  static constexpr std::uint32_t kCommand = 0x4;
  static constexpr std::uint32_t kShift = 0x8;
  static constexpr std::uint32_t kCapsLock = 0x10;  // toggled on or held
  static constexpr std::uint32_t kSpaceBar = 0x20;
  static constexpr std::uint32_t kWheelPage = 0x40;  // the wheel scrolls by pages

  constexpr CKeyModifiers() = default;
  constexpr explicit CKeyModifiers(std::uint32_t bits) : bits_(bits) {}

  // The keys as of the message being handled, or as they are right now.
  explicit CKeyModifiers(bool messageTime);

  std::uint32_t GetBits() const { return bits_; }
  bool HasControl() const { return bits_ & kControl; }
  bool HasAlt() const { return bits_ & kAlt; }
  bool HasCommand() const { return bits_ & kCommand; }
  bool HasShift() const { return bits_ & kShift; }
  bool HasCapsLock() const { return bits_ & kCapsLock; }
  bool HasSpaceBar() const { return bits_ & kSpaceBar; }
  bool HasWheelPage() const { return bits_ & kWheelPage; }

  void SetControl(bool on) { Set(kControl, on); }
  void SetAlt(bool on) { Set(kAlt, on); }
  void SetCommand(bool on) { Set(kCommand, on); }
  void SetShift(bool on) { Set(kShift, on); }
  void SetCapsLock(bool on) { Set(kCapsLock, on); }
  void SetSpaceBar(bool on) { Set(kSpaceBar, on); }
  void SetWheelPage(bool on) { Set(kWheelPage, on); }

  // Whether Alt, command and Shift agree. The other bits do not tell shortcuts apart.
  bool SameCommandModifiers(CKeyModifiers other) const {
    return ((bits_ ^ other.bits_) & (kAlt | kCommand | kShift)) == 0;
  }
  bool operator==(const CKeyModifiers&) const = default;

 private:
  void Set(std::uint32_t bit, bool on) { bits_ = on ? bits_ | bit : bits_ & ~bit; }

  std::uint32_t bits_ = 0;
};

struct CEventInfo {
  CEventInfo() = default;
  CEventInfo(CPoint location, CKeyModifiers modifiers, double time)
      : location(location), modifiers(modifiers), time(time) {}
  explicit CEventInfo(const MSG& message);  // its screen point, keys and time

  CPoint location;  // on the screen or in a view, as the holder says
  CKeyModifiers modifiers;
  double time = 0;  // seconds on the tick clock
};

struct CMouseButtonEvent : CEventInfo {
  CMouseButtonEvent() = default;
  CMouseButtonEvent(CPoint location, CKeyModifiers modifiers, double time, CObjID button,
                    CObjID message)
      : CEventInfo(location, modifiers, time), button(button), message(message) {}

  // Whether both make a double click, as far as button, time and place tell. The places are given
  // in the same way.
  bool IsContinuedBy(const CMouseButtonEvent& next) const;

  CObjID button;   // kMouseButtonPrimary and its like
  CObjID message;  // kMessageMouseDown, kMessageMouseUp or kMessageMouseMoved
};

// Each as of the message being handled when `messageTime` is set, else right now. The primary
// button is the right one when the user has swapped them.
bool IsVirtualKeyDown(int virtualKey, bool messageTime);
bool IsPrimaryButtonDown(bool messageTime);
bool IsSecondaryButtonDown(bool messageTime);
bool IsMiddleButtonDown(bool messageTime);
inline bool IsPrimaryButtonDownNow() { return IsPrimaryButtonDown(false); }

CPoint GetMouseLocation();     // on the screen
CEventInfo GetPresentEvent();  // the mouse and the keys right now, on the screen

}  // namespace Vantor
