// What a window asks of the push buttons in it. The window presses one of them for the Enter key,
// one for Escape, and shows which one Enter would press.
#pragma once

namespace Vantor {

class CView;

class CWindowButton {
 public:
  virtual CView* GetButtonView() = 0;
  virtual bool Press() = 0;  // a click made by the program

  // The roles. The window sees to it that one button has each.
  virtual bool IsDefault() const = 0;
  virtual bool IsCancel() const = 0;
  virtual void SetDefault(bool on) = 0;
  virtual void SetCancel(bool on) = 0;

  virtual void ShowDefault(bool on) = 0;  // the look of the one that Enter presses

 protected:
  ~CWindowButton() = default;
};

}  // namespace Vantor
