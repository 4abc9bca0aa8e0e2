// A window that wants an answer before its owner can be used again. Those derived from it draw what
// is inside and handle its messages.
#pragma once

#include <string>
#include <vector>

#include "platform/Windows.h"

namespace Platform {

struct DialogFrame {
  DWORD style = WS_POPUP | WS_CAPTION | WS_SYSMENU;
  DWORD exStyle = WS_EX_DLGMODALFRAME;
};

class ModalDialog {
 public:
  ModalDialog(const ModalDialog&) = delete;
  ModalDialog& operator=(const ModalDialog&) = delete;

 protected:
  explicit ModalDialog(HWND owner);    // a child stands for its top-level window, null for nobody
  virtual ~ModalDialog() { Close(); }  // it still stands when a handler of the program has thrown

  // In the middle of its owner, or of the screen. False when it can't be opened.
  bool Open(const std::u16string& title, SIZE client, const DialogFrame& frame = {});
  void DisableAll();  // before Open: without an owner, no other window can be used

  void Run();  // until End is called; then the owner is active again, and the focus where it was
  void End() { isOver_ = true; }
  bool IsOver() const { return isOver_; }

  HWND Window() const { return window_; }
  void Redraw() const {
    if (window_) InvalidateRect(window_, nullptr, FALSE);
  }

 private:
  // Draws on a plain ground, with the system's font and colour for text.
  virtual void Paint(HDC context) = 0;
  virtual void Cancel() { End(); }  // the window was told to close
  virtual LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) = 0;  // all other messages

  // Keys that the dialog keeps from the control that has the focus.
  virtual bool TakesKey(int /*key*/, bool /*repeated*/) { return false; }

  // Looks for an answer that the user has prepared: at first, and after every message.
  virtual void UseAnswer() {}

  static LRESULT CALLBACK WindowProcedure(HWND, UINT message, WPARAM, LPARAM);
  void PaintWindow();
  void Disable(HWND window);
  void Close();

  HWND owner_;
  HWND focusBefore_;
  std::vector<HWND> disabled_;
  HWND window_ = nullptr;
  bool isOver_ = false;
};

}  // namespace Platform
