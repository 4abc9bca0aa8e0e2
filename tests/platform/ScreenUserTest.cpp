#include <SDL.h>

#include <cstdlib>
#include <map>
#include <sstream>
#include <stdexcept>

#include "platform/ScreenUser.h"
#include "tests/platform/PlayedUser.h"

namespace {

// On a screen of SDL's that nobody sees.
class Screen : public DesktopTest {
 protected:
  Screen() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    person_ = std::make_unique<Platform::ScreenUser>("Test");
    Platform::SetUser(person_.get());
  }
  ~Screen() override {
    Platform::SetUser(nullptr);
    person_.reset();
    unsetenv("SDL_VIDEODRIVER");
  }

  // The only one, whose number is up to SDL.
  static SDL_Window* FindWindow() {
    for (Uint32 number = 1; number < 1000; ++number) {
      if (SDL_Window* window = SDL_GetWindowFromID(number)) return window;
    }
    throw std::runtime_error("there is no window");
  }

  static void MoveMouse(int x, int y) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = x;
    event.motion.y = y;
    SDL_PushEvent(&event);
  }

  static void PushButton(std::uint32_t type) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = event.button.y = 50;
    SDL_PushEvent(&event);
  }
  static void PushKey(std::uint32_t type, SDL_Keycode key, SDL_Scancode place) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym = {place, key, static_cast<Uint16>(SDL_GetModState()), 0};
    SDL_PushEvent(&event);
  }
  static void PushText(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    text.copy(event.text.text, sizeof event.text.text - 1);
    SDL_PushEvent(&event);
  }

  // The number of pixels in which the screen differs from the desktop.
  static int CountOthers() {
    const Platform::Raster& desktop = Platform::ComposeDesktop();
    const SDL_Surface* screen = SDL_GetWindowSurface(FindWindow());
    EXPECT_EQ(screen->w, desktop.width);
    int others = 0;
    for (int y = 0; y < desktop.height; ++y) {
      const auto* row = reinterpret_cast<const std::uint32_t*>(
          static_cast<const char*>(screen->pixels) + std::ptrdiff_t{y} * screen->pitch);
      for (int x = 0; x < desktop.width; ++x) {
        others += ((row[x] ^ desktop.Row(y)[x]) & 0xFFFFFF) != 0;
      }
    }
    return others;
  }

 private:
  std::unique_ptr<Platform::ScreenUser> person_;
};

TEST_F(Screen, ShowsOneCursor) {
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
  handler = [](HWND, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    return message == WM_SETCURSOR ? std::optional<LRESULT>(TRUE) : std::nullopt;
  };
  SetCursor(LoadCursorW(nullptr, IDC_SIZEALL));
  Settle();  // SDL may still have to say where the window is
  MoveMouse(50, 50);
  Settle();
  const int large = CountOthers();
  EXPECT_GT(large, 50);

  // The cursor changes together with a part of the window that is elsewhere.
  SetCursor(LoadCursorW(nullptr, IDC_IBEAM));
  const RECT elsewhere{300, 200, 310, 210};
  FillRect(GetDC(window), &elsewhere, GetSysColorBrush(COLOR_HIGHLIGHT));
  Settle();
  const int small = CountOthers();
  EXPECT_GT(small, 5);
  EXPECT_LT(small, large);
  SetCursor(nullptr);
  Settle();
  EXPECT_EQ(CountOthers(), 0);
}

TEST_F(Screen, TypesWhatTheKeyboardSays) {
  SDL_version version;
  SDL_GetVersion(&version);
  // On top of SDL 3 it has such a version, and crashes when a text is pushed.
  if (version.patch >= 50) GTEST_SKIP() << "this SDL takes no text from programs";
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
  Settle();
  const struct {
    SDL_Keycode key;
    SDL_Scancode place;
    int held;
    const char* text;
    std::string messages;
  } strokes[] = {
      {'q', SDL_SCANCODE_Q, KMOD_NONE, "q", "down 51 char 71 up 51 "},
      {0xFC, SDL_SCANCODE_LEFTBRACKET, KMOD_NONE, "\u00FC", "down E7 char FC up E7 "},
      {0xFC, SDL_SCANCODE_LEFTBRACKET, KMOD_SHIFT, "\u00DC", "down E7 char DC up E7 "},
      {0x441, SDL_SCANCODE_C, KMOD_NONE, "\u0441", "down 43 char 441 up 43 "},  // Cyrillic
      // The right Alt key is Alt until it proves to be AltGr.
      {'8', SDL_SCANCODE_8, KMOD_RALT, "8", "alt-down 12 alt-down 38 alt-char 38 alt-up 38 "},
      {'8', SDL_SCANCODE_8, KMOD_RALT | KMOD_SHIFT, "*",
       "alt-down 12 alt-down 38 alt-char 2A alt-up 38 "},
      {0x441, SDL_SCANCODE_C, KMOD_RALT, "\u0441",
       "alt-down 12 alt-down 43 alt-char 441 alt-up 43 "},
      {SDLK_KP_5, SDL_SCANCODE_KP_5, KMOD_RALT | KMOD_NUM, "5",
       "alt-down 12 alt-down 65 alt-char 35 alt-up 65 "},
      {'8', SDL_SCANCODE_8, KMOD_RALT, "[", "alt-down 12 alt-up 12 down E7 char 5B up E7 up 38 "},
      {'q', SDL_SCANCODE_Q, KMOD_RALT, "@", "down E7 char 40 up E7 up 51 "},
  };
  const std::map<UINT, const char*> names{{WM_KEYDOWN, "down"},     {WM_CHAR, "char"},
                                          {WM_KEYUP, "up"},         {WM_SYSKEYDOWN, "alt-down"},
                                          {WM_SYSCHAR, "alt-char"}, {WM_SYSKEYUP, "alt-up"}};
  for (const auto& [key, place, held, text, messages] : strokes) {
    SDL_SetModState(static_cast<SDL_Keymod>(held));
    log.clear();
    if (held & KMOD_RALT) PushKey(SDL_KEYDOWN, SDLK_RALT, SDL_SCANCODE_RALT);
    PushKey(SDL_KEYDOWN, key, place);
    PushText(text);
    PushKey(SDL_KEYUP, key, place);
    Settle();
    std::ostringstream seen;
    for (const Entry& entry : log) {
      const auto name = names.find(entry.message);
      if (name == names.end()) continue;
      seen << name->second << std::hex << std::uppercase << ' ' << entry.wParam << ' ';
    }
    EXPECT_EQ(seen.str(), messages) << text;
  }
  SDL_SetModState(KMOD_NONE);
}

// As when a window goes away in the middle of a drag.
TEST_F(Screen, NoticesReleasesThatWentElsewhere) {
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
  Settle();
  PushButton(SDL_MOUSEBUTTONDOWN);
  Settle();
  EXPECT_TRUE(GetAsyncKeyState(VK_LBUTTON) & 0x8000);
  log.clear();
  MoveMouse(60, 60);
  MoveMouse(70, 70);
  PushButton(SDL_MOUSEBUTTONUP);  // this one has only been overtaken
  Settle();
  EXPECT_EQ(Logged({{WM_MOUSEMOVE, "MOVE"}, {WM_LBUTTONUP, "UP"}}), "MOVE UP");

  PushButton(SDL_MOUSEBUTTONDOWN);
  Settle();
  log.clear();
  MoveMouse(60, 60);
  MoveMouse(70, 70);
  Settle();
  EXPECT_EQ(Logged({{WM_MOUSEMOVE, "MOVE"}, {WM_LBUTTONUP, "UP"}}), "MOVE UP");
  EXPECT_FALSE(GetAsyncKeyState(VK_LBUTTON) & 0x8000);
}

// The person sees one window with one frame: the desktop's.
TEST_F(Screen, IsFilledByTheProgramsWindow) {
  const HWND main = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {50, 50, 300, 200}, nullptr, u"Room");
  const HWND box = Make(WS_CAPTION | WS_POPUP | WS_VISIBLE, {60, 60, 200, 100}, main, u"Question");
  Settle();
  SDL_Window* screen = FindWindow();
  EXPECT_STREQ(SDL_GetWindowTitle(screen), "Room");
  const auto expectFilled = [&] {
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(screen, &width, &height);
    RECT client{};
    GetClientRect(main, &client);
    EXPECT_EQ(client.right, width);
    EXPECT_EQ(client.bottom, height);
  };
  expectFilled();
  RECT frame{};
  GetWindowRect(box, &frame);
  EXPECT_EQ(frame.right, 200);  // a box that can't be sized keeps its own frame

  // A smaller one leaves nothing out of reach.
  SetWindowPos(box, nullptr, 950, 750, 200, 100, SWP_NOZORDER);
  SDL_SetWindowSize(screen, 900, 700);
  Settle();
  expectFilled();
  GetWindowRect(box, &frame);
  EXPECT_EQ(frame.right, 900);
  EXPECT_EQ(frame.bottom, 700);
  SetWindowPos(main, nullptr, 10, 10, 100, 100, SWP_NOZORDER);
  SetWindowTextW(main, u"Room - edited");
  Settle();
  expectFilled();
  EXPECT_STREQ(SDL_GetWindowTitle(screen), "Room - edited");
}

// Controls at its side would be out of reach.
TEST_F(Screen, IsAsWideAsTheProgramsWindowNeeds) {
  handler = [](HWND, UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
    if (message != WM_GETMINMAXINFO) return std::nullopt;
    reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {1000, 1000};
    return 0;
  };
  SDL_Rect screen{};
  SDL_GetDisplayUsableBounds(0, &screen);
  ASSERT_EQ(screen.w, 1024);
  Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 300, 200});
  Settle();
  const Platform::Raster& desktop = Platform::ComposeDesktop();
  EXPECT_EQ(desktop.width, 1000);
  EXPECT_LT(desktop.height, screen.h);  // there is room for the frame
}

// And a box that is alone has it to itself.
TEST_F(Screen, FitsTheOnlyBox) {
  const HWND box = Make(WS_DLGFRAME | WS_POPUP | WS_VISIBLE, {60, 60, 260, 160});
  Settle();
  const auto expectSize = [&](int width, int height) {
    const Platform::Raster& desktop = Platform::ComposeDesktop();
    EXPECT_EQ(desktop.width, width);
    EXPECT_EQ(desktop.height, height);
  };
  expectSize(200, 100);
  RECT frame{};
  GetWindowRect(box, &frame);
  EXPECT_EQ(frame.left, 0);
  EXPECT_EQ(frame.top, 0);

  // Until the program opens a window that can be sized.
  Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 300, 200});
  Settle();
  EXPECT_GT(Platform::ComposeDesktop().width, 500);
}

}  // namespace
