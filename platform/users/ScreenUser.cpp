/*
 * Shows the program's desktop in one SDL window and turns what SDL reports into user actions.
 * Events go through Handle into the queue actions_, from which NextAction hands out one at a time.
 * Pixels go the other way: Show and DrawCursor pass rectangles to Copy, CopyPixels notes in fresh_
 * what it has drawn, and Flush brings that to the screen. Mouse places and rasters count in
 * desktop pixels, the window's sizes in the screen's, which are scale_ times as many. So scale_
 * has to be known before the window gets its size.
 */
#include "platform/ScreenUser.h"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "platform/Desktop.h"
#include "platform/Drawing.h"
#include "platform/Messages.h"
#include "platform/Rects.h"
#include "platform/Text.h"
#include "platform/users/ScreenKeys.h"
#include "platform/users/ScreenScale.h"

namespace Platform {
namespace {

// In desktop pixels: GetFirstSize multiplies it by scale_ before comparing it with the screen.
constexpr SIZE kLargestAtFirst{1680, 1050};
constexpr SIZE kScreenAtLeast{1280, 800};
constexpr SIZE kRoomToWorkIn{800, 500};
// In milliseconds, and small enough for the int that SDL's wait takes.
constexpr std::uint64_t kLongestWait = 60'000;

using Kind = UserAction::Kind;

UserAction Mouse(Kind kind, POINT position) {
  UserAction action;
  action.kind = kind;
  action.position = position;
  return action;
}

int ButtonOf(int button) {
  switch (button) {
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

// Whether the right Alt key has made a key type something else than usual.
bool IsTypedWithAltGr(const std::u16string& text, SDL_Keycode code, WORD virtualKey) {
  const SDL_Keymod held = SDL_GetModState();
  if (!(held & KMOD_RALT) || code & SDLK_SCANCODE_MASK || text.empty()) return false;
  // AltGr+Q on a German keyboard types '@', which is neither the key's own Q nor a US keyboard's,
  // so it counts. Right Alt with Shift+2 on a US keyboard types '@' as well, but there that is the
  // usual character, and the key stays a key.
  const std::u16string onUSKeyboard = TextOfKey(virtualKey, held & KMOD_SHIFT, false, false);
  const char16_t typed = ToUpper(text[0]);
  return typed != ToUpper(static_cast<char16_t>(code)) &&
         (onUSKeyboard.empty() || typed != ToUpper(onUSKeyboard[0]));
}

// SDL's own choice would go on to drivers that show nothing, and complain of each that it tries.
std::string ScreenDrivers() {
  std::string drivers;
  if (std::getenv("DISPLAY")) drivers = "x11";
  if (std::getenv("WAYLAND_DISPLAY")) drivers += drivers.empty() ? "wayland" : ",wayland";
  return drivers;
}

// The size set beforehand stays if SDL can't tell the display's bounds.
SDL_Rect UsableScreen(int display) {
  SDL_Rect usable{0, 0, kScreenAtLeast.cx, kScreenAtLeast.cy};
  SDL_GetDisplayUsableBounds(display, &usable);
  return usable;
}

// Never so large that there would be no room left to work in.
int ScaleOfScreen() {
  const SDL_Rect usable = UsableScreen(0);
  // With 1920 by 1080 usable, 1920 / 800 and 1080 / 500 both give 2, so a wish for 3 becomes 2. A
  // screen smaller than the room to work in gives 0, which the max below raises to 1.
  const int most = std::min(usable.w / kRoomToWorkIn.cx, usable.h / kRoomToWorkIn.cy);
  return std::clamp(ScaleOfX11Screen(), 1, std::max(most, 1));
}

}  // namespace

ScreenUser::ScreenUser(const std::string& title) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl+C in the terminal ends the program
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  const std::string drivers = ScreenDrivers();
  SDL_SetHint(SDL_HINT_VIDEODRIVER, drivers.c_str());  // yields to the user's SDL_VIDEODRIVER
  // With neither display variable set, only a driver that the user has named is worth a try.
  if ((drivers.empty() && !std::getenv("SDL_VIDEODRIVER")) || SDL_Init(SDL_INIT_VIDEO) != 0) {
    throw std::runtime_error("there is no screen to open a window on");
  }
  // The pixels are ready: a 3D driver, with its threads, would only copy them once more.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "x11") {
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    scale_ = ScaleOfScreen();  // other screens enlarge by themselves
  }
  // There is no window yet to ask for its display, so this measures the first one.
  const SIZE size = GetFirstSize();
  window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.cx,
                             size.cy, SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
  if (!window_) {
    // The text is copied before SDL_Quit, which may discard it. SDL has to be shut down here
    // because no destructor runs for an object whose constructor throws.
    const std::string reason = SDL_GetError();
    SDL_Quit();
    throw std::runtime_error("the desktop's window can't be opened (" + reason + ")");
  }
  // The program's own cursor is drawn instead, which may invert what it is on.
  SDL_ShowCursor(SDL_DISABLE);
  SDL_StartTextInput();
  FillDesktop(true);
  // Gives the desktop the size that the window really got, which may differ from the one asked
  // for. The window itself stays hidden until Show has something to put in it.
  Resize();
}

ScreenUser::~ScreenUser() {
  FillDesktop(false);
  SDL_DestroyWindow(window_);
  SDL_Quit();
}

// Empties SDL's queue before handing out anything, so that successive moves merge and a key finds
// the text that belongs to it. The order of the actions is that of the events.
std::optional<UserAction> ScreenUser::NextAction() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) Handle(event);
  RefreshCursor();
  if (actions_.empty()) return std::nullopt;
  UserAction action = std::move(actions_.front());
  actions_.pop_front();
  return action;
}

// Returns at once if actions are waiting, and otherwise after one event or the time limit,
// whichever comes first. It may thus return with nothing queued, and before a wait of more than a
// minute is over. The cursor is brought up to date first, since nothing redraws it during the
// sleep.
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
      HandleMotion(event.motion.x, event.motion.y);
      return ReleaseLostButtons();
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const Kind kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::kPress : Kind::kRelease;
      UserAction action = Mouse(kind, mouse_);  // the event's place may be from before a move
      action.button = ButtonOf(event.button.button);
      // Buttons beyond the three known ones are dropped before they reach heldButtons_, so
      // ReleaseLostButtons never has to release one.
      if (action.button < 0) return;
      const unsigned button = SDL_BUTTON(event.button.button);
      heldButtons_ = kind == Kind::kPress ? heldButtons_ | button : heldButtons_ & ~button;
      actions_.push_back(action);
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
    case SDL_KEYMAPCHANGED:
      // The new layout may use the right Alt key as a plain Alt; HandleText finds out anew.
      hasAltGr_ = false;
      return;
    case SDL_TEXTINPUT:
      return HandleText(event.text.text);
    case SDL_QUIT:
      // The foremost window that isn't disabled by another.
      for (const TopLevelWindow& window : VisibleWindows()) {
        // Ends at the first window that takes the request, so that one click on the frame closes
        // one window at most.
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
    case SDL_WINDOWEVENT_MOVED: {  // perhaps beneath a mouse that rests
      int x = 0;
      int y = 0;
      SDL_GetGlobalMouseState(&x, &y);
      // The mouse is known in the screen's coordinates here; taking off the window's new corner
      // gives its place inside the window.
      if (mouseInside_) HandleMotion(x - event.data1, y - event.data2);
      return;
    }
    case SDL_WINDOWEVENT_ENTER:
    case SDL_WINDOWEVENT_LEAVE:
      mouseInside_ = event.event == SDL_WINDOWEVENT_ENTER;
      // Entering needs no action of its own, as the motion that follows tells the place.
      if (mouseInside_) return;
      action.kind = Kind::kMouseLeft;
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      action.kind = Kind::kFocusGained;
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      action.kind = Kind::kFocusLost;
      heldButtons_ = 0;  // the desktop forgets them, too
      break;
    default:
      return;
  }
  actions_.push_back(action);
}

void ScreenUser::HandleMotion(int x, int y) {
  // Rounds down on both sides of zero. At scale 2, 3 becomes 1 and -1 becomes (-1 - 2 + 1) / 2 =
  // -1; plain division would make it 0 and put a mouse beyond the edge inside the window.
  const auto scaled = [this](int at) { return (at < 0 ? at - scale_ + 1 : at) / scale_; };
  MoveTo({scaled(x), scaled(y)});
}

// Only the last of several moves counts while the program is busy.
void ScreenUser::MoveTo(POINT position) {
  mouseInside_ = true;
  // While it is dragged beyond the window, nothing of the program's own cursor shows.
  const bool isOutside = !Holds(GetMonitors().front().bounds, position);
  SDL_ShowCursor(isOutside ? SDL_ENABLE : SDL_DISABLE);
  if (position.x == mouse_.x && position.y == mouse_.y) return;
  mouse_ = position;
  // Merges only with a move at the very end of the queue. An earlier one has a press or key after
  // it, which must still find the mouse where it was.
  if (!actions_.empty() && actions_.back().kind == Kind::kMove) {
    actions_.back().position = position;
  } else {
    actions_.push_back(Mouse(Kind::kMove, position));
  }
}

// Those whose release went elsewhere. One that is still on its way is none of them.
void ScreenUser::ReleaseLostButtons() {
  // While more motion is queued the question can wait: the last of these events asks it again.
  if (heldButtons_ == 0 || SDL_HasEvent(SDL_MOUSEMOTION)) return;
  // With left and right held, the bits are 1 and 4. If SDL finds only the right one down now, 5 &
  // ~4 leaves 1, and the left button is released below.
  const unsigned lost = heldButtons_ & ~SDL_GetGlobalMouseState(nullptr, nullptr);
  // Collects what has arrived by now, so that a release still on its way is seen in the queue and
  // not sent twice.
  SDL_PumpEvents();
  if (lost == 0 || SDL_HasEvent(SDL_MOUSEBUTTONUP)) return;
  heldButtons_ &= ~lost;
  for (const int button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT}) {
    if (!(lost & SDL_BUTTON(button))) continue;
    actions_.push_back(Mouse(Kind::kRelease, mouse_));
    actions_.back().button = ButtonOf(button);
  }
}

void ScreenUser::HandleKey(const SDL_KeyboardEvent& event) {
  const Key key = KeyOf(event.keysym);
  // Once the right Alt key is known to be AltGr, its own presses and releases are kept from the
  // program, which would take them for Alt.
  if (key.virtualKey == 0 || (hasAltGr_ && event.keysym.sym == SDLK_RALT)) return;
  UserAction action;
  action.kind = event.type == SDL_KEYDOWN ? Kind::kKeyDown : Kind::kKeyUp;
  action.virtualKey = key.virtualKey;
  action.extended = key.extended;
  if (event.type == SDL_KEYDOWN) {
    // Kept for HandleText, whose event brings the text but not the key.
    lastKeyCode_ = event.keysym.sym;
    const SDL_Keymod held = static_cast<SDL_Keymod>(event.keysym.mod);
    const std::u16string text =
        TextOfKey(key.virtualKey, held & KMOD_SHIFT, held & KMOD_CTRL, held & KMOD_LALT);
    // Printable text comes as an event of its own, right after the key's.
    const bool printable = !text.empty() && text[0] >= u' ' && !(held & (KMOD_CTRL | KMOD_LALT));
    // A printable key goes out with its text empty, which is the sign for HandleText to fill it
    // in. With Ctrl or left Alt held the text is set here, and HandleText ignores SDL's, so it
    // never counts twice.
    if (!printable) action.text = text;
  }
  actions_.push_back(std::move(action));
}

void ScreenUser::HandleText(const std::string& text) {
  if (SDL_GetModState() & (KMOD_CTRL | KMOD_LALT)) return;  // it came with the key
  const std::u16string wide = ToUtf16(text);
  // An empty text on the last key press means that this text belongs to it. Anything else, such as
  // text from an input method, is sent below as a press and release without a key.
  if (!actions_.empty() && actions_.back().kind == Kind::kKeyDown && actions_.back().text.empty()) {
    if (!IsTypedWithAltGr(wide, lastKeyCode_, actions_.back().virtualKey)) {
      actions_.back().text = wide;
      return;
    }
    // The press would look like a shortcut with Alt, so the character alone replaces it. The first
    // time, the right Alt key has already been reported as pressed and is let go here; later
    // HandleKey no longer reports it.
    actions_.pop_back();
    if (!std::exchange(hasAltGr_, true)) {
      actions_.push_back({.kind = Kind::kKeyUp, .virtualKey = VK_MENU, .extended = true});
    }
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

// Most of the screen, with some of it left around the window's frame.
SIZE ScreenUser::GetFirstSize() const {
  // A usable 1920 by 1080 at scale 1 gives 1680, as 1728 is above the limit, by 972.
  const SDL_Rect usable = UsableScreen(window_ ? SDL_GetWindowDisplayIndex(window_) : 0);
  return {std::min(usable.w * 9 / 10, kLargestAtFirst.cx * scale_),
          std::min(usable.h * 9 / 10, kLargestAtFirst.cy * scale_)};
}

// Takes the size in the screen's pixels, not the desktop's. The desktop follows at once through
// Resize and doesn't wait for SDL's event.
void ScreenUser::SetSize(SIZE size, bool sizable) {
  SDL_SetWindowResizable(window_, sizable ? SDL_TRUE : SDL_FALSE);
  SDL_SetWindowSize(window_, size.cx, size.cy);
  SDL_SetWindowPosition(window_, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  Resize();
}

// What is left of the last pixel shows it too.
void ScreenUser::Resize() {
  int width = 0;
  int height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  // A window without an area leaves the desktop at its former size.
  if (width <= 0 || height <= 0) return;
  // Rounds up: 1001 pixels at scale 2 make a desktop 501 wide.
  SetMonitorSize((width + scale_ - 1) / scale_, (height + scale_ - 1) / scale_);
}

void ScreenUser::Repaint() {
  const Raster& desktop = ComposeDesktop();
  Show(desktop, Region(RECT{0, 0, desktop.width, desktop.height}));
}

void ScreenUser::Show(const Raster& desktop, const Region& changed) {
  if (!std::exchange(isOpen_, true)) SDL_ShowWindow(window_);
  for (const pixman_box32_t& box : changed.Boxes()) {
    Copy(desktop, {box.x1, box.y1}, {box.x1, box.y1, box.x2, box.y2});
  }
  // The boxes may have covered the cursor, so it is drawn again after them and before the flush,
  // and the screen never shows the state between.
  DrawCursor();
  Flush();
}

void ScreenUser::Copy(const Raster& source, POINT sourceCorner, const RECT& target) {
  if (scale_ == 1) {
    CopyPixels(source, sourceCorner, target);
  } else {
    Enlarge(source, sourceCorner, target);
  }
}

// A strip at a time, which is still in the processor's cache when it is copied.
void ScreenUser::Enlarge(const Raster& source, POINT sourceCorner, const RECT& target) {
  constexpr LONG kStrip = 16;
  const POINT shift{target.left - sourceCorner.x, target.top - sourceCorner.y};
  // Rows are read straight from the source below, so the target is first cut to what the source
  // has. The shift leads from the source's coordinates to the target's.
  const RECT area = IntersectionOf(target, Moved({0, 0, source.width, source.height}, shift));
  if (IsEmpty(area)) return;
  const int width = area.right - area.left;
  Raster strip{width * scale_, 0, {}};
  for (LONG top = area.top; top < area.bottom; top += kStrip) {
    const LONG bottom = std::min(top + kStrip, area.bottom);
    // At scale 2, an area 100 wide and 40 high goes in strips of 16, 16 and 8 rows, which become
    // 200 by 32, 32 and 16 pixels.
    strip.height = (bottom - top) * scale_;
    strip.pixels.resize(static_cast<std::size_t>(strip.width) * strip.height);
    for (LONG y = top; y < bottom; ++y) {
      const std::uint32_t* from = source.Row(y - shift.y) + area.left - shift.x;
      std::uint32_t* to = strip.Row((y - top) * scale_);
      for (int x = 0; x < width; ++x) std::fill_n(to + x * scale_, scale_, from[x]);
      // Each row is widened once and then copied for the scale_ - 1 rows below it.
      for (int i = 1; i < scale_; ++i) std::copy_n(to, strip.width, to + i * strip.width);
    }
    CopyPixels(strip, {0, 0},
               {area.left * scale_, top * scale_, area.right * scale_, bottom * scale_});
  }
}

// `target` is in the screen's pixels.
void ScreenUser::CopyPixels(const Raster& source, POINT sourceCorner, const RECT& target) {
  // Asked for every time, because SDL's surface becomes invalid when the window changes its size.
  SDL_Surface* screen = SDL_GetWindowSurface(window_);
  if (!screen || source.pixels.empty()) return;
  // Only wraps the source's pixels: nothing is copied, and freeing the surface leaves them alone.
  // The blit merely reads them, which is why the const may be cast away. The format has no alpha,
  // so they replace what was there.
  SDL_Surface* pixels = SDL_CreateRGBSurfaceWithFormatFrom(
      const_cast<std::uint32_t*>(source.pixels.data()), source.width, source.height, 32,
      source.width * 4, SDL_PIXELFORMAT_RGB888);
  if (!pixels) return;
  SDL_Rect from{sourceCorner.x, sourceCorner.y, target.right - target.left,
                target.bottom - target.top};
  SDL_Rect to{target.left, target.top, from.w, from.h};
  SDL_BlitSurface(pixels, &from, screen, &to);
  SDL_FreeSurface(pixels);
  // SDL has cut `to` to what it really drew, so nothing outside the window is noted, and nothing
  // at all if the two don't meet.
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
  // A cursor that is hidden and stays so needs no drawing, however far the mouse has moved.
  if (cursor == shownCursor_ && !(cursor && moved)) return;
  DrawCursor();
  Flush();
}

// Only draws: the callers flush afterwards, so the old cursor goes and the new one comes in a
// single update. The cursor is painted on a patch and never into the desktop, which can therefore
// restore what lay beneath.
void ScreenUser::DrawCursor() {
  const Raster& desktop = ComposeDesktop();
  Copy(desktop, {cursorRect_.left, cursorRect_.top}, cursorRect_);  // where it was before
  shownCursor_ = mouseInside_ ? PresentCursor() : nullptr;
  shownPosition_ = mouse_;
  // Emptied before the early return, so that a hidden cursor leaves nothing to restore the next
  // time.
  cursorRect_ = {};
  ICONINFO info{};
  if (!shownCursor_ || !GetIconInfo(shownCursor_, &info)) return;
  BITMAP bitmap{};
  GetObjectW(info.hbmMask, sizeof bitmap, &bitmap);
  // Without a colour bitmap the mask holds two pictures, one above the other: 32 by 64 means a
  // cursor 32 high.
  const int height = info.hbmColor ? bitmap.bmHeight : bitmap.bmHeight / 2;
  // GetIconInfo makes both bitmaps anew for the caller, who has to delete them.
  DeleteObject(info.hbmMask);
  if (info.hbmColor) DeleteObject(info.hbmColor);

  // What lies under the cursor, for it to be drawn over.
  const POINT corner{mouse_.x - static_cast<LONG>(info.xHotspot),
                     mouse_.y - static_cast<LONG>(info.yHotspot)};
  Raster patch{bitmap.bmWidth, height, {}};
  patch.pixels.resize(static_cast<std::size_t>(patch.width) * patch.height);
  // Leaves out what lies beyond the desktop. With the mouse at 3 and the hotspot at 8 the corner
  // is -5, and copying starts at the patch's column 5.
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
  // A small screen's whole width is used rather than that anything is cut off at the side.
  const int screen = UsableScreen(SDL_GetWindowDisplayIndex(window_)).w;
  // A program that needs 900 at scale 2 asks for 1800; on a screen 1600 wide it gets 1600.
  const int least = std::clamp<int>(smallest.cx * scale_, 1, std::max(screen, 1));
  SIZE size = GetFirstSize();
  size.cx = std::max<LONG>(size.cx, least);
  int width = 0;
  SDL_GetWindowSize(window_, &width, nullptr);
  // A window that FitTo has fixed becomes sizable again, and one that is too narrow grows.
  // Otherwise the size that the user has chosen stays. The exchange comes first in the condition
  // so that fitted_ is cleared in any case.
  if (std::exchange(fitted_, {}).cx > 0 || width < least) SetSize(size, true);
  // No higher than it is at first, or it would grow out of a small screen.
  SDL_SetWindowMinimumSize(window_, least,
                           std::clamp<int>(smallest.cy * scale_, 1, std::max<int>(size.cy, 1)));
}

void ScreenUser::FitTo(SIZE window) {
  // Repeated calls with the same size must not centre the window again after the user has moved
  // it.
  if (window.cx == fitted_.cx && window.cy == fitted_.cy) return;
  fitted_ = window;
  SetSize({window.cx * scale_, window.cy * scale_}, false);
}

// Always returns a text, an empty one if SDL has none. SDL allocates it, so SDL_free has to
// release it after the conversion.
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
