// The window class "tooltips_class32".
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "platform/Controls.h"
#include "platform/Rects.h"
#include "platform/controls/Control.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowClasses.h"

using namespace Platform;

namespace {

constexpr UINT_PTR kShowTimer = 1;
constexpr UINT_PTR kHideTimer = 2;
constexpr int kPadding = 4;
constexpr int kBelowMouse = 21;

// A copy of what the program registered. `text` owns its characters, so the program's buffer need
// not outlive TTM_ADDTOOLW. With `asksForText` set, TextOf() asks the owner by TTN_GETDISPINFOW
// instead.
struct Tool {
  TOOLINFOW info{};
  std::u16string text;
  bool asksForText = false;
};

// Relay() receives the program's mouse messages, works out the tool under the mouse and starts
// kShowTimer. The timer calls Show(), which fetches the text, sizes and places the window and
// starts kHideTimer. Hide() ends either stage and stops both timers.
class ToolTip : public Control {
 public:
  explicit ToolTip(HWND window) : Control(window) {}

 private:
  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;

  Tool* Find(const TOOLINFOW& info);
  bool Add(const TOOLINFOW& info);
  RECT ScreenRectOf(const Tool& tool) const;
  Tool* ToolAt(const MSG& message);

  void SetDelay(WPARAM which, int milliseconds);
  void Relay(const MSG& message);
  void Show();
  void Hide();
  void Tell(UINT code) const;
  std::u16string TextOf(const Tool& tool);
  SIZE Measure(const std::u16string& text) const;
  // Measure() and Paint() both draw with these flags, so the window fits what is painted in it.
  // DT_HIDEPREFIX drops the & marks without underlining, while DT_NOPREFIX shows them as written.
  UINT Format() const {
    const UINT prefix = Style() & TTS_NOPREFIX ? DT_NOPREFIX : DT_HIDEPREFIX;
    return prefix | (widest_ > 0 ? DT_WORDBREAK : DT_SINGLELINE);
  }
  void Paint(HDC context, const RECT& client) override;

  std::vector<Tool> tools_;
  // An index rather than a pointer, because Add() may move the tools in memory. Tools are only
  // appended until WM_DESTROY clears them, so an index keeps its meaning.
  int current_ = -1;  // the tool that the mouse is over
  bool isActive_ = true;
  std::u16string shown_;
  int widest_ = -1;  // -1: one line, however long
  // With a double-click time of 500 ms the waits are 500 ms before a first tip, 100 ms when the
  // mouse goes from a shown tip to another tool, and 5000 ms on screen.
  int initialDelay_ = static_cast<int>(GetDoubleClickTime());
  int reshowDelay_ = static_cast<int>(GetDoubleClickTime()) / 5;
  int showTime_ = static_cast<int>(GetDoubleClickTime()) * 10;
};

// ---- Tools --------------------------------------------------------------------------------------

Tool* ToolTip::Find(const TOOLINFOW& info) {
  // Window and id together are the key. If two tools share it, the one added first is found. The
  // pointer holds only until the next Add().
  const auto found = std::ranges::find_if(tools_, [&info](const Tool& tool) {
    return tool.info.hwnd == info.hwnd && tool.info.uId == info.uId;
  });
  return found == tools_.end() ? nullptr : &*found;
}

bool ToolTip::Add(const TOOLINFOW& info) {
  // LPSTR_TEXTCALLBACKW is a marker and not an address, so it must be recognised before the text
  // is read.
  Tool tool{info, {}, info.lpszText == LPSTR_TEXTCALLBACKW};
  if (!tool.asksForText) tool.text = info.lpszText;
  tools_.push_back(std::move(tool));
  return true;
}

RECT ToolTip::ScreenRectOf(const Tool& tool) const {
  RECT rect{};
  if (tool.info.uFlags & TTF_IDISHWND) {
    GetWindowRect(reinterpret_cast<HWND>(tool.info.uId), &rect);
    return rect;
  }
  POINT corner{};
  ClientToScreen(tool.info.hwnd, &corner);
  return Moved(tool.info.rect, corner);
}

Tool* ToolTip::ToolAt(const MSG& message) {
  for (Tool& tool : tools_) {
    const bool isWhole = tool.info.uFlags & TTF_IDISHWND;
    const HWND window = isWhole ? reinterpret_cast<HWND>(tool.info.uId) : tool.info.hwnd;
    const bool isThere = message.hwnd == window || IsChild(window, message.hwnd);
    if (isThere && Holds(ScreenRectOf(tool), message.pt)) return &tool;
  }
  return nullptr;
}

// ---- Showing ------------------------------------------------------------------------------------

void ToolTip::SetDelay(WPARAM which, int milliseconds) {
  switch (which) {
    case TTDT_INITIAL:
      initialDelay_ = milliseconds;
      return;
    case TTDT_RESHOW:
      reshowDelay_ = milliseconds;
      return;
    case TTDT_AUTOPOP:
      showTime_ = milliseconds;
      return;
    default:  // all from one
      initialDelay_ = milliseconds;
      reshowDelay_ = milliseconds / 5;
      showTime_ = milliseconds * 10;
  }
}

// A tip appears when the mouse rests, and goes when it leaves or does something else.
void ToolTip::Relay(const MSG& message) {
  if (message.message < WM_MOUSEFIRST || message.message > WM_MOUSELAST) return;
  // Read before Hide() below can change it: it decides between the reshow and the initial delay.
  const bool wasShown = IsWindowVisible(Window());
  if (message.message != WM_MOUSEMOVE) {
    Hide();
    return;
  }
  const Tool* tool = ToolAt(message);
  const int index = tool ? static_cast<int>(tool - tools_.data()) : -1;
  // Over the same tool with the tip hidden, this goes on, so a further move restarts the timer and
  // the tip waits for the mouse to rest.
  if (index == current_ && (wasShown || index < 0)) return;
  // Before current_ changes, because Hide() sends TTN_POP to the owner of the tool at current_.
  if (index != current_) Hide();
  current_ = index;
  if (index < 0 || !isActive_) return;
  const int delay = wasShown ? reshowDelay_ : initialDelay_;
  if (delay <= 0) return Show();
  SetTimer(Window(), kShowTimer, static_cast<UINT>(delay), nullptr);
}

void ToolTip::Tell(UINT code) const {
  if (current_ < 0) return;
  const TOOLINFOW& tool = tools_[static_cast<std::size_t>(current_)].info;
  NMHDR notice{Window(), tool.uId, code};
  SendMessageW(tool.hwnd, WM_NOTIFY, tool.uId, reinterpret_cast<LPARAM>(&notice));
}

// The program may add and remove tools while it is asked.
std::u16string ToolTip::TextOf(const Tool& tool) {
  if (!tool.asksForText) return tool.text;
  NMTTDISPINFOW request{};
  request.hdr = {Window(), tool.info.uId, TTN_GETDISPINFOW};
  request.lpszText = request.szText;
  request.uFlags = tool.info.uFlags;
  request.lParam = tool.info.lParam;
  // A copy, because the owner's answer may add tools and so leave `tool` dangling. Find() then
  // looks the tool up afresh to keep the text if TTF_DI_SETITEM asks for it.
  const TOOLINFOW asked = tool.info;
  SendMessageW(asked.hwnd, WM_NOTIFY, asked.uId, reinterpret_cast<LPARAM>(&request));
  std::u16string text = request.lpszText ? request.lpszText : u"";
  if (Tool* answered = request.uFlags & TTF_DI_SETITEM ? Find(asked) : nullptr) {
    answered->text = text;
    answered->asksForText = false;
  }
  return text;
}

SIZE ToolTip::Measure(const std::u16string& text) const {
  const HDC context = GetDC(nullptr);
  const int saved = SaveDC(context);
  SelectObject(context, GetFont());
  RECT rect{0, 0, widest_ > 0 ? widest_ : 0, 0};
  DrawTextW(context, text.c_str(), -1, &rect, Format() | DT_CALCRECT);
  RestoreDC(context, saved);
  ReleaseDC(nullptr, context);
  // Text of 50 by 13 gives a window of 58 by 19: 4 pixels at each side, 3 above and 3 below, which
  // matches where Paint() starts the text.
  return {rect.right + 2 * kPadding, rect.bottom + 2 * kPadding - 2};
}

void ToolTip::Show() {
  KillTimer(Window(), kShowTimer);
  if (current_ < 0 || !isActive_) return;
  const Tool& tool = tools_[static_cast<std::size_t>(current_)];
  const HWND owner = tool.info.hwnd;
  if (!IsWindow(owner)) return;
  const bool isAlways = Style() & TTS_ALWAYSTIP;
  if (!isAlways && !IsChild(GetActiveWindow(), owner) && GetActiveWindow() != owner) return;
  // Taken before TextOf(), after which `tool` may no longer be valid.
  const RECT place = ScreenRectOf(tool);
  const bool isCentred = tool.info.uFlags & TTF_CENTERTIP;
  shown_ = TextOf(tool);  // the program may do anything meanwhile
  // current_ is -1 again if the tip was destroyed or the mouse left the tools during the question.
  if (shown_.empty() || current_ < 0) return;

  const SIZE size = Measure(shown_);
  POINT mouse{};
  GetCursorPos(&mouse);
  const RECT area = MonitorOf({mouse.x, mouse.y, mouse.x + 1, mouse.y + 1}).workArea;
  POINT corner{mouse.x, mouse.y + kBelowMouse};
  if (isCentred) corner = {(place.left + place.right - size.cx) / 2, place.bottom};
  // With a work area ending at 1040 and a tip 19 high, the mouse at 1000 puts it at 1021, which
  // just fits. At 1010 it would end at 1050, so it goes above the mouse, to 989.
  if (corner.y + size.cy > area.bottom) corner.y = (isCentred ? place.top : mouse.y) - size.cy - 2;
  // The left and top edges are applied last, so a tip larger than the work area shows its
  // beginning.
  corner.x = std::max(std::min(corner.x, area.right - size.cx), area.left);
  corner.y = std::max(corner.y, area.top);
  SetWindowPos(Window(), HWND_TOPMOST, corner.x, corner.y, size.cx, size.cy,
               SWP_NOACTIVATE | SWP_SHOWWINDOW);
  Redraw();
  SetTimer(Window(), kHideTimer, static_cast<UINT>(std::max(showTime_, 1)), nullptr);
  Tell(TTN_SHOW);
}

void ToolTip::Hide() {
  // Both timers stop even when nothing is visible, which cancels a tip still waiting. TTN_POP
  // follows only a tip that was on screen.
  KillTimer(Window(), kShowTimer);
  KillTimer(Window(), kHideTimer);
  if (!IsWindowVisible(Window())) return;
  ShowWindow(Window(), SW_HIDE);
  Tell(TTN_POP);
}

void ToolTip::Paint(HDC context, const RECT& client) {
  FillRect(context, &client, GetSysColorBrush(COLOR_INFOBK));
  FrameRect(context, &client, GetSysColorBrush(COLOR_BTNSHADOW));
  SetTextColor(context, GetSysColor(COLOR_INFOTEXT));
  RECT text{client.left + kPadding, client.top + kPadding - 1, client.right, client.bottom};
  DrawTextW(context, shown_.c_str(), -1, &text, Format());
}

LRESULT ToolTip::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  const auto* info = reinterpret_cast<const TOOLINFOW*>(lParam);
  switch (message) {
    case WM_CREATE:
      // Whatever it was made as, it is a small window in front of all that never gets the keyboard.
      SetWindowLongW(Window(), GWL_STYLE, static_cast<LONG>((Style() & ~WS_CAPTION) | WS_POPUP));
      SetWindowLongW(Window(), GWL_EXSTYLE,
                     static_cast<LONG>(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE));
      return 0;
    case TTM_ADDTOOLW:
      return info && Add(*info);
    case TTM_NEWTOOLRECTW:
      if (Tool* tool = info ? Find(*info) : nullptr) tool->info.rect = info->rect;
      return 0;
    case TTM_RELAYEVENT:
      if (lParam) Relay(*reinterpret_cast<const MSG*>(lParam));
      return 0;
    case TTM_POP:
      Hide();
      return 0;
    case TTM_ACTIVATE:
      isActive_ = wParam != 0;
      if (!isActive_) Hide();
      return 0;
    case TTM_SETDELAYTIME:
      SetDelay(wParam, static_cast<SHORT>(lParam));
      return 0;
    case TTM_SETMAXTIPWIDTH:
      return std::exchange(widest_, static_cast<int>(lParam));
    case WM_TIMER:
      wParam == kShowTimer ? Show() : Hide();
      return 0;
    case WM_NCCALCSIZE:  // no frame, whatever its style says
      return 0;
    case WM_NCPAINT:
      return 0;
    case WM_NCHITTEST:
      // The mouse reaches the window beneath, so a tip under the pointer does not take the moves
      // meant for its tool.
      return HTTRANSPARENT;
    case WM_MOUSEACTIVATE:
      return MA_NOACTIVATE;
    case WM_DESTROY:
      tools_.clear();
      // Cleared with the tools, so no later timer or notice uses an index past the end.
      current_ = -1;
      return 0;
    default:
      return Control::Handle(message, wParam, lParam);
  }
}

}  // namespace

void Platform::RegisterTipClass() { Control::Register<ToolTip>(TOOLTIPS_CLASSW, 0, IDC_ARROW); }
