/*
 * Lays out, paints and runs a message box whose buttons are drawn areas, not windows of their own.
 * The style picks the buttons, the icon and the first focus; then the text is measured, the window
 * opened and the base class's message loop run. Mouse, keys, commands and answers supplied by the
 * User object all end in one choice, which stores the button's identifier and ends the loop. The
 * layout has to be worked out before the window opens, because painting and hit tests read it.
 */
#include "platform/controls/MessageBox.h"

#include <algorithm>

#include "platform/ButtonLook.h"
#include "platform/Dialogs.h"
#include "platform/Drawing.h"
#include "platform/Rects.h"
#include "platform/Text.h"
#include "platform/User.h"

namespace Platform {
namespace {

constexpr int kMargin = 16;
constexpr int kIconSize = 32;
constexpr int kIconGap = 12;
constexpr int kTextWidth = 400;  // longer lines are broken
constexpr SIZE kButton{82, 24};
constexpr int kButtonGap = 8;
constexpr int kStripPadding = 11;

struct ButtonLabel {
  int id;
  const char16_t* label;
};
constexpr ButtonLabel kOk{IDOK, u"OK"};
constexpr ButtonLabel kCancel{IDCANCEL, u"Cancel"};
constexpr ButtonLabel kAbort{IDABORT, u"&Abort"};
constexpr ButtonLabel kRetry{IDRETRY, u"&Retry"};
constexpr ButtonLabel kIgnore{IDIGNORE, u"&Ignore"};
constexpr ButtonLabel kYes{IDYES, u"&Yes"};
constexpr ButtonLabel kNo{IDNO, u"&No"};

// By the style's lowest four bits.
const std::vector<ButtonLabel> kButtonSets[] = {
    {kOk},       {kOk, kCancel},    {kAbort, kRetry, kIgnore}, {kYes, kNo, kCancel},
    {kYes, kNo}, {kRetry, kCancel},
};

// Measure and Paint both ask here, so room is kept for an icon exactly when one is drawn.
LPCWSTR IconOf(UINT style) {
  switch (style & 0xF0) {
    case MB_ICONERROR:
      return IDI_HAND;
    case MB_ICONQUESTION:
      return IDI_QUESTION;
    case MB_ICONWARNING:
      return IDI_EXCLAMATION;
    case MB_ICONINFORMATION:
      return IDI_ASTERISK;
    default:
      return nullptr;
  }
}

// A label as it is read: in capitals, without the mark of its mnemonic.
std::u16string Plain(std::u16string_view label) {
  // "&Yes" becomes "YES", and so does an answer typed as "yes", which lets the two be compared.
  std::u16string plain;
  for (const char16_t unit : label) {
    if (unit != u'&') plain += ToUpper(unit);
  }
  return plain;
}

}  // namespace

MessageBox::MessageBox(HWND owner, std::u16string text, std::u16string caption, UINT style,
                       int wayOut)
    : ModalDialog(owner),
      text_(std::move(text)),
      caption_(std::move(caption)),
      style_(style),
      wayOut_(wayOut) {
  // The lowest four bits choose the set and bits 8 and 9 the button that starts with the focus. A
  // style of 0x104 gives Yes and No with the focus on No. An unknown set falls back to OK alone,
  // and a focus beyond the last button to the first, so `focused_` is always a valid index.
  const std::size_t set = style & 0xF;
  for (const auto& [id, label] : kButtonSets[set < std::size(kButtonSets) ? set : 0]) {
    buttons_.push_back({id, label});
  }
  const int wanted = static_cast<int>(style >> 8 & 3);
  focused_ = wanted < static_cast<int>(buttons_.size()) ? wanted : 0;
}

int MessageBox::Run() {
  // Has to come before Open, or the box's own window could be among those disabled.
  if (style_ & MB_TASKMODAL) DisableAll();
  const DialogFrame frame{
      WS_POPUP | WS_CAPTION | (CancelId() ? WS_SYSMENU : 0),
      WS_EX_DLGMODALFRAME | (style_ & MB_SYSTEMMODAL ? WS_EX_TOPMOST : 0),
  };
  if (!Open(caption_, Measure(), frame)) return 0;
  if (User* user = GetUser()) user->Notice(u"message box \"" + caption_ + u"\": " + text_);
  ModalDialog::Run();
  // The loop can also end without a choice, when the program quits or the window is destroyed;
  // that counts as cancelling.
  return result_ ? result_ : CancelId();
}

SIZE MessageBox::Measure() {
  const HDC screen = GetDC(nullptr);
  const int saved = SaveDC(screen);
  SelectObject(screen, GetStockObject(DEFAULT_GUI_FONT));
  RECT text{0, 0, kTextWidth, 0};
  // Only computes: `text.right` and `text.bottom` become the size of the broken text. Word
  // breaking and prefix handling must be the same in Paint, or the lines would not fit the
  // rectangle.
  DrawTextW(screen, text_.c_str(), -1, &text, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
  RestoreDC(screen, saved);
  ReleaseDC(nullptr, screen);

  const bool icon = IconOf(style_) != nullptr;
  const int left = kMargin + (icon ? kIconSize + kIconGap : 0);
  const int bodyHeight = std::max<int>(text.bottom, icon ? kIconSize : 0);
  // The shorter of text and icon decides nothing but its own place: a text 16 high beside the icon
  // makes a body of 32, so the text starts at 24 and the strip at 64.
  const int top = kMargin + (bodyHeight - text.bottom) / 2;
  textRect_ = {left, top, left + text.right, top + text.bottom};
  stripTop_ = kMargin + bodyHeight + kMargin;

  const int count = static_cast<int>(buttons_.size());
  const int strip = count * kButton.cx + (count - 1) * kButtonGap + 2 * kStripPadding;
  const int width = std::max<int>({textRect_.right + kMargin, strip + kMargin, 180});
  // Sets the row of buttons against the right edge. Two buttons need a strip of 194, so the least
  // width is 210; they start at 27 and end at 199, which leaves the padding of 11.
  int x = width - kStripPadding - (count * (kButton.cx + kButtonGap) - kButtonGap);
  for (Button& button : buttons_) {
    const int y = stripTop_ + kStripPadding;
    button.rect = {x, y, x + kButton.cx, y + kButton.cy};
    x += kButton.cx + kButtonGap;
  }
  return {width, stripTop_ + kButton.cy + 2 * kStripPadding};
}

// Called by the base class's loop before each wait for a message, so an answer can end the box
// without any input. An answer that fits no button is refused with the list of names, and the box
// stays open.
void MessageBox::UseAnswer() {
  if (IsOver()) return;
  User* user = GetUser();
  const std::optional<std::u16string> answer = user ? user->TakeAnswer() : std::nullopt;
  if (!answer) return;
  const auto button = std::ranges::find(buttons_, Plain(*answer),
                                        [](const Button& known) { return Plain(known.label); });
  if (button != buttons_.end()) {
    Choose(button->id);
    return;
  }
  std::u16string names;
  for (const Button& known : buttons_) names += (names.empty() ? u"" : u", ") + Plain(known.label);
  user->RefuseAnswer(u"the message box \"" + caption_ + u"\" has no button \"" + *answer +
                     u"\", only " + names);
}

LRESULT MessageBox::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  const POINT point = PointOf(lParam);
  // Bit 30 of a key message says that the key was already down.
  const bool repeated = lParam & 1 << 30;
  switch (message) {
    case WM_ACTIVATE:
      if (LOWORD(wParam) != WA_INACTIVE) SetFocus(Window());
      return 0;
    case WM_COMMAND:
      Choose(LOWORD(wParam));
      return 0;
    case WM_LBUTTONDOWN:
    // The window class asks for double clicks, so the second of two quick presses arrives as this
    // message and must press the button as well.
    case WM_LBUTTONDBLCLK:
      if (const int index = ButtonAt(point); index >= 0) {
        // Focus clears the pressed button, so it must come before PressTo.
        Focus(index);
        SetCapture(Window());
        PressTo(index, true);
      }
      return 0;
    case WM_MOUSEMOVE:
      // While the mouse is held, the pressed button stays the same; only whether the pointer is
      // over it changes.
      if (GetCapture() == Window()) PressTo(pressed_, ButtonAt(point) == pressed_);
      return 0;
    case WM_LBUTTONUP:
      if (GetCapture() != Window()) return 0;
      // The choice comes before the capture is released, because releasing it sends
      // WM_CAPTURECHANGED, which forgets the pressed button.
      if (pressed_ >= 0 && ButtonAt(point) == pressed_) Choose(buttons_[pressed_].id);
      ReleaseCapture();
      return 0;
    case WM_CAPTURECHANGED:
      PressTo(-1, false);
      return 0;
    case WM_KEYDOWN:
      // A key still held from before the box says nothing to it.
      if (!repeated) HandleKey(static_cast<int>(wParam));
      return 0;
    case WM_KEYUP:
      // The space bar presses on its way down and chooses on its way up. While the mouse has the
      // capture, the button belongs to the mouse and the key is ignored.
      if (wParam == VK_SPACE && pressed_ >= 0 && GetCapture() != Window()) {
        Choose(buttons_[pressed_].id);
      }
      return 0;
    case WM_CHAR:
    // Arrives when Alt is held, so a mnemonic works with and without it.
    case WM_SYSCHAR:
      HandleMnemonic(static_cast<char16_t>(wParam));
      return 0;
    default:
      return DefWindowProcW(Window(), message, wParam, lParam);
  }
}

void MessageBox::HandleKey(int key) {
  const int count = static_cast<int>(buttons_.size());
  switch (key) {
    case VK_RETURN:
      Choose(buttons_[focused_].id);
      return;
    case VK_ESCAPE:
      Cancel();
      return;
    case VK_SPACE:
      PressTo(focused_, true);
      return;
    case VK_TAB:
      // A step of `count - 1` under the remainder is one step back: with three buttons, Shift and
      // Tab lead from 0 to 2. Moving the focus also drops a press by the space bar, so letting go
      // of it then chooses nothing.
      return Focus((focused_ + (GetKeyState(VK_SHIFT) < 0 ? count - 1 : 1)) % count);
    case VK_RIGHT:
    case VK_DOWN:
      return Focus((focused_ + 1) % count);
    case VK_LEFT:
    case VK_UP:
      return Focus((focused_ + count - 1) % count);
    default:
      return;
  }
}

void MessageBox::HandleMnemonic(char16_t character) {
  for (const Button& button : buttons_) {
    // Only a mark at the very start of a label counts, and the letter after it must be a capital,
    // as it is in the labels above.
    if (button.label[0] == u'&' && button.label[1] == ToUpper(character)) Choose(button.id);
  }
}

// A lone button is its own way out, so Escape on a box with just OK returns IDOK. Otherwise Cancel
// is taken if present, then `wayOut_`; Yes and No with no `wayOut_` give 0, and Escape does
// nothing.
int MessageBox::CancelId() const {
  if (buttons_.size() == 1) return buttons_.front().id;
  return std::ranges::find(buttons_, IDCANCEL, &Button::id) != buttons_.end() ? IDCANCEL : wayOut_;
}

void MessageBox::Choose(int id) {
  result_ = id;
  End();
}

void MessageBox::Cancel() {
  if (const int id = CancelId()) Choose(id);
}

int MessageBox::ButtonAt(POINT point) const {
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) {
    if (Holds(buttons_[i].rect, point)) return i;
  }
  return -1;
}

void MessageBox::Focus(int index) {
  focused_ = index;
  pressed_ = -1;
  Redraw();
}

void MessageBox::PressTo(int index, bool inside) {
  // Mouse moves come in great numbers; only a change is worth a redraw.
  if (index == pressed_ && inside == pressedIn_) return;
  pressed_ = index;
  pressedIn_ = inside;
  Redraw();
}

// Runs inside PaintWindow, which has already filled the ground, chosen the font that Measure used
// and made the text's background transparent.
void MessageBox::Paint(HDC context) {
  RECT body{};
  GetClientRect(Window(), &body);
  body.bottom = stripTop_;  // below it the buttons' strip keeps the plain ground
  FillRect(context, &body, GetSysColorBrush(COLOR_WINDOW));

  if (const LPCWSTR icon = IconOf(style_)) {
    DrawIconEx(context, kMargin, kMargin, LoadIconW(nullptr, icon), kIconSize, kIconSize, 0,
               nullptr, DI_NORMAL);
  }
  SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
  DrawTextW(context, text_.c_str(), -1, &textRect_, DT_WORDBREAK | DT_NOPREFIX);
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) {
    DrawPushButton(context, buttons_[i].rect, buttons_[i].label,
                   {.isDefault = i == focused_,
                    .hasFocus = i == focused_,
                    .isPushed = i == pressed_ && pressedIn_});
  }
}

}  // namespace Platform
