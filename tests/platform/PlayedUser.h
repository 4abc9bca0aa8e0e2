// A user who plays a list of actions, windows that write down what they are sent, and a fresh
// desktop around both.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "platform/Clock.h"
#include "platform/Desktop.h"
#include "platform/Drawing.h"
#include "platform/Text.h"
#include "platform/User.h"
#include "platform/Windows.h"
#include "tests/support/Picture.h"

// Tests queue actions up front, and the platform fetches them one at a time through NextAction. In
// return it reports what it shows, which is added up for the tests to read.
class PlayedUser : public Platform::User {
 public:
  using Action = Platform::UserAction;

  std::optional<Action> NextAction() override {
    if (actions.empty()) return std::nullopt;
    const Action action = actions.front();
    actions.pop_front();
    isAsked_ = false;  // a dialog that still stands asks again
    return action;
  }
  // No real time passes: the virtual clock is just moved on. If a dialog has asked since the last
  // action and no action is left, nothing could ever answer it, so the run ends with its title.
  void Wait(std::uint64_t milliseconds) override {
    if (isAsked_ && actions.empty()) {
      const std::u16string title = Platform::VisibleWindows().front().title;
      Leave('"' + Platform::ToUtf8(title) + "\" gets no answer");
    }
    Platform::PassTime(milliseconds);
  }
  // Never answers directly. It only notes the question, and the answer has to come from queued
  // clicks and keys.
  std::optional<std::u16string> TakeAnswer() override {
    isAsked_ = true;
    return std::nullopt;
  }
  void RefuseAnswer(const std::u16string& reason) override { Leave(Platform::ToUtf8(reason)); }
  void Show(const Platform::Raster&, const Platform::Region& changed) override {
    // The picture is ignored. Changes and their number grow until a test resets them.
    shown.Unite(changed);
    ++shows;
  }

  void Move(int x, int y) { actions.push_back({.kind = Action::Kind::kMove, .position = {x, y}}); }
  void Press(int x, int y, int button = 0) {
    actions.push_back({.kind = Action::Kind::kPress, .position = {x, y}, .button = button});
  }
  void Release(int x, int y, int button = 0) {
    actions.push_back({.kind = Action::Kind::kRelease, .position = {x, y}, .button = button});
  }
  void Click(int x, int y) {
    Press(x, y);
    Release(x, y);
  }
  // Pressing and letting go are separate actions, and text is what the key types, if anything.
  void Key(int key, bool down, const std::u16string& text = {}) {
    actions.push_back({.kind = down ? Action::Kind::kKeyDown : Action::Kind::kKeyUp,
                       .virtualKey = static_cast<WORD>(key),
                       .text = text});
  }

  std::deque<Action> actions;
  Platform::Region shown;
  int shows = 0;

 private:
  // A question that stays open would keep the test for ever.
  [[noreturn]] static void Leave(const std::string& reason) {
    const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
    // _Exit neither flushes streams nor runs destructors, so output still waiting in stdout would
    // be lost.
    std::fflush(stdout);
    std::fprintf(stderr, "%s.%s: %s\n", test->test_suite_name(), test->name(), reason.c_str());
    std::_Exit(1);
  }

  bool isAsked_ = false;
};

class DesktopTest : public testing::Test {
 public:
  using Handler = std::function<std::optional<LRESULT>(HWND, UINT, WPARAM, LPARAM)>;

 protected:
  // The log and the handler are static and outlive each test, so they are cleared here for the
  // next one.
  DesktopTest() {
    Platform::UseVirtualClock();
    Platform::ResetDesktop();
    Platform::SetUser(&user);
    log.clear();
    handler = nullptr;
    Register(u"Plain", CS_OWNDC);
  }
  ~DesktopTest() override {
    // The handler goes first, because it may refer to locals of a test body that has already
    // ended, and clearing the desktop may still send messages. The user is taken away last, before
    // the member itself is destroyed.
    handler = nullptr;
    Platform::ResetDesktop();
    Platform::SetUser(nullptr);
  }

  static void Register(LPCWSTR name, UINT style) {
    WNDCLASSW info{};
    info.style = style;
    info.lpfnWndProc = Procedure;
    info.cbWndExtra = 8;
    // System colours are given as brushes by their number plus one, since number 0 would otherwise
    // look like no brush. This is the colour of windows nobody has painted.
    info.hbrBackground = reinterpret_cast<HBRUSH>(INT_PTR{COLOR_BTNFACE + 1});
    info.lpszClassName = name;
    RegisterClassW(&info);
  }

  // The place holds edges, not a size: {20, 20, 120, 120} makes a window of 100 by 100. Children
  // are placed inside their parent.
  static HWND Make(DWORD style, RECT place, HWND parent = nullptr, LPCWSTR title = u"",
                   DWORD exStyle = 0, LPCWSTR name = u"Plain") {
    return CreateWindowExW(exStyle, name, title, style, place.left, place.top,
                           place.right - place.left, place.bottom - place.top, parent, nullptr,
                           nullptr, nullptr);
  }

  // Handles messages until nothing waits.
  static void Settle() {
    MSG message;
    // WM_QUIT is taken like any other message and doesn't end the loop.
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
      TranslateMessage(&message);
      DispatchMessageW(&message);
    }
  }

  // Those of the logged messages that are asked for, as "A:SIZE B:MOVE"; windows have the first
  // letter of their title.
  static std::string Logged(const std::vector<std::pair<UINT, const char*>>& names) {
    std::string text;
    // The order is that of the log, whatever the order of the names. A window without a title gets
    // no prefix.
    for (const Entry& entry : log) {
      for (const auto& [message, name] : names) {
        if (message != entry.message) continue;
        if (!text.empty()) text += ' ';
        if (entry.title) text += static_cast<char>(entry.title) + std::string(":");
        text += name;
      }
    }
    return text;
  }

  struct Entry {
    HWND window;
    char16_t title;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
  };
  // Static because the window procedure has no object to reach them through.
  static inline std::vector<Entry> log;
  static inline Handler handler;
  PlayedUser user;

 private:
  static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    char16_t title[2] = u"";
    // GetWindowTextW may itself send WM_GETTEXT here, so looking up a title for that message would
    // never end. The buffer holds one letter and the terminator.
    if (message != WM_GETTEXT) GetWindowTextW(window, title, 2);
    // Logged before the handler runs, so messages it answers are there too.
    if (message != WM_GETTEXT) log.push_back({window, title[0], message, wParam, lParam});
    if (handler) {
      // What counts is whether there is an answer, not its value: 0 is one as well.
      if (const auto answer = handler(window, message, wParam, lParam)) return *answer;
    }
    return DefWindowProcW(window, message, wParam, lParam);
  }
};
