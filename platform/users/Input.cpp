/*
 * Queues what the user does and turns it into window messages when a program asks for them.
 * AcceptAction stamps an action, updates the physical key state at once and appends the event;
 * FindInput later walks the queue, and Offer picks the window, builds the message and, when taking
 * it, brings the seen key state up to date. GetAsyncKeyState reads the first state and GetKeyState
 * the second. Everything shares one InputState, and Offer sends messages to windows while it
 * works, so window procedures may change that state or destroy windows in between.
 * TranslateMessage relies on the last key press taken.
 */
#include "platform/users/Input.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <deque>
#include <utility>

#include "platform/Clock.h"
#include "platform/Desktop.h"
#include "platform/Drawing.h"
#include "platform/windows/Activation.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Painting.h"

namespace Platform {
namespace {

using Action = UserAction::Kind;

// By virtual key: bit 7 for a key that is down, bit 0 for a lock that is on.
using KeyStates = std::array<BYTE, 256>;
constexpr BYTE kDown = 0x80;
constexpr BYTE kLocked = 0x01;

struct InputEvent {
  UserAction action;
  DWORD time = 0;
  bool repeated = false;  // the key was down already
  bool system = false;    // a key with Alt
  bool altHeld = false;
};

struct Press {
  HWND window = nullptr;
  UINT message = 0;
  DWORD time = 0;
  POINT position{};
};

struct InputState {
  std::deque<InputEvent> events;
  // Lets Offer notice that a window procedure took input while it was being asked something.
  int eventsTaken = 0;
  POINT position{};
  KeyStates physical{};  // now; buttons as they are built into the mouse
  KeyStates seen{};      // of the messages taken so far; buttons as the user has set them up
  // Set when Alt goes down without Control, cleared by another key going down, a mouse button or
  // the wheel. It decides whether releasing Alt is a system key.
  bool altAlone = false;
  HCURSOR cursor = nullptr;
  // Emptied after a double click, so a quick third press counts as a first one again.
  Press lastPress;
  HWND hovered = nullptr;  // the mouse was over it at the last message
  InputEvent lastKey;      // taken, and not yet translated
};

// The object is never deleted, so it stays usable while other static objects are being destroyed.
InputState& TheInput() {
  static InputState& input = *new InputState;
  return input;
}

// Indexed by button number: 0 left, 1 right, 2 middle.
constexpr int kButtonKeys[] = {VK_LBUTTON, VK_RBUTTON, VK_MBUTTON};
constexpr UINT kDoubleClickTime = 500;

struct Sides {
  int key;
  int left;
  int right;
};
constexpr Sides kSides[] = {{VK_SHIFT, VK_LSHIFT, VK_RSHIFT},
                            {VK_CONTROL, VK_LCONTROL, VK_RCONTROL},
                            {VK_MENU, VK_LMENU, VK_RMENU}};

// Only buttons 0 and 1 trade places; the middle one stays as it is.
int LogicalButton(int button) { return AreButtonsSwapped() && button < 2 ? 1 - button : button; }

void SetKey(KeyStates& states, const UserAction& action) {
  const int key = action.virtualKey & 255;
  const bool down = action.kind == Action::kKeyDown;
  const bool locks = key == VK_CAPITAL || key == VK_NUMLOCK || key == VK_SCROLL;
  // A lock flips only when the key goes from up to down, so the repeats of a held key do not
  // toggle it.
  if (locks && down && !(states[key] & kDown)) states[key] ^= kLocked;
  states[key] = static_cast<BYTE>((states[key] & kLocked) | (down ? kDown : 0));
  for (const Sides& sides : kSides) {
    if (key != sides.key) continue;
    states[action.extended ? sides.right : sides.left] = down ? kDown : 0;
    // The general key is down while either side is: releasing left Shift with right Shift still
    // held leaves VK_SHIFT down.
    states[key] = states[sides.left] | states[sides.right];
  }
}

// The physical state is updated with logical false and the seen state with true, so swapped
// buttons show in the latter only.
void Apply(KeyStates& states, const UserAction& action, bool logical) {
  switch (action.kind) {
    case Action::kKeyDown:
    case Action::kKeyUp:
      SetKey(states, action);
      break;
    case Action::kPress:
    case Action::kRelease: {
      const int button = logical ? LogicalButton(action.button) : action.button;
      states[kButtonKeys[button]] = action.kind == Action::kPress ? kDown : 0;
      break;
    }
    default:
      break;
  }
}

WPARAM MouseKeys(const KeyStates& states) {
  struct Flag {
    int key;
    WPARAM flag;
  };
  constexpr Flag kFlags[] = {{VK_LBUTTON, MK_LBUTTON},
                             {VK_RBUTTON, MK_RBUTTON},
                             {VK_MBUTTON, MK_MBUTTON},
                             {VK_SHIFT, MK_SHIFT},
                             {VK_CONTROL, MK_CONTROL}};
  WPARAM flags = 0;
  for (const Flag& flag : kFlags) {
    if (states[flag.key] & kDown) flags |= flag.flag;
  }
  return flags;
}

// The casts keep the low 16 bits, so a negative coordinate survives as a signed word: -5 is packed
// as 0xFFFB.
LPARAM Packed(POINT point) {
  return MAKELPARAM(static_cast<WORD>(point.x), static_cast<WORD>(point.y));
}

// Which window is under a point, and which part of it.
struct Target {
  HWND window = nullptr;
  int part = HTNOWHERE;
};

// Searches depth first, children before the window itself. The handle is looked up here because
// messages sent to windows probed earlier may have destroyed this one.
Target Probe(HWND handle, POINT point) {
  const Window* window = FindWindowOf(handle);
  if (!window || !(window->style & WS_VISIBLE) || !Holds(ScreenFrame(*window), point)) return {};
  const POINT corner = ScreenCorner(*window);
  if (window->shape && !window->shape->Contains({point.x - corner.x, point.y - corner.y}))
    return {};
  if (window->style & WS_DISABLED) {
    // A disabled top-level window still catches the point, as HTERROR, and covers what lies below.
    // A disabled child is passed over, so a sibling or the parent can get the point.
    return window->IsTopLevel() ? Target{handle, HTERROR} : Target{};
  }
  const RECT client = Moved(window->client, corner);
  if (Holds(client, point) && !(window->style & WS_MINIMIZE)) {
    for (HWND child : HandlesOf(window->children)) {
      if (const Target found = Probe(child, point); found.window) return found;
    }
  }
  // Uses the handle, not the window pointer, which the messages sent to the children may have left
  // dangling. HTTRANSPARENT lets the search go on with the next sibling or the parent.
  const int part = static_cast<int>(SendMessageW(handle, WM_NCHITTEST, 0, Packed(point)));
  return part == HTTRANSPARENT ? Target{} : Target{handle, part};
}

Target TargetAt(POINT point) {
  // The first hit wins, so the order of the children decides which window covers another.
  for (HWND window : HandlesOf(RootWindow().children)) {
    if (const Target found = Probe(window, point); found.window) return found;
  }
  return {};
}

bool IsPress(const InputEvent& event) { return event.action.kind == Action::kPress; }

// An equal message means the same button and the same kind of area, since client and non-client
// presses have different numbers.
bool ContinuesClick(const Press& last, const MSG& message) {
  return last.window == message.hwnd && last.message == message.message &&
         MakeDoubleClick(last.time, last.position, message);
}

// Outside the client area every window gets double clicks; inside, its class has to ask for them
// with CS_DBLCLKS.
bool WantsDoubleClicks(HWND window, int part) {
  const Window* found = FindWindowOf(window);
  return part != HTCLIENT ||
         (found && found->windowClass && found->windowClass->info.style & CS_DBLCLKS);
}

MSG MouseMessage(const InputEvent& event, const Target& target) {
  // The event is applied to a copy: wParam has to show the buttons as they are after it, but the
  // message may only be peeked at, and then the seen state must not move.
  KeyStates states = TheInput().seen;
  Apply(states, event.action, true);
  const bool inside = target.part == HTCLIENT;
  MSG message{target.window, WM_MOUSEMOVE, 0, 0, event.time, event.action.position};
  if (event.action.kind != Action::kMove) {
    // Each button has three messages in a row, down, up and double click, so button 1 gives 0x201
    // + 3 = 0x204, WM_RBUTTONDOWN, and its release the number after that.
    message.message = WM_LBUTTONDOWN + 3u * static_cast<UINT>(LogicalButton(event.action.button));
    if (!IsPress(event)) ++message.message;
  }
  POINT point = event.action.position;
  if (inside) {
    ScreenToClient(target.window, &point);
    message.wParam = MouseKeys(states);
  } else {
    // Non-client messages lie at a fixed distance below the client ones: 0x201 - 0x160 = 0xA1,
    // WM_NCLBUTTONDOWN. They carry the part in wParam and keep screen coordinates.
    message.message -= WM_MOUSEMOVE - WM_NCMOUSEMOVE;
    message.wParam = static_cast<WPARAM>(target.part);
  }
  message.lParam = Packed(point);
  return message;
}

MSG WheelMessage(const InputEvent& event) {
  // The wheel follows the keyboard focus, not the window under the mouse.
  const HWND target = GetFocus() ? GetFocus() : GetActiveWindow();
  const auto turn = static_cast<WORD>(event.action.wheel * WHEEL_DELTA);
  const auto keys = static_cast<WORD>(MouseKeys(TheInput().seen));
  return {target,     WM_MOUSEWHEEL,        MAKELONG(keys, turn), Packed(event.action.position),
          event.time, event.action.position};
}

MSG KeyMessage(const InputEvent& event) {
  const UserAction& action = event.action;
  const bool up = action.kind == Action::kKeyUp;
  const HWND focus = GetFocus();
  // Without a focus window, keys go to the active window, and as system keys even when Alt is up.
  UINT message = event.system || !focus ? WM_SYSKEYDOWN : WM_KEYDOWN;
  if (up) ++message;
  // Bit 0 is a repeat count of 1 and bits 16 to 23 hold the scan code. A repeated 'A', scan code
  // 0x1E, becomes 0x401E0001.
  DWORD details = 1 | (MapVirtualKeyW(action.virtualKey, MAPVK_VK_TO_VSC) & 255) << 16;
  if (action.extended) details |= 1u << 24;
  if (event.altHeld) details |= 1u << 29;
  // Bit 30 says that the key was down before, which holds for every release; bit 31 marks the
  // release itself.
  if (up || event.repeated) details |= 1u << 30;
  if (up) details |= 1u << 31;
  return {focus ? focus : GetActiveWindow(), message,    action.virtualKey,
          static_cast<LPARAM>(details),      event.time, event.action.position};
}

bool IsMouse(const InputEvent& event) {
  const Action kind = event.action.kind;
  return kind == Action::kMove || kind == Action::kPress || kind == Action::kRelease;
}

Target TargetOf(const InputEvent& event) {
  // A captor gets all mouse input as client input, wherever the mouse is, and no window is asked
  // for its parts.
  if (const HWND captor = GetCapture()) return {captor, HTCLIENT};
  return TargetAt(event.action.position);
}

MSG MessageFor(const InputEvent& event, const Target& target) {
  if (IsMouse(event)) return MouseMessage(event, target);
  return event.action.kind == Action::kWheel ? WheelMessage(event) : KeyMessage(event);
}

// Whether the press may still be delivered.
bool LetMouseActivate(const MSG& message, const Target& target) {
  Window* window = FindWindowOf(target.window);
  if (!window) return false;
  const HWND top = TopLevelOf(*window).handle;
  const LRESULT answer =
      SendMessageW(target.window, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(top),
                   MAKELPARAM(static_cast<WORD>(target.part), static_cast<WORD>(message.message)));
  // Looked up again, since the window procedure just called may have destroyed the top-level
  // window.
  Window* topLevel = FindWindowOf(top);
  const bool activates = answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT;
  if (activates && topLevel && GetActiveWindow() != top) Activate(topLevel, true);
  // Activating and delivering are separate: the two answers that eat the press withhold it whether
  // or not the window was activated.
  return answer != MA_ACTIVATEANDEAT && answer != MA_NOACTIVATEANDEAT;
}

void NoteHovered(HWND window) {
  // The new window is stored before the message goes out, so code that runs inside WM_MOUSELEAVE
  // sees the present state.
  const HWND before = std::exchange(TheInput().hovered, window);
  if (before && before != window) SendMessageW(before, WM_MOUSELEAVE, 0, 0);
}

// What goes before a mouse message that has just been taken. False when nobody gets it after all.
bool PrepareMouse(const InputEvent& event, const Target& target, MSG& message) {
  NoteHovered(target.part == HTCLIENT ? target.window : nullptr);
  // While the mouse is captured there is neither activation nor WM_SETCURSOR, and a press cannot
  // become part of a double click.
  if (GetCapture()) {
    if (IsPress(event)) TheInput().lastPress = {};
    return true;
  }
  bool wanted = target.part != HTERROR && target.part != HTNOWHERE;
  if (wanted && IsPress(event)) wanted = LetMouseActivate(message, target);
  // Activation runs window procedures, so the target may be gone by now.
  if (!IsWindow(target.window)) return false;
  SendMessageW(target.window, WM_SETCURSOR, reinterpret_cast<WPARAM>(target.window),
               MAKELPARAM(static_cast<WORD>(target.part), static_cast<WORD>(message.message)));
  if (!wanted || !IsPress(event)) return wanted && IsWindow(target.window);

  Press& last = TheInput().lastPress;
  if (ContinuesClick(last, message) && WantsDoubleClicks(target.window, target.part)) {
    last = {};
    // The distance from press to double click is the same for each button, and for non-client
    // messages too.
    message.message += WM_LBUTTONDBLCLK - WM_LBUTTONDOWN;
  } else {
    last = {message.hwnd, message.message, message.time, message.pt};
  }
  return IsWindow(target.window);
}

bool CanReceive(const InputEvent& event, const MSG& message) {
  const Window* window = FindWindowOf(message.hwnd);
  // Mouse targets have been through the hit test or hold the capture; keys and the wheel go by
  // focus, so their window has to be usable as well.
  return window && (IsMouse(event) || IsUsable(*window));
}

// kPassedOver leaves the event in the queue for another filter, while kDropped means that the same
// index must be tried again.
enum class Fate { kPassedOver, kDropped, kFound };

Fate Offer(std::size_t index, const MessageFilter& filter, bool take, MSG& message) {
  InputState& input = TheInput();
  // A copy, because the event is erased below and still needed afterwards.
  const InputEvent event = input.events[index];
  const int takenBefore = input.eventsTaken;
  const Target target = IsMouse(event) ? TargetOf(event) : Target{};
  // The index may now stand for another event, or for none, so the caller has to look at the queue
  // afresh.
  if (input.eventsTaken != takenBefore) return Fate::kDropped;  // by a window asked for its parts
  message = MessageFor(event, target);
  const bool receivable = CanReceive(event, message);
  if (receivable && !filter.Admits(message.hwnd, message.message)) return Fate::kPassedOver;
  // Peeking leaves the event in the queue. One that no window can receive is removed below even
  // when only peeking.
  if (receivable && !take) return Fate::kFound;

  // Must come before PrepareMouse, which sends messages: a window procedure that asks for input
  // there would otherwise find this same event again.
  input.events.erase(input.events.begin() + static_cast<std::ptrdiff_t>(index));
  ++input.eventsTaken;
  // Done for dropped events too, otherwise a key or button could stay down in the seen state after
  // its release was dropped.
  Apply(input.seen, event.action, true);
  if (!receivable) {
    if (IsMouse(event) && !target.window) {
      NoteHovered(nullptr);
      SetCursor(LoadCursorW(nullptr, IDC_ARROW));
    }
    return Fate::kDropped;
  }
  if (event.action.kind == Action::kKeyDown) input.lastKey = event;
  if (IsMouse(event) && !PrepareMouse(event, target, message)) return Fate::kDropped;
  return Fate::kFound;
}

void AcceptKey(InputEvent event) {
  InputState& input = TheInput();
  for (const Sides& sides : kSides) {
    // Side keys become the general key, and the extended flag remembers the right side: VK_RSHIFT
    // turns into VK_SHIFT with extended set.
    if (event.action.virtualKey == sides.right) event.action.extended = true;
    if (event.action.virtualKey == sides.left || event.action.virtualKey == sides.right) {
      event.action.virtualKey = static_cast<WORD>(sides.key);
    }
  }
  const int key = event.action.virtualKey & 255;
  const bool down = event.action.kind == Action::kKeyDown;
  // Has to be read before Apply, which overwrites the old state.
  event.repeated = input.physical[key] & kDown;
  const bool altBefore = input.physical[VK_MENU] & kDown;
  Apply(input.physical, event.action, false);
  const bool control = input.physical[VK_CONTROL] & kDown;
  event.altHeld = input.physical[VK_MENU] & kDown;
  if (key == VK_MENU && !down) {
    // Alt pressed and released on its own is a system key; after Alt and F, the release of Alt is
    // an ordinary one.
    event.system = input.altAlone;
  } else {
    // Control held together with Alt makes the key an ordinary one.
    event.system = (altBefore || event.altHeld) && !control;
  }
  if (key == VK_F10 && !control) event.system = true;
  if (down) input.altAlone = key == VK_MENU && !control;
  input.events.push_back(std::move(event));
}

}  // namespace

void AcceptAction(const UserAction& action) {
  InputState& input = TheInput();
  InputEvent event{action, static_cast<DWORD>(ClockMilliseconds())};
  switch (action.kind) {
    case Action::kFocusGained:
      SetDesktopActive(true);
      return;
    case Action::kFocusLost:
      SetDesktopActive(false);
      return;
    case Action::kMouseLeft:
      NoteHovered(nullptr);
      return;
    case Action::kKeyDown:
    case Action::kKeyUp:
      // Keys and the wheel take the last known mouse position, which becomes the point of their
      // message.
      event.action.position = input.position;
      AcceptKey(std::move(event));
      return;
    case Action::kWheel:
      event.action.position = input.position;
      break;
    default:
      input.position = event.action.position = NearestOnMonitors(action.position);
      Apply(input.physical, action, false);
      break;
  }
  if (action.kind != Action::kMove) input.altAlone = false;
  // Only neighbouring moves merge into the latest. A press between two moves keeps both, so the
  // order around clicks is preserved.
  const bool overtakes = action.kind == Action::kMove && !input.events.empty() &&
                         input.events.back().action.kind == Action::kMove;
  if (overtakes) input.events.pop_back();
  input.events.push_back(std::move(event));
}

bool IsInputWaiting() { return !TheInput().events.empty(); }

bool FindInput(const MessageFilter& filter, bool take, MSG& message) {
  std::size_t index = 0;
  while (index < TheInput().events.size()) {
    switch (Offer(index, filter, take, message)) {
      case Fate::kFound:
        return true;
      case Fate::kPassedOver:
        ++index;
        break;
      case Fate::kDropped:
        // The index stays, because the next event has slid into this place.
        break;
    }
  }
  return false;
}

bool MakeDoubleClick(DWORD time, POINT place, const MSG& second) {
  // The unsigned difference holds across a wrap of the clock: from 0xFFFFFFF0 to 0x10 is 32
  // milliseconds.
  return second.time - time <= kDoubleClickTime &&
         std::abs(second.pt.x - place.x) <= GetSystemMetrics(SM_CXDOUBLECLK) / 2 &&
         std::abs(second.pt.y - place.y) <= GetSystemMetrics(SM_CYDOUBLECLK) / 2;
}

void ForgetWhatIsHeld() {
  for (KeyStates* states : {&TheInput().physical, &TheInput().seen}) {
    // Clears whatever is down but keeps the locks, which do not depend on a key being held.
    for (BYTE& state : *states) state &= kLocked;
  }
}

HCURSOR PresentCursor() { return TheInput().cursor; }

void ResetInput() { TheInput() = {}; }

}  // namespace Platform

using namespace Platform;

BOOL TranslateMessage(const MSG* message) {
  if (message->message < WM_KEYFIRST || message->message > WM_KEYLAST) return FALSE;
  if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) return TRUE;
  InputEvent& key = TheInput().lastKey;
  // The text belongs to the last key press taken. A message with another key or time posts no
  // characters.
  if (key.action.virtualKey != message->wParam || key.time != message->time) return TRUE;
  // Moves the text out, so translating the same message twice posts its characters once.
  const std::u16string text = std::exchange(key.action.text, {});
  for (char16_t unit : text) {
    PostMessageW(message->hwnd, message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR, unit,
                 message->lParam);
  }
  return TRUE;
}

HWND WindowFromPoint(POINT point) { return TargetAt(point).window; }

HWND ChildWindowFromPoint(HWND parent, POINT point) {
  const Window* window = FindWindowOf(parent);
  if (!window || !Holds(ClientRegion(*window).Bounds(), point)) return nullptr;
  // Looks at direct children only and sends no messages; hidden and disabled ones count too. A
  // point over none of them gives the parent.
  for (const Window* child : window->children) {
    if (Holds(child->frame, point)) return child->handle;
  }
  return parent;
}

BOOL GetCursorPos(POINT* point) {
  *point = TheInput().position;
  return TRUE;
}

HCURSOR GetCursor() { return TheInput().cursor; }
HCURSOR SetCursor(HCURSOR cursor) { return std::exchange(TheInput().cursor, cursor); }

SHORT GetKeyState(int key) {
  const BYTE state = TheInput().seen[key & 255];
  // Bit 15 makes the result negative while the key is down; bit 0 is the lock.
  return static_cast<SHORT>((state & kDown ? 0x8000 : 0) | (state & kLocked));
}

SHORT GetAsyncKeyState(int key) {
  return static_cast<SHORT>(TheInput().physical[key & 255] & kDown ? 0x8000 : 0);
}

UINT GetDoubleClickTime() { return kDoubleClickTime; }
UINT GetCaretBlinkTime() { return 530; }
