/*
 * Gathers messages from several sources and hands them to the program one at a time. FindMessage
 * tries posted messages, the quit request, input and painting, then lets the user act, and tries
 * timers last; peeking, getting and waiting are all built on it. When nothing is found, time is
 * made to pass until a timer is due or the user does something. Sent messages bypass all this and
 * call the window procedure directly. One shared Queue holds the state, including counters that
 * keep a busy program from starving the user.
 */
#include "platform/windows/MessageQueue.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "platform/Clock.h"
#include "platform/system/Failure.h"
#include "platform/users/Input.h"
#include "platform/windows/Painting.h"
#include "platform/windows/WindowTree.h"

namespace Platform {
namespace {

struct Timer {
  HWND window;
  UINT_PTR number;
  std::uint64_t period;
  TIMERPROC procedure;
  std::uint64_t due;
};

struct Queue {
  std::deque<MSG> posted;
  // Kept apart from `posted`, so messages posted before or after it are still delivered first. A
  // second request replaces the exit code.
  std::optional<int> quit;
  std::vector<Timer> timers;
  UINT_PTR lastLooseTimer = 0;
  int sending = 0;  // window procedures that run now
  int idlePeeks = 0;
  bool hasWaited = false;  // in GetMessageW, since the last look that found nothing
  int paintsInARow = 0;
  LONG time = 0;  // of the last message taken
};

Queue& TheQueue() {
  // Never deleted, so it stays usable while other static objects are destroyed at exit.
  static Queue& queue = *new Queue;
  return queue;
}

constexpr std::uint64_t kShortestPeriod = 10;

// A program that keeps looking past a waiting message, or a window that never stops asking to be
// painted, must not shut the user out.
constexpr int kPatience = 200;

MSG NewMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  MSG made{window, message, wParam, lParam, static_cast<DWORD>(ClockMilliseconds()), {}};
  GetCursorPos(&made.pt);
  return made;
}

// Takes the oldest message the filter admits; those it passes over keep their order.
bool FindPosted(const MessageFilter& filter, bool take, MSG& message) {
  auto& posted = TheQueue().posted;
  const auto found = std::ranges::find_if(posted, [&filter](const MSG& waiting) {
    return filter.Admits(waiting.hwnd, waiting.message);
  });
  if (found == posted.end()) return false;
  message = *found;
  if (take) posted.erase(found);
  return true;
}

bool FindQuit(const MessageFilter& filter, bool take, MSG& message) {
  Queue& queue = TheQueue();
  if (!queue.quit || !filter.AdmitsMessage(WM_QUIT)) return false;
  message = NewMessage(nullptr, WM_QUIT, static_cast<WPARAM>(*queue.quit), 0);
  if (take) queue.quit.reset();
  return true;
}

// Has no `take`: the window is found again and again until its update region is emptied, by
// BeginPaint or by validating.
bool FindPaint(const MessageFilter& filter, MSG& message) {
  if (!filter.AdmitsMessage(WM_PAINT)) return false;
  const HWND window = FindWindowToPaint(filter.window);
  if (!window) return false;
  message = NewMessage(window, WM_PAINT, 0, 0);
  return true;
}

bool FindTimer(const MessageFilter& filter, bool take, MSG& message) {
  if (!filter.AdmitsMessage(WM_TIMER)) return false;
  const std::uint64_t now = ClockMilliseconds();
  Timer* first = nullptr;
  for (Timer& timer : TheQueue().timers) {
    if (timer.due > now || !filter.AdmitsWindow(timer.window)) continue;
    // Of several due timers the one longest overdue wins, so a short period cannot crowd out a
    // long one.
    if (!first || timer.due < first->due) first = &timer;
  }
  if (!first) return false;
  message = NewMessage(first->window, WM_TIMER, first->number,
                       reinterpret_cast<LPARAM>(first->procedure));
  // Counted from now, not from the missed time, so ticks do not pile up. With a period of 100 due
  // at 1000 and taken at 1350, one message comes and the next is due at 1450.
  if (take) first->due = now + first->period;
  return true;
}

// Returns true only if the user did something, which makes FindMessage search again. The user is
// not asked when the filter admits neither keys nor mouse, as the result could not be delivered.
bool AskUser(const MessageFilter& filter) {
  Queue& queue = TheQueue();
  if (!filter.AdmitsRange(WM_KEYFIRST, WM_KEYLAST) &&
      !filter.AdmitsRange(WM_MOUSEFIRST, WM_MOUSELAST)) {
    return false;
  }
  User* user = GetUser();
  if (!user) return false;
  const bool patient = queue.idlePeeks < kPatience && queue.paintsInARow < kPatience;
  // While input or painting is pending the program should deal with that first. Once either
  // counter reaches kPatience, the user gets a turn regardless.
  if (patient && (IsInputWaiting() || FindWindowToPaint(nullptr))) return false;
  queue.paintsInARow = 0;
  ShowDesktop();
  const std::optional<UserAction> action = user->NextAction();
  if (action) AcceptAction(*action);
  return action.has_value();
}

bool FindMessage(const MessageFilter& filter, bool take, MSG& message) {
  Queue& queue = TheQueue();
  // A procedure still on the stack may be using such a window, so they are freed only when none
  // runs.
  if (queue.sending == 0) FreeBuriedWindows();
  bool found = false;
  do {
    found = FindPosted(filter, take, message) || FindQuit(filter, take, message) ||
            FindInput(filter, take, message) ||
            (queue.paintsInARow < kPatience && FindPaint(filter, message));
  } while (!found && AskUser(filter));
  // Painting is tried again without its limit: if the user had nothing to do, there is nobody to
  // hold it back for.
  found = found || FindPaint(filter, message) || FindTimer(filter, take, message);
  // A look that leaves the message in place does not count as progress, so the counters stay.
  if (!found || !take) return found;
  queue.idlePeeks = 0;
  queue.paintsInARow = message.message == WM_PAINT ? queue.paintsInARow + 1 : 0;
  queue.time = static_cast<LONG>(message.time);
  return true;
}

void LetTimePass(std::uint64_t milliseconds) {
  if (User* user = GetUser()) {
    ShowDesktop();
    user->Wait(milliseconds);
  } else {
    PassTime(milliseconds);
  }
}

void WaitForMessage() {
  TheQueue().hasWaited = true;
  const auto& timers = TheQueue().timers;
  if (timers.empty() && !GetUser()) {
    // With no timer and no user nothing could ever end the wait.
    throw std::logic_error("The program waits for input, but the desktop has no user.");
  }
  constexpr std::uint64_t kLongest = 60'000;
  const std::uint64_t now = ClockMilliseconds();
  std::uint64_t next = now + kLongest;
  // At 5000 with timers due at 5200 and 9000 it waits 200; with none due within a minute, the full
  // minute.
  for (const Timer& timer : timers) next = std::min(next, timer.due);
  // A timer may be due and yet not be what the program waits for.
  LetTimePass(next > now ? next - now : 1);
}

Timer* FindTimerOf(HWND window, UINT_PTR number) {
  for (Timer& timer : TheQueue().timers) {
    if (timer.window == window && timer.number == number) return &timer;
  }
  return nullptr;
}

bool IsTimerProcedure(TIMERPROC procedure) {
  return std::ranges::count(TheQueue().timers, procedure, &Timer::procedure) > 0;
}

// Counts by scope, so the number is right again even when a procedure throws.
struct Sending {
  Sending() { ++TheQueue().sending; }
  ~Sending() { --TheQueue().sending; }
};

LRESULT Call(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const Sending sending;
  return procedure(window, message, wParam, lParam);
}

}  // namespace

bool MessageFilter::AdmitsWindow(HWND target) const {
  // A message for no window passes only a filter without a window.
  return !window || target == window || (target && IsChild(window, target));
}

void ForgetMessagesOf(HWND window) {
  Queue& queue = TheQueue();
  std::erase_if(queue.posted, [window](const MSG& message) { return message.hwnd == window; });
  std::erase_if(queue.timers, [window](const Timer& timer) { return timer.window == window; });
}

void ResetMessages() {
  // Procedures may be running during the reset, and their Sending objects will still count down;
  // starting from 0 would take the number below it.
  const int sending = TheQueue().sending;
  TheQueue() = {};
  TheQueue().sending = sending;
  ResetInput();
}

}  // namespace Platform

using namespace Platform;

LRESULT SendMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  const Window* window = FindWindowOf(handle);
  if (!window || !window->procedure) return 0;
  return Call(window->procedure, handle, message, wParam, lParam);
}

LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam,
                        LPARAM lParam) {
  return procedure ? Call(procedure, window, message, wParam, lParam) : 0;
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (window && !IsWindow(window)) return FALSE;
  TheQueue().posted.push_back(NewMessage(window, message, wParam, lParam));
  return TRUE;
}

void PostQuitMessage(int exitCode) { TheQueue().quit = exitCode; }

BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT flags) {
  const MessageFilter filter{window, first, last};
  if (FindMessage(filter, flags & PM_REMOVE, *message)) return TRUE;
  Queue& queue = TheQueue();
  // A program that has just waited gets its first empty look for free; from the second on, each
  // may cost time.
  if (std::exchange(queue.hasWaited, false)) return FALSE;
  // Whoever looks again and again shall not keep the processor busy.
  const bool othersWait = IsInputWaiting() || FindWindowToPaint(nullptr);
  // With nothing pending, each empty look costs a millisecond. While something is pending, only
  // those looks are counted, and time passes from the 200th on.
  if (!othersWait || ++queue.idlePeeks >= kPatience) LetTimePass(1);
  return FALSE;
}

BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last) {
  const MessageFilter filter{window, first, last};
  while (!FindMessage(filter, true, *message)) {
    if (FindQuit({}, true, *message)) break;  // no filter keeps it out
    if (IsInputWaiting() || FindWindowToPaint(nullptr)) {
      // Makes AskUser impatient, so the user is asked although something the filter shuts out is
      // still pending.
      TheQueue().idlePeeks = kPatience;  // it waits for something else
    }
    WaitForMessage();
  }
  return message->message != WM_QUIT;
}

BOOL WaitMessage() {
  MSG message;
  while (!FindMessage({}, false, message)) WaitForMessage();
  return TRUE;
}

LRESULT DispatchMessageW(const MSG* message) {
  if (message->message == WM_TIMER && message->lParam) {
    const auto procedure = reinterpret_cast<TIMERPROC>(message->lParam);
    // The timer may have been killed after its message was taken; its procedure is then not
    // called.
    if (!IsTimerProcedure(procedure)) return 0;
    const Sending sending;
    procedure(message->hwnd, WM_TIMER, message->wParam, GetTickCount());
    return 0;
  }
  return SendMessageW(message->hwnd, message->message, message->wParam, message->lParam);
}

LONG GetMessageTime() { return TheQueue().time; }

UINT_PTR SetTimer(HWND window, UINT_PTR number, UINT milliseconds, TIMERPROC procedure) {
  if (window && !IsWindow(window)) return 0;
  Queue& queue = TheQueue();
  Timer* timer = FindTimerOf(window, number);
  if (!timer) {
    // Without a window, a number that matches no existing timer is ignored and a fresh one is
    // handed out. The caller must keep the result to stop the timer.
    if (!window) number = ++queue.lastLooseTimer;
    timer = &queue.timers.emplace_back(Timer{window, number, 0, nullptr, 0});
  }
  timer->period = std::max<std::uint64_t>(milliseconds, kShortestPeriod);
  timer->procedure = procedure;
  timer->due = ClockMilliseconds() + timer->period;
  // A window's timer may have the number 0, but 0 as a result means failure.
  return number ? number : 1;
}

BOOL KillTimer(HWND window, UINT_PTR number) {
  const Timer* timer = FindTimerOf(window, number);
  if (!timer) return Fail(ERROR_INVALID_PARAMETER);
  auto& timers = TheQueue().timers;
  timers.erase(timers.begin() + (timer - timers.data()));
  return TRUE;
}
