// The window of MessageBoxW.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/Types.h"

namespace Platform {

class MessageBox {
 public:
  // The style is made of MB_ constants.
  MessageBox(HWND owner, std::u16string text, std::u16string caption, UINT style);
  ~MessageBox();
  MessageBox(const MessageBox&) = delete;
  MessageBox& operator=(const MessageBox&) = delete;

  // Shows the box until a button is pressed and returns the button's identifier; 0 when it can't be
  // shown.
  int Run();

 private:
  struct Button {
    int id;
    const char16_t* label;
    RECT rect{};
  };

  static LRESULT CALLBACK WindowProcedure(HWND, UINT message, WPARAM, LPARAM);
  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam);

  SIZE Measure();
  bool Open();
  void Loop();
  void UseAnswer();  // one that the user has prepared

  void Paint();

  void HandleKey(int key);
  void HandleMnemonic(char16_t character);
  int ButtonAt(POINT point) const;  // -1: none
  void Focus(int index);
  void PressTo(int index, bool inside);
  void Cancel();
  int CancelId() const;  // 0: the box has no way out but its buttons

  HWND owner_;
  std::u16string text_;
  std::u16string caption_;
  UINT style_;
  std::vector<Button> buttons_;
  RECT textRect_{};
  int stripTop_ = 0;  // the buttons stand on a strip of their own

  HWND window_ = nullptr;
  int focused_ = 0;
  int pressed_ = -1;        // held by the mouse or the space bar
  bool pressedIn_ = false;  // the mouse is still over it
  int result_ = 0;
};

}  // namespace Platform
