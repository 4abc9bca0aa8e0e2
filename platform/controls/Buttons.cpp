// The window classes "BUTTON" and "STATIC".
#include <cstddef>

#include "platform/ButtonLook.h"
#include "platform/Controls.h"
#include "platform/Drawing.h"
#include "platform/windows/WindowClasses.h"

using namespace Platform;

namespace {

// What the window keeps in its extra bytes.
enum Slot : int { kFont = 0, kCheck = 8, kPush = 16, kExtraBytes = 24 };

enum Push : LONG_PTR { kNotPushed, kPushedByMouse, kLeftByMouse, kPushedByKey };

constexpr DWORD kStyles = 0xFFFF;  // the part of a window's style that is the class's own
constexpr DWORD kKind = 0xF;

class Button {
 public:
  explicit Button(HWND window) : window_(window) {}

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam);

 private:
  LONG_PTR Get(Slot slot) const { return GetWindowLongPtrW(window_, slot); }
  DWORD Style() const { return static_cast<DWORD>(GetWindowLongW(window_, GWL_STYLE)); }
  bool IsPush() const { return (Style() & kKind) <= BS_DEFPUSHBUTTON; }
  bool IsPushed() const { return Get(kPush) == kPushedByMouse || Get(kPush) == kPushedByKey; }

  // The program may end the button, or be busy for long, in what it answers to a notice: the button
  // is drawn before, and nothing is done after it.
  void Redraw() const {
    InvalidateRect(window_, nullptr, FALSE);
    UpdateWindow(window_);
  }
  void Set(Slot slot, LONG_PTR value) const {
    if (Get(slot) == value) return;
    SetWindowLongPtrW(window_, slot, value);
    Redraw();
  }
  LRESULT Notify(WORD code) const {
    const auto number = static_cast<WORD>(GetDlgCtrlID(window_));
    SendMessageW(GetParent(window_), WM_COMMAND, static_cast<WPARAM>(MAKELONG(number, code)),
                 reinterpret_cast<LPARAM>(window_));
    return 0;
  }
  LRESULT NotifyFocus(WORD code) const { return Style() & BS_NOTIFY ? Notify(code) : 0; }

  bool Holds(LPARAM place) const;
  LRESULT Release(LPARAM place);
  LRESULT HandleKey(UINT message, WPARAM key, LPARAM details);
  LRESULT HandleSign(char16_t sign) const;
  void SetStyle(DWORD style, bool redraw) const;
  void Paint() const;
  void PaintCheckBox(HDC context, const RECT& client, LPCWSTR label, const ButtonLook& look) const;

  HWND window_;
};

bool Button::Holds(LPARAM place) const {
  RECT client{};
  GetClientRect(window_, &client);
  return Platform::Holds(client, PointOf(place));
}

LRESULT Button::Release(LPARAM place) {
  if (GetCapture() != window_) return 0;
  const bool clicked = Get(kPush) != kNotPushed && Holds(place);
  ReleaseCapture();
  return clicked && IsWindow(window_) ? Notify(BN_CLICKED) : 0;
}

// The space bar presses while it is held.
LRESULT Button::HandleKey(UINT message, WPARAM key, LPARAM details) {
  const bool repeated = details & 1 << 30;
  if (key != VK_SPACE) return DefWindowProcW(window_, message, key, details);
  if (message == WM_KEYDOWN) {
    if (!repeated && Get(kPush) == kNotPushed) Set(kPush, kPushedByKey);
    return 0;
  }
  if (Get(kPush) != kPushedByKey) return 0;
  Set(kPush, kNotPushed);
  return Notify(BN_CLICKED);
}

// '+' or '=' checks a box, '-' clears it: a click if that is a change.
LRESULT Button::HandleSign(char16_t sign) const {
  const bool checks = sign == u'+' || sign == u'=';
  if ((Style() & kKind) != BS_CHECKBOX || (!checks && sign != u'-')) return 0;
  return checks != (Get(kCheck) == BST_CHECKED) ? Notify(BN_CLICKED) : 0;
}

void Button::SetStyle(DWORD style, bool redraw) const {
  SetWindowLongW(window_, GWL_STYLE, static_cast<LONG>((Style() & ~kStyles) | (style & kStyles)));
  if (redraw) Redraw();
}

LRESULT Button::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case BM_GETCHECK:
      return Get(kCheck);
    case BM_SETCHECK:
      if (!IsPush()) Set(kCheck, static_cast<LONG_PTR>(wParam));
      return 0;
    case BM_SETSTYLE:
      SetStyle(static_cast<DWORD>(wParam), lParam);
      return 0;

    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      SetFocus(window_);
      if (!IsWindow(window_) || !IsWindowEnabled(window_)) return 0;
      SetCapture(window_);
      Set(kPush, kPushedByMouse);
      return 0;
    case WM_MOUSEMOVE:
      if (GetCapture() == window_) Set(kPush, Holds(lParam) ? kPushedByMouse : kLeftByMouse);
      return 0;
    case WM_LBUTTONUP:
      return Release(lParam);
    case WM_CAPTURECHANGED:
      Set(kPush, kNotPushed);
      return 0;
    case WM_KEYDOWN:
    case WM_KEYUP:
      return HandleKey(message, wParam, lParam);
    case WM_CHAR:
      return HandleSign(static_cast<char16_t>(wParam));

    case WM_SETFOCUS:
      Redraw();
      return NotifyFocus(BN_SETFOCUS);
    case WM_KILLFOCUS:
      if (GetCapture() == window_) ReleaseCapture();
      SetWindowLongPtrW(window_, kPush, kNotPushed);
      Redraw();
      return NotifyFocus(BN_KILLFOCUS);

    case WM_SETFONT:
      SetWindowLongPtrW(window_, kFont, static_cast<LONG_PTR>(wParam));
      if (LOWORD(static_cast<ULONG_PTR>(lParam))) Redraw();
      return 0;
    case WM_GETFONT:
      return Get(kFont);
    case WM_SETTEXT:
    case WM_ENABLE:
    case WM_UPDATEUISTATE: {
      const LRESULT result = DefWindowProcW(window_, message, wParam, lParam);
      InvalidateRect(window_, nullptr, FALSE);
      return result;
    }
    case WM_ERASEBKGND:
      return TRUE;
    case WM_PAINT:
      Paint();
      return 0;
    default:
      return DefWindowProcW(window_, message, wParam, lParam);
  }
}

void Button::Paint() const {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window_, &paint);
  const int saved = SaveDC(context);
  RECT client{};
  GetClientRect(window_, &client);
  const auto font = reinterpret_cast<HGDIOBJ>(Get(kFont));
  SelectObject(context, font ? font : GetStockObject(DEFAULT_GUI_FONT));
  SetBkMode(context, TRANSPARENT);

  std::u16string label(static_cast<std::size_t>(GetWindowTextLengthW(window_)) + 1, u'\0');
  GetWindowTextW(window_, label.data(), static_cast<int>(label.size()));
  const auto hidden = static_cast<WORD>(SendMessageW(window_, WM_QUERYUISTATE, 0, 0));
  const ButtonLook look{
      .isDefault = (Style() & kKind) == BS_DEFPUSHBUTTON,
      .hasFocus = GetFocus() == window_ && !(hidden & UISF_HIDEFOCUS),
      .isPushed = IsPushed(),
      .isDisabled = !IsWindowEnabled(window_),
      .hidesMnemonic = (hidden & UISF_HIDEACCEL) != 0,
      .breaksLabel = (Style() & BS_MULTILINE) != 0,
  };
  if (IsPush()) {
    DrawPushButton(context, client, label.c_str(), look);
  } else {
    PaintCheckBox(context, client, label.c_str(), look);
  }
  RestoreDC(context, saved);
  EndPaint(window_, &paint);
}

void Button::PaintCheckBox(HDC context, const RECT& client, LPCWSTR label,
                           const ButtonLook& look) const {
  constexpr int kBoxSize = 13;
  constexpr int kGap = 4;
  FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
  const LONG_PTR check = Get(kCheck);
  UINT state = (Style() & kKind) == BS_RADIOBUTTON ? DFCS_BUTTONRADIO : DFCS_BUTTONCHECK;
  if (check == BST_INDETERMINATE) state = DFCS_BUTTON3STATE;
  if (check != BST_UNCHECKED) state |= DFCS_CHECKED;
  if (look.isPushed) state |= DFCS_PUSHED;
  if (look.isDisabled) state |= DFCS_INACTIVE;
  RECT box{client.left, client.top, client.left + kBoxSize, client.bottom};
  DrawFrameControl(context, &box, DFC_BUTTON, state);
  DrawLabel(context, {box.right + kGap, client.top, client.right, client.bottom}, label, DT_LEFT,
            look);
}

LRESULT CALLBACK ButtonProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return Button(window).Handle(message, wParam, lParam);
}

}  // namespace

void Platform::RegisterButtonClasses() {
  WNDCLASSW info{};
  info.style = CS_DBLCLKS | CS_VREDRAW | CS_HREDRAW;
  info.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  info.lpfnWndProc = ButtonProcedure;
  info.cbWndExtra = kExtraBytes;
  info.lpszClassName = u"BUTTON";
  RegisterClassW(&info);

  info.lpfnWndProc = DefWindowProcW;
  info.cbWndExtra = 0;
  info.hbrBackground = reinterpret_cast<HBRUSH>(INT_PTR{COLOR_BTNFACE + 1});
  info.lpszClassName = u"STATIC";
  RegisterClassW(&info);
}
