// The window of MessageBoxW.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/ModalDialog.h"

namespace Platform {

class MessageBox : ModalDialog {
 public:
  // The style is made of MB_ constants. Without a Cancel, Escape presses `wayOut`, if any.
  MessageBox(HWND owner, std::u16string text, std::u16string caption, UINT style, int wayOut = 0);

  // Shows the box until a button is pressed and returns the button's identifier; 0 when it can't be
  // shown.
  int Run();

 private:
  struct Button {
    int id;
    const char16_t* label;
    RECT rect{};
  };

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  void UseAnswer() override;

  SIZE Measure();
  void Paint(HDC context) override;

  void HandleKey(int key);
  void HandleMnemonic(char16_t character);
  int ButtonAt(POINT point) const;  // -1: none
  void Focus(int index);
  void PressTo(int index, bool inside);
  void Choose(int id);
  void Cancel() override;
  int CancelId() const;  // 0: the box has no way out but its buttons

  std::u16string text_;
  std::u16string caption_;
  UINT style_;
  int wayOut_;  // an identifier, or 0
  std::vector<Button> buttons_;
  RECT textRect_{};
  int stripTop_ = 0;  // the buttons stand on a strip of their own

  int focused_ = 0;
  int pressed_ = -1;        // held by the mouse or the space bar
  bool pressedIn_ = false;  // the mouse is still over it
  int result_ = 0;
};

}  // namespace Platform
