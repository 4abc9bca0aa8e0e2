/*
 * Shows a modal box for a text, a caption and a style, and returns the identifier of the button
 * that ended it. The constructor turns the style into buttons, Open measures and creates the
 * window, and Loop pumps messages until result_ is no longer 0. The window procedure finds its
 * object through a pointer in the window's extra bytes. Mouse, keyboard and close handling end the
 * box by setting result_, which Loop tests after each message. An answer prepared beforehand goes
 * the same way, so it needs no input at all.
 */
#include "platform/MessageBox.h"

#include <algorithm>

#include "platform/DialogParts.h"
#include "platform/Dialogs.h"
#include "platform/Drawing.h"
#include "platform/Text.h"
#include "platform/User.h"
#include "platform/Windows.h"

namespace Platform {
namespace {

constexpr int kMargin = 16;
constexpr int kIconSize = 32;
constexpr int kIconGap = 12;
constexpr int kTextWidth = 400;  // longer lines are broken
constexpr SIZE kButton{82, 24};
constexpr int kButtonGap = 8;
constexpr int kStripPadding = 11;
constexpr LPCWSTR kClassName = u"#32770";

// '&' stands before the mnemonic. OK and Cancel carry none, so HandleMnemonic can't match them;
// Enter and Escape serve instead.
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

// Compares the whole icon field, so an unknown value gives null, which means no icon. Measure and
// Paint both ask here and so agree on whether room is kept for one.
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
  std::u16string plain;
  for (const char16_t unit : label) {
    if (unit != u'&') plain += ToUpper(unit);
  }
  return plain;
}

}  // namespace

// A set number past the table falls back to the lone OK button: the table has six sets, so 6
// becomes 0.
MessageBox::MessageBox(HWND owner, std::u16string text, std::u16string caption, UINT style)
    : owner_(owner), text_(std::move(text)), caption_(std::move(caption)), style_(style) {
  const std::size_t set = style & 0xF;
  for (const auto& [id, label] : kButtonSets[set < std::size(kButtonSets) ? set : 0]) {
    buttons_.push_back({id, label});
  }
  // The shift binds before the mask, so this reads bits 8 and 9: 0x100 gives 1, the second button.
  // An index that the set lacks, such as 2 with Yes and No, falls back to the first.
  const int wanted = static_cast<int>(style >> 8 & 3);
  focused_ = wanted < static_cast<int>(buttons_.size()) ? wanted : 0;
}

// The window still stands when a handler of the program has thrown.
MessageBox::~MessageBox() {
  if (IsWindow(window_)) DestroyWindow(window_);
}

// Returns 0 too when the window was destroyed before anyone chose, or when the program quits while
// the box has no cancelling button.
int MessageBox::Run() {
  Modality modality(owner_, style_ & MB_TASKMODAL);
  if (!Open()) return 0;
  if (User* user = GetUser()) user->Notice(u"message box \"" + caption_ + u"\": " + text_);
  Loop();
  // Ends before the window goes: an owner still disabled at that moment could not take over the
  // activation.
  modality.End();
  if (IsWindow(window_)) DestroyWindow(window_);
  return result_;
}

// The object's pointer is stored only after creation, so messages sent during creation find null
// and get the default handling. It must be there before ShowWindow, which already brings messages
// that the box handles itself.
bool MessageBox::Open() {
  WNDCLASSW windowClass{};
  windowClass.lpfnWndProc = WindowProcedure;
  windowClass.cbWndExtra = sizeof(MessageBox*);
  windowClass.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  windowClass.lpszClassName = kClassName;
  RegisterClassW(&windowClass);  // fails when it is there already

  // Without a cancelling button, as with Yes and No, the caption gets no close button either.
  const DWORD style = WS_POPUP | WS_CAPTION | (CancelId() ? WS_SYSMENU : 0);
  const DWORD exStyle = WS_EX_DLGMODALFRAME | (style_ & MB_SYSTEMMODAL ? WS_EX_TOPMOST : 0);
  const SIZE client = Measure();
  RECT frame{0, 0, client.cx, client.cy};
  AdjustWindowRectEx(&frame, style, FALSE, exStyle);
  const int width = frame.right - frame.left;
  const int height = frame.bottom - frame.top;
  const POINT place = CentredOn(owner_, width, height);
  window_ = CreateWindowExW(exStyle, kClassName, caption_.c_str(), style, place.x, place.y, width,
                            height, owner_, nullptr, nullptr, nullptr);
  if (!window_) return false;
  SetWindowLongPtrW(window_, 0, reinterpret_cast<LONG_PTR>(this));
  ShowWindow(window_, SW_SHOW);
  SetFocus(window_);
  return true;
}

// Fills textRect_, stripTop_ and the buttons' rectangles, on which Paint and ButtonAt rely, and
// returns the client size. With OK alone, no icon and a text of 100 by 13, the text starts at (16,
// 16), the strip at 45, and the width is the minimum of 180. The button then spans 87 to 169, and
// the height is 45 + 24 + 22 = 91.
SIZE MessageBox::Measure() {
  const HDC screen = GetDC(nullptr);
  const int saved = SaveDC(screen);
  SelectObject(screen, GetStockObject(DEFAULT_GUI_FONT));
  RECT text{0, 0, kTextWidth, 0};
  DrawTextW(screen, text_.c_str(), -1, &text, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
  RestoreDC(screen, saved);
  ReleaseDC(nullptr, screen);

  const bool icon = IconOf(style_) != nullptr;
  const int left = kMargin + (icon ? kIconSize + kIconGap : 0);
  const int bodyHeight = std::max<int>(text.bottom, icon ? kIconSize : 0);
  // Centres a text that is lower than the icon: 13 beside 32 starts at 16 + 9 = 25. A higher text
  // starts at the margin.
  const int top = kMargin + (bodyHeight - text.bottom) / 2;
  textRect_ = {left, top, left + text.right, top + text.bottom};
  stripTop_ = kMargin + bodyHeight + kMargin;

  const int count = static_cast<int>(buttons_.size());
  const int strip = count * kButton.cx + (count - 1) * kButtonGap + 2 * kStripPadding;
  const int width = std::max<int>({textRect_.right + kMargin, strip + kMargin, 180});
  int x = width - kStripPadding - (count * (kButton.cx + kButtonGap) - kButtonGap);
  for (Button& button : buttons_) {
    const int y = stripTop_ + kStripPadding;
    button.rect = {x, y, x + kButton.cx, y + kButton.cy};
    x += kButton.cx + kButtonGap;
  }
  return {width, stripTop_ + kButton.cy + 2 * kStripPadding};
}

// Leaves the prepared answer alone once a result exists, so it isn't spent on a box that is
// already decided. Labels are compared in their plain form, so "yes" finds "&Yes". An answer that
// fits no button is refused with the list of names, and the box stays open.
void MessageBox::UseAnswer() {
  if (result_ != 0) return;
  User* user = GetUser();
  const std::optional<std::u16string> answer = user ? user->TakeAnswer() : std::nullopt;
  if (!answer) return;
  const auto button = std::ranges::find(buttons_, Plain(*answer),
                                        [](const Button& known) { return Plain(known.label); });
  if (button != buttons_.end()) {
    result_ = button->id;
    return;
  }
  std::u16string names;
  for (const Button& known : buttons_) names += (names.empty() ? u"" : u", ") + Plain(known.label);
  user->RefuseAnswer(u"the message box \"" + caption_ + u"\" has no button \"" + *answer +
                     u"\", only " + names);
}

// UseAnswer runs before each test, so an answer that is ready at the start ends the loop without
// waiting for a message. Messages of the thread's other windows are dispatched here as well.
void MessageBox::Loop() {
  MSG message;
  for (UseAnswer(); result_ == 0 && IsWindow(window_); UseAnswer()) {
    if (!GetMessageW(&message, nullptr, 0, 0)) {
      PostQuitMessage(static_cast<int>(message.wParam));  // for the program's own loop
      result_ = CancelId();
      return;
    }
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
}

LRESULT CALLBACK MessageBox::WindowProcedure(HWND window, UINT message, WPARAM wParam,
                                             LPARAM lParam) {
  auto* box = reinterpret_cast<MessageBox*>(GetWindowLongPtrW(window, 0));
  return box ? box->Handle(message, wParam, lParam)
             : DefWindowProcW(window, message, wParam, lParam);
}

LRESULT MessageBox::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  // The signed casts matter while the mouse is captured: left of the window, 0xFFFF must read as
  // -1.
  const POINT point{static_cast<SHORT>(LOWORD(lParam)), static_cast<SHORT>(HIWORD(lParam))};
  const bool repeated = lParam & 1 << 30;
  switch (message) {
    case WM_PAINT:
      Paint();
      return 0;
    case WM_ERASEBKGND:
      // Claims the background as erased, since Paint covers the whole client area; this avoids
      // flicker.
      return 1;
    case WM_ACTIVATE:
      if (LOWORD(wParam) != WA_INACTIVE) SetFocus(window_);
      return 0;
    case WM_COMMAND:
      result_ = LOWORD(wParam);
      return 0;
    case WM_CLOSE:
      Cancel();
      return 0;
    case WM_LBUTTONDOWN:
      if (const int index = ButtonAt(point); index >= 0) {
        // Focus resets pressed_, so it has to come before PressTo.
        Focus(index);
        SetCapture(window_);
        PressTo(index, true);
      }
      return 0;
    case WM_MOUSEMOVE:
      // Dragging off the button keeps pressed_ and only clears pressedIn_, so coming back presses
      // it again.
      if (GetCapture() == window_) PressTo(pressed_, ButtonAt(point) == pressed_);
      return 0;
    case WM_LBUTTONUP:
      if (GetCapture() != window_) return 0;
      // Must precede ReleaseCapture, whose WM_CAPTURECHANGED sets pressed_ to -1.
      if (pressed_ >= 0 && ButtonAt(point) == pressed_) result_ = buttons_[pressed_].id;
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
      // Moving the focus while the space bar is down clears pressed_, so letting go then chooses
      // nothing. During a capture the press belongs to the mouse.
      if (wParam == VK_SPACE && pressed_ >= 0 && GetCapture() != window_) {
        result_ = buttons_[pressed_].id;
      }
      return 0;
    case WM_CHAR:
    case WM_SYSCHAR:
      HandleMnemonic(static_cast<char16_t>(wParam));
      return 0;
    default:
      return DefWindowProcW(window_, message, wParam, lParam);
  }
}

void MessageBox::HandleKey(int key) {
  const int count = static_cast<int>(buttons_.size());
  switch (key) {
    case VK_RETURN:
      result_ = buttons_[focused_].id;
      return;
    case VK_ESCAPE:
      Cancel();
      return;
    case VK_SPACE:
      PressTo(focused_, true);
      return;
    case VK_TAB:
      return Focus((focused_ + (GetKeyState(VK_SHIFT) < 0 ? count - 1 : 1)) % count);
    case VK_RIGHT:
    case VK_DOWN:
      return Focus((focused_ + 1) % count);
    case VK_LEFT:
    case VK_UP:
      // Adding count - 1 steps back without going negative: from 0 of 3 buttons, (0 + 2) % 3 is 2.
      return Focus((focused_ + count - 1) % count);
    default:
      return;
  }
}

// Works with and without Alt, as WM_CHAR and WM_SYSCHAR both lead here. The mark is looked for
// only at a label's start.
void MessageBox::HandleMnemonic(char16_t character) {
  for (const Button& button : buttons_) {
    if (button.label[0] == u'&' && button.label[1] == ToUpper(character)) result_ = button.id;
  }
}

// A lone button also serves as the way out, so Escape on an OK box returns IDOK.
int MessageBox::CancelId() const {
  if (buttons_.size() == 1) return buttons_.front().id;
  return std::ranges::find(buttons_, IDCANCEL, &Button::id) != buttons_.end() ? IDCANCEL : 0;
}

// With no cancelling button, result_ is left as it is, and Escape and WM_CLOSE do nothing.
void MessageBox::Cancel() {
  if (const int id = CancelId()) result_ = id;
}

// Right and bottom edges don't belong to a button, and the gaps between buttons give -1.
int MessageBox::ButtonAt(POINT point) const {
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) {
    const RECT& rect = buttons_[i].rect;
    if (point.x >= rect.left && point.x < rect.right && point.y >= rect.top &&
        point.y < rect.bottom) {
      return i;
    }
  }
  return -1;
}

void MessageBox::Focus(int index) {
  focused_ = index;
  pressed_ = -1;
  InvalidateRect(window_, nullptr, FALSE);
}

void MessageBox::PressTo(int index, bool inside) {
  // Spares a repaint on each mouse move that changes nothing.
  if (index == pressed_ && inside == pressedIn_) return;
  pressed_ = index;
  pressedIn_ = inside;
  InvalidateRect(window_, nullptr, FALSE);
}

void MessageBox::Paint() {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window_, &paint);
  const int saved = SaveDC(context);
  RECT body{};
  GetClientRect(window_, &body);
  RECT strip = body;
  // Body and strip share this edge, so together they cover the client area without a gap.
  body.bottom = strip.top = stripTop_;
  FillRect(context, &body, GetSysColorBrush(COLOR_WINDOW));
  FillRect(context, &strip, GetSysColorBrush(COLOR_BTNFACE));

  if (const LPCWSTR icon = IconOf(style_)) {
    DrawIconEx(context, kMargin, kMargin, LoadIconW(nullptr, icon), kIconSize, kIconSize, 0,
               nullptr, DI_NORMAL);
  }
  SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
  SetBkMode(context, TRANSPARENT);
  SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
  // Takes the font and the breaking flags of Measure, so that the lines break where they were
  // measured.
  DrawTextW(context, text_.c_str(), -1, &textRect_, DT_WORDBREAK | DT_NOPREFIX);
  for (int i = 0; i < static_cast<int>(buttons_.size()); ++i) {
    DrawPushButton(context, buttons_[i].rect, buttons_[i].label, i == focused_,
                   i == pressed_ && pressedIn_);
  }
  RestoreDC(context, saved);
  EndPaint(window_, &paint);
}

}  // namespace Platform
