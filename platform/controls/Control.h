// What the system's controls have in common. Each is an object that lives as long as its window;
// when the program ends the window in the middle of a message, the object stays until that is over.
// Its calls then fail without harm.
#pragma once

#include <memory>

#include "platform/Windows.h"
#include "platform/drawing/Face.h"

namespace Platform {

class Control {
 public:
  Control(const Control&) = delete;
  Control& operator=(const Control&) = delete;
  virtual ~Control() = default;

  // Makes `Kind` the window class of that name.
  template <class Kind>
  static void Register(LPCWSTR name, UINT style, LPCWSTR cursor) {
    RegisterWith(name, style, cursor, [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
      if (message == WM_NCCREATE) Attach(window, std::make_shared<Kind>(window));
      return Dispatch(window, message, wParam, lParam);
    });
  }

 protected:
  explicit Control(HWND window) : window_(window) {}

  // Messages that a control leaves alone go on to this one, which knows painting, font and cues.
  virtual LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam);
  // With the control's font, and text that leaves its background alone.
  virtual void Paint(HDC context, const RECT& client) = 0;

  HWND Window() const { return window_; }
  DWORD Style() const { return static_cast<DWORD>(GetWindowLongW(window_, GWL_STYLE)); }
  RECT Client() const;
  HFONT GetFont() const;
  bool IsUsable() const { return IsWindowEnabled(window_); }
  bool IsHot() const { return isHot_; }  // the mouse is over it
  bool HasFocus() const { return GetFocus() == window_; }
  bool HidesCue(WORD cue) const;  // UISF_HIDEFOCUS, UISF_HIDEACCEL

  void Redraw() const { InvalidateRect(window_, nullptr, FALSE); }
  // WM_COMMAND to the parent. The control is drawn before, since the answer may take its time.
  void Notify(WORD code) const;

 private:
  static void RegisterWith(LPCWSTR name, UINT style, LPCWSTR cursor, WNDPROC procedure);
  static void Attach(HWND window, std::shared_ptr<Control> control);
  static LRESULT Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  void NoteMouse(UINT message, WPARAM keys);

  HWND window_;
  HFONT font_ = nullptr;
  bool isHot_ = false;
};

// The first row in sight after a notice of the scroll bar beside the rows, where a page of them is
// to pass at a time.
int FirstRowAfter(WORD code, int position, int first, int page);

}  // namespace Platform
