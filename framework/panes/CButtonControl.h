// What all buttons have in common, native or drawn by the framework: a kind, a value and a click
// made by the program.
#pragma once

#include <cstdint>

#include "framework/draw/CButtonGraphic.h"
#include "framework/foundation/Identifiers.h"

namespace Vantor {

enum EButtonKind : std::uint32_t { kPushButton = 0, kCheckButton = 1, kRadioButton = 2 };

class CButtonControl {
 public:
  explicit CButtonControl(EButtonKind kind) : kind_(kind) {}
  virtual ~CButtonControl() = default;

  virtual void SetID(CObjID id) = 0;
  virtual CObjID GetID() const = 0;
  virtual bool Press() = 0;  // false when it can't be pressed now
  virtual bool IsTriState() const { return false; }
  virtual EButtonValue GetValue() const = 0;
  virtual void SetValue(EButtonValue value) = 0;  // tells nobody

  EButtonKind GetKind() const { return kind_; }
  bool IsRadio() const { return kind_ == kRadioButton; }
  bool IsChecked() const { return GetValue() == kOn; }
  void SetChecked(bool on) { SetValue(on ? kOn : kOff); }
  void Check() { SetValue(kOn); }
  void Uncheck() { SetValue(kOff); }
  void Toggle() { SetChecked(!IsChecked()); }  // neutral becomes on

 private:
  EButtonKind kind_;
};

}  // namespace Vantor
