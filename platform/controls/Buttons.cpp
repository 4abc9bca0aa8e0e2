// The window classes "BUTTON" and "STATIC".
#include <string>
#include <utility>

#include "platform/ButtonLook.h"
#include "platform/Controls.h"
#include "platform/Rects.h"
#include "platform/controls/Control.h"
#include "platform/windows/WindowClasses.h"

using namespace Platform;

namespace {

constexpr DWORD kStyles = 0xFFFF;  // the part of a window's style that is the class's own
// The kind is a number in the low four bits, not a set of flags, so it is masked out and compared
// whole.
constexpr DWORD kKind = 0xF;

// Push buttons, check boxes and radio buttons in one class, told apart by the style. A click never
// changes check_: the owner is notified and answers with BM_SETCHECK if the mark is to change.
class Button : public Control {
 public:
  explicit Button(HWND window) : Control(window) {}

 private:
  // kLeftByMouse means the mouse button is still held but the pointer is outside: the button is
  // drawn up, yet goes down again if the pointer returns.
  enum class Push { kNone, kByMouse, kLeftByMouse, kByKey };

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  bool IsPushButton() const { return (Style() & kKind) <= BS_DEFPUSHBUTTON; }
  bool IsRadioButton() const { return (Style() & kKind) == BS_RADIOBUTTON; }
  bool IsPushed() const { return push_ == Push::kByMouse || push_ == Push::kByKey; }
  void SetPush(Push push) {
    // Mouse moves set the same state over and over, so only a change is redrawn.
    if (std::exchange(push_, push) != push) Redraw();
  }
  void NotifyFocus(WORD code) const {
    if (Style() & BS_NOTIFY) Notify(code);
  }

  void GetFocused() const;
  void PressAt(LPARAM place);
  void ReleaseAt(LPARAM place);
  LRESULT HandleKey(UINT message, WPARAM key, LPARAM details);
  void HandleSign(char16_t sign) const;
  void SetStyle(DWORD style, bool redraw) const;
  void Paint(HDC context, const RECT& client) override;
  void PaintCheckBox(HDC context, const RECT& client, LPCWSTR label, const ButtonLook& look) const;

  Push push_ = Push::kNone;
  WPARAM check_ = BST_UNCHECKED;
  // True only while PressAt sets the focus, so that GetFocused can tell a focus brought by the
  // mouse from one brought by the keyboard.
  bool isMousePressing_ = false;
};

// A radio button that is off is chosen by the keyboard's coming to it. The mouse chooses when it is
// let go of.
void Button::GetFocused() const {
  Redraw();
  NotifyFocus(BN_SETFOCUS);
  const bool isOff = IsRadioButton() && check_ == BST_UNCHECKED;
  // The focus is asked for again because the owner, told of it just above, may have moved it
  // elsewhere.
  if (isOff && !isMousePressing_ && HasFocus()) Notify(BN_CLICKED);
}

void Button::PressAt(LPARAM place) {
  isMousePressing_ = true;
  // WM_SETFOCUS is handled inside this call, which is why the flag is needed only around it.
  SetFocus(Window());
  isMousePressing_ = false;
  // Asked after the focus has moved, as the notices sent on the way may have led the owner to
  // disable the button.
  if (!IsUsable()) return;
  SetCapture(Window());
  SetPush(Holds(Client(), PointOf(place)) ? Push::kByMouse : Push::kLeftByMouse);
}

void Button::ReleaseAt(LPARAM place) {
  if (GetCapture() != Window()) return;
  // Must be worked out before the capture is released: ReleaseCapture sends WM_CAPTURECHANGED,
  // which sets push_ back to kNone.
  const bool clicked = push_ != Push::kNone && Holds(Client(), PointOf(place));
  ReleaseCapture();
  if (clicked) Notify(BN_CLICKED);
}

// The space bar presses while it is held.
LRESULT Button::HandleKey(UINT message, WPARAM key, LPARAM details) {
  // Bit 30 of a key message tells that the key was down before, which marks the repeats of a held
  // key.
  const bool repeated = details & 1 << 30;
  if (key != VK_SPACE) return Control::Handle(message, key, details);
  if (message == WM_KEYDOWN) {
    if (!repeated && push_ == Push::kNone) SetPush(Push::kByKey);
    return 0;
  }
  // The space bar may come up here without having gone down here, or after a loss of focus has
  // ended the press. Neither is a click.
  if (push_ != Push::kByKey) return 0;
  SetPush(Push::kNone);
  Notify(BN_CLICKED);
  return 0;
}

// '+' or '=' checks a box, '-' clears it: a click if that is a change.
void Button::HandleSign(char16_t sign) const {
  const bool checks = sign == u'+' || sign == u'=';
  if ((Style() & kKind) != BS_CHECKBOX || (!checks && sign != u'-')) return;
  // '-' on a checked box compares false with true and clicks; '+' on the same box compares true
  // with true and does nothing.
  if (checks != (check_ == BST_CHECKED)) Notify(BN_CLICKED);
}

void Button::SetStyle(DWORD style, bool redraw) const {
  // Only the low 16 bits are replaced. A style of 0x50010000 given 0x1 becomes 0x50010001, so
  // visibility and the like survive.
  SetWindowLongW(Window(), GWL_STYLE, static_cast<LONG>((Style() & ~kStyles) | (style & kStyles)));
  if (redraw) Redraw();
}

LRESULT Button::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case BM_GETCHECK:
      return static_cast<LRESULT>(check_);
    case BM_SETCHECK:
      // A push button has no mark and ignores this. The owner is not notified, so it can set the
      // mark while it handles a click.
      if (!IsPushButton() && std::exchange(check_, wParam) != wParam) Redraw();
      return 0;
    case BM_SETSTYLE:
      SetStyle(static_cast<DWORD>(wParam), lParam);
      return 0;
    case WM_SETTEXT:
      Redraw();
      return Control::Handle(message, wParam, lParam);

    case WM_LBUTTONDOWN:
    // With CS_DBLCLKS the second of two quick presses arrives as this message, and has to press
    // like the first.
    case WM_LBUTTONDBLCLK:
      PressAt(lParam);
      return 0;
    case WM_MOUSEMOVE:
      if (GetCapture() == Window()) {
        SetPush(Holds(Client(), PointOf(lParam)) ? Push::kByMouse : Push::kLeftByMouse);
      }
      return 0;
    case WM_LBUTTONUP:
      ReleaseAt(lParam);
      return 0;
    case WM_CAPTURECHANGED:
      // Ends a mouse press however the capture went: by ReleaseAt, by a loss of focus or because
      // another window took it.
      SetPush(Push::kNone);
      return 0;
    case WM_KEYDOWN:
    case WM_KEYUP:
      return HandleKey(message, wParam, lParam);
    case WM_CHAR:
      HandleSign(static_cast<char16_t>(wParam));
      return 0;

    case WM_SETFOCUS:
      GetFocused();
      return 0;
    case WM_KILLFOCUS:
      if (GetCapture() == Window()) ReleaseCapture();
      // A press by the space bar holds no capture, so it is ended here, without a click.
      push_ = Push::kNone;
      Redraw();
      NotifyFocus(BN_KILLFOCUS);
      return 0;
    default:
      return Control::Handle(message, wParam, lParam);
  }
}

void Button::Paint(HDC context, const RECT& client) {
  // One more than the length, as GetWindowTextW counts the closing null in the size it is given.
  std::u16string label(static_cast<std::size_t>(GetWindowTextLengthW(Window())) + 1, u'\0');
  GetWindowTextW(Window(), label.data(), static_cast<int>(label.size()));
  const ButtonLook look{
      .isDefault = (Style() & kKind) == BS_DEFPUSHBUTTON,
      .hasFocus = HasFocus() && !HidesCue(UISF_HIDEFOCUS),
      .isPushed = IsPushed(),
      .isHot = IsHot(),
      .isDisabled = !IsUsable(),
      .hidesMnemonic = HidesCue(UISF_HIDEACCEL),
      .breaksLabel = (Style() & BS_MULTILINE) != 0,
  };
  if (IsPushButton()) {
    DrawPushButton(context, client, label.c_str(), look);
  } else {
    PaintCheckBox(context, client, label.c_str(), look);
  }
}

void Button::PaintCheckBox(HDC context, const RECT& client, LPCWSTR label,
                           const ButtonLook& look) const {
  constexpr int kBoxSize = 13;
  constexpr int kGap = 4;
  FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
  UINT state = IsRadioButton() ? DFCS_BUTTONRADIO : DFCS_BUTTONCHECK;
  // The third state replaces the shape chosen above, and the next line marks it as checked too,
  // since it is not BST_UNCHECKED.
  if (check_ == BST_INDETERMINATE) state = DFCS_BUTTON3STATE;
  if (check_ != BST_UNCHECKED) state |= DFCS_CHECKED;
  if (look.isPushed) state |= DFCS_PUSHED;
  if (look.isHot) state |= DFCS_HOT;
  if (look.isDisabled) state |= DFCS_INACTIVE;
  RECT box{client.left, client.top, client.left + kBoxSize, client.bottom};
  DrawFrameControl(context, &box, DFC_BUTTON, state);
  // With the client's left at 0 the box ends at 13 and the label starts at 17. The gap also holds
  // the two pixels by which DrawLabel's focus edge reaches to the left.
  DrawLabel(context, {box.right + kGap, client.top, client.right, client.bottom}, label, DT_LEFT,
            look);
}

}  // namespace

void Platform::RegisterButtonClasses() {
  Control::Register<Button>(u"BUTTON", CS_DBLCLKS, IDC_ARROW);

  // A "STATIC" window has only the default procedure, so it shows its background and draws no
  // text.
  WNDCLASSW info{};
  info.style = CS_DBLCLKS;
  info.lpfnWndProc = DefWindowProcW;
  info.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  // A system colour given in place of a brush is its index plus one, so that index 0 differs from
  // no brush.
  info.hbrBackground = reinterpret_cast<HBRUSH>(INT_PTR{COLOR_BTNFACE + 1});
  info.lpszClassName = u"STATIC";
  RegisterClassW(&info);
}
