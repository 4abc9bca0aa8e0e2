#include "platform/ScreenUser.h"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>

#include "platform/Desktop.h"
#include "platform/Drawing.h"
#include "platform/Messages.h"
#include "platform/Text.h"
#include "platform/users/ScreenKeys.h"

namespace Platform {
namespace {

constexpr SIZE kLargestAtFirst{1680, 1050};
constexpr SIZE kScreenAtLeast{1280, 800};
constexpr std::uint64_t kLongestWait = 60'000;

using Kind = UserAction::Kind;

UserAction Mouse(Kind kind, POINT position) {
  UserAction action;
  action.kind = kind;
  action.position = position;
  return action;
}

int ButtonOf(const SDL_MouseButtonEvent& event) {
  switch (event.button) {
    case SDL_BUTTON_LEFT:
      return 0;
    case SDL_BUTTON_RIGHT:
      return 1;
    case SDL_BUTTON_MIDDLE:
      return 2;
    default:
      return -1;
  }
}

// SDL's own choice would go on to drivers that show nothing, and complain of each that it tries.
std::string ScreenDrivers() {
  std::string drivers;
  if (std::getenv("DISPLAY")) drivers = "x11";
  if (std::getenv("WAYLAND_DISPLAY")) drivers += drivers.empty() ? "wayland" : ",wayland";
  return drivers;
}

}  // namespace

ScreenUser::ScreenUser(const std::string& title) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl+C in the terminal ends the program
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  const std::string drivers = ScreenDrivers();
  SDL_SetHint(SDL_HINT_VIDEODRIVER, drivers.c_str());  // yields to the user's SDL_VIDEODRIVER
  if ((drivers.empty() && !std::getenv("SDL_VIDEODRIVER")) || SDL_Init(SDL_INIT_VIDEO) != 0) {
    throw std::runtime_error("there is no screen to open a window on");
  }
  // The pixels are ready: a 3D driver, with its threads, would only copy them once more.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "x11") {
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  }
  SDL_Rect usable{0, 0, kScreenAtLeast.cx, kScreenAtLeast.cy};
  SDL_GetDisplayUsableBounds(0, &usable);
  // Most of the screen, with some of it left around the window's frame.
  const auto part = [](int room, int most) { return std::min(room * 9 / 10, most); };
  window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             part(usable.w, kLargestAtFirst.cx), part(usable.h, kLargestAtFirst.cy),
                             SDL_WINDOW_RESIZABLE);
  if (!window_) {
    const std::string reason = SDL_GetError();
    SDL_Quit();
    throw std::runtime_error("the desktop's window can't be opened (" + reason + ")");
  }
  // The program's own cursor is drawn instead, which may invert what it is on.
  SDL_ShowCursor(SDL_DISABLE);
  SDL_StartTextInput();
  FillDesktop(true);
  Resize();
}

ScreenUser::~ScreenUser() {
  FillDesktop(false);
  SDL_DestroyWindow(window_);
  SDL_Quit();
}

std::optional<UserAction> ScreenUser::NextAction() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) Handle(event);
  RefreshCursor();
  if (actions_.empty()) return std::nullopt;
  UserAction action = std::move(actions_.front());
  actions_.pop_front();
  return action;
}

void ScreenUser::Wait(std::uint64_t milliseconds) {
  RefreshCursor();
  if (!actions_.empty()) return;
  SDL_Event event;
  if (SDL_WaitEventTimeout(&event, static_cast<int>(std::min(milliseconds, kLongestWait)))) {
    Handle(event);
  }
}

void ScreenUser::Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_WINDOWEVENT:
      return HandleWindow(event.window);
    case SDL_MOUSEMOTION:
      return MoveTo({event.motion.x, event.motion.y});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      MoveTo({event.button.x, event.button.y});
      const Kind kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::kPress : Kind::kRelease;
      UserAction action = Mouse(kind, mouse_);
      action.button = ButtonOf(event.button);
      if (action.button >= 0) actions_.push_back(action);
      return;
    }
    case SDL_MOUSEWHEEL: {
      UserAction action = Mouse(Kind::kWheel, mouse_);
      action.wheel =
          event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -event.wheel.y : event.wheel.y;
      if (action.wheel != 0) actions_.push_back(action);
      return;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return HandleKey(event.key);
    case SDL_TEXTINPUT:
      return HandleText(event.text.text);
    case SDL_QUIT:
      // The foremost window that isn't disabled by another.
      for (const TopLevelWindow& window : VisibleWindows()) {
        if (RequestClose(window.window)) return;
      }
      return;
    default:
      return;
  }
}

void ScreenUser::HandleWindow(const SDL_WindowEvent& event) {
  UserAction action;
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return Resize();
    case SDL_WINDOWEVENT_EXPOSED:
      return Repaint();
    case SDL_WINDOWEVENT_ENTER:
    case SDL_WINDOWEVENT_LEAVE:
      mouseInside_ = event.event == SDL_WINDOWEVENT_ENTER;
      if (mouseInside_) return;
      action.kind = Kind::kMouseLeft;
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      action.kind = Kind::kFocusGained;
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      action.kind = Kind::kFocusLost;
      break;
    default:
      return;
  }
  actions_.push_back(action);
}

// Only the last of several moves counts while the program is busy.
void ScreenUser::MoveTo(POINT position) {
  mouseInside_ = true;
  if (position.x == mouse_.x && position.y == mouse_.y) return;
  mouse_ = position;
  if (!actions_.empty() && actions_.back().kind == Kind::kMove) {
    actions_.back().position = position;
  } else {
    actions_.push_back(Mouse(Kind::kMove, position));
  }
}

void ScreenUser::HandleKey(const SDL_KeyboardEvent& event) {
  const Key key = KeyOf(event.keysym);
  if (key.virtualKey == 0) return;
  UserAction action;
  action.kind = event.type == SDL_KEYDOWN ? Kind::kKeyDown : Kind::kKeyUp;
  action.virtualKey = key.virtualKey;
  action.extended = key.extended;
  if (event.type == SDL_KEYDOWN) {
    const SDL_Keymod held = static_cast<SDL_Keymod>(event.keysym.mod);
    const std::u16string text =
        TextOfKey(key.virtualKey, held & KMOD_SHIFT, held & KMOD_CTRL, held & KMOD_LALT);
    // Printable text comes as an event of its own, right after the key's.
    const bool printable = !text.empty() && text[0] >= u' ' && !(held & (KMOD_CTRL | KMOD_LALT));
    if (!printable) action.text = text;
  }
  actions_.push_back(std::move(action));
}

void ScreenUser::HandleText(const std::string& text) {
  if (SDL_GetModState() & (KMOD_CTRL | KMOD_LALT)) return;  // it came with the key
  const std::u16string wide = ToUtf16(text);
  if (!actions_.empty() && actions_.back().kind == Kind::kKeyDown && actions_.back().text.empty()) {
    actions_.back().text = wide;
    return;
  }
  UserAction action;
  action.kind = Kind::kKeyDown;
  action.virtualKey = kTextWithoutKey;
  action.text = wide;
  actions_.push_back(action);
  action.kind = Kind::kKeyUp;
  action.text.clear();
  actions_.push_back(action);
}

// ---- What is to be seen ----

void ScreenUser::Resize() {
  int width = 0;
  int height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  if (width > 0 && height > 0) SetMonitorSize(width, height);
}

void ScreenUser::Repaint() {
  const Raster& desktop = ComposeDesktop();
  Show(desktop, Region(RECT{0, 0, desktop.width, desktop.height}));
}

void ScreenUser::Show(const Raster& desktop, const Region& changed) {
  for (const pixman_box32_t& box : changed.Boxes()) {
    Copy(desktop, {box.x1, box.y1}, {box.x1, box.y1, box.x2, box.y2});
  }
  DrawCursor();
  Flush();
}

void ScreenUser::Copy(const Raster& source, POINT sourceCorner, const RECT& target) {
  SDL_Surface* screen = SDL_GetWindowSurface(window_);
  if (!screen || source.pixels.empty()) return;
  SDL_Surface* pixels = SDL_CreateRGBSurfaceWithFormatFrom(
      const_cast<std::uint32_t*>(source.pixels.data()), source.width, source.height, 32,
      source.width * 4, SDL_PIXELFORMAT_RGB888);
  if (!pixels) return;
  SDL_Rect from{sourceCorner.x, sourceCorner.y, target.right - target.left,
                target.bottom - target.top};
  SDL_Rect to{target.left, target.top, from.w, from.h};
  SDL_BlitSurface(pixels, &from, screen, &to);
  SDL_FreeSurface(pixels);
  if (to.w > 0 && to.h > 0) fresh_.push_back({to.x, to.y, to.x + to.w, to.y + to.h});
}

void ScreenUser::Flush() {
  std::vector<SDL_Rect> rects;
  for (const RECT& r : fresh_) {
    rects.push_back({r.left, r.top, r.right - r.left, r.bottom - r.top});
  }
  fresh_.clear();
  if (rects.empty()) return;
  SDL_UpdateWindowSurfaceRects(window_, rects.data(), static_cast<int>(rects.size()));
}

void ScreenUser::RefreshCursor() {
  const HCURSOR cursor = mouseInside_ ? PresentCursor() : nullptr;
  const bool moved = mouse_.x != shownPosition_.x || mouse_.y != shownPosition_.y;
  if (cursor == shownCursor_ && !(cursor && moved)) return;
  DrawCursor();
  Flush();
}

void ScreenUser::DrawCursor() {
  const Raster& desktop = ComposeDesktop();
  Copy(desktop, {cursorRect_.left, cursorRect_.top}, cursorRect_);  // where it was before
  shownCursor_ = mouseInside_ ? PresentCursor() : nullptr;
  shownPosition_ = mouse_;
  cursorRect_ = {};
  ICONINFO info{};
  if (!shownCursor_ || !GetIconInfo(shownCursor_, &info)) return;
  BITMAP bitmap{};
  GetObjectW(info.hbmMask, sizeof bitmap, &bitmap);
  const int height = info.hbmColor ? bitmap.bmHeight : bitmap.bmHeight / 2;
  DeleteObject(info.hbmMask);
  if (info.hbmColor) DeleteObject(info.hbmColor);

  // What lies under the cursor, for it to be drawn over.
  const POINT corner{mouse_.x - static_cast<LONG>(info.xHotspot),
                     mouse_.y - static_cast<LONG>(info.yHotspot)};
  Raster patch{bitmap.bmWidth, height, {}};
  patch.pixels.resize(static_cast<std::size_t>(patch.width) * patch.height);
  for (int y = std::max(0, -corner.y); y < std::min(height, desktop.height - corner.y); ++y) {
    for (int x = std::max(0, -corner.x); x < std::min(patch.width, desktop.width - corner.x); ++x) {
      patch.Row(y)[x] = desktop.Row(corner.y + y)[corner.x + x];
    }
  }
  const HDC context = CreateWindowContext();
  AimWindowContext(context, &patch, {0, 0}, Region(RECT{0, 0, patch.width, patch.height}));
  DrawIconEx(context, 0, 0, shownCursor_, patch.width, patch.height, 0, nullptr, DI_NORMAL);
  DeleteWindowContext(context);
  cursorRect_ = {corner.x, corner.y, corner.x + patch.width, corner.y + patch.height};
  Copy(patch, {0, 0}, cursorRect_);
}

void ScreenUser::Entitle(const std::u16string& title, SIZE smallest) {
  SDL_SetWindowTitle(window_, ToUtf8(title).c_str());
  SDL_Rect usable{0, 0, kScreenAtLeast.cx, kScreenAtLeast.cy};
  SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window_), &usable);
  SDL_SetWindowMinimumSize(window_, std::clamp<int>(smallest.cx, 1, std::max(usable.w, 1)),
                           std::clamp<int>(smallest.cy, 1, std::max(usable.h, 1)));
}

std::optional<std::u16string> ScreenUser::SharedClipboard() {
  char* text = SDL_GetClipboardText();
  std::u16string wide = ToUtf16(text ? text : "");
  SDL_free(text);
  return wide;
}

void ScreenUser::ShareClipboard(const std::u16string& text) {
  SDL_SetClipboardText(ToUtf8(text).c_str());
}

}  // namespace Platform
