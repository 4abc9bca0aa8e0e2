/*
 * Puts the windows' own surfaces together into one picture of the desktop and shows the user what
 * has changed. Drawing and DamageDesktop only mark areas. Compose then redraws these from front to
 * back and adds them to `changed`, which waits there until ShowDesktop hands it over. Damage is
 * kept in screen coordinates while the surface starts at 0, 0, so DesktopOrigin lies between the
 * two. The other functions list, picture and close windows for callers such as a script.
 */
#include "platform/Desktop.h"

#include <algorithm>
#include <utility>

#include "platform/User.h"
#include "platform/drawing/DrawingObjects.h"
#include "platform/windows/Activation.h"
#include "platform/windows/MessageQueue.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Painting.h"
#include "platform/windows/WindowClasses.h"
#include "platform/windows/WindowPlace.h"
#include "platform/windows/WindowTree.h"

namespace Platform {
namespace {

struct Composition {
  Raster surface;
  Region damage;          // screen coordinates; not yet on the surface
  Region changed;         // surface pixels; not yet shown to the user
  User* user = nullptr;   // who has seen all but `changed`
  HWND titled = nullptr;  // the window that he knows to fill the desktop
  std::u16string title;
};

Composition& TheComposition() {
  // Never destroyed, so windows that go away late in the program can still report damage.
  static Composition& composition = *new Composition;
  return composition;
}

// Whatever the window and its children have drawn since the last time.
void CollectDrawing(const Window& window, Region& damage) {
  for (HDC context : {window.context, window.frameContext}) {
    if (context) damage.Unite(Region(TakeDrawnBounds(context)));
  }
  // The children's bounds are added without a shift: they too count from the corner of the
  // top-level window's surface.
  for (const Window* child : window.children) CollectDrawing(*child, damage);
}

// `fromCorner` is where the source's top left pixel lies in the target: with 100, 50 the target's
// pixel 105, 52 comes from column 5 of row 2. Nothing is clipped here, so `area` must lie within
// both rasters.
void CopyPixels(const Raster& from, POINT fromCorner, Raster& to, const Region& area) {
  for (const pixman_box32_t& box : area.Boxes()) {
    for (int y = box.y1; y < box.y2; ++y) {
      std::copy_n(from.Row(y - fromCorner.y) + box.x1 - fromCorner.x, box.x2 - box.x1,
                  to.Row(y) + box.x1);
    }
  }
}

void FillPixels(Raster& surface, const Region& area, std::uint32_t pixel) {
  for (const pixman_box32_t& box : area.Boxes()) {
    for (int y = box.y1; y < box.y2; ++y) {
      std::fill_n(surface.Row(y) + box.x1, box.x2 - box.x1, pixel);
    }
  }
}

void FitToMonitors(Composition& composition) {
  const RECT bounds = DesktopBounds();
  Raster& surface = composition.surface;
  const int width = bounds.right - bounds.left;
  const int height = bounds.bottom - bounds.top;
  if (surface.width == width && surface.height == height) return;
  surface = {width, height, {}};
  surface.pixels.resize(static_cast<std::size_t>(width) * height);
  // The new surface is blank, so everything has to be drawn again.
  composition.damage = Region(bounds);
}

void Compose(Composition& composition) {
  FitToMonitors(composition);
  Raster& surface = composition.surface;
  const POINT origin = DesktopOrigin();
  const RECT whole{0, 0, surface.width, surface.height};
  // Takes the damage away and turns it into surface pixels. With an origin of -1920 the screen's x
  // of -1900 becomes 20.
  Region damage = std::exchange(composition.damage, Region()).Offset(-origin.x, -origin.y);
  damage.Intersect(Region(whole));

  // What no window further in front has claimed yet. It shrinks with each window, so every pixel
  // is drawn at most once.
  Region uncovered(whole);
  for (Window* window : RootWindow().children) {
    if (!(window->style & WS_VISIBLE)) continue;
    const POINT corner{window->frame.left - origin.x, window->frame.top - origin.y};
    Region area;
    CollectDrawing(*window, area);
    // Fresh drawing counts from the window's corner and is shifted; the damage is in place
    // already. What lies behind other windows falls out.
    area.Offset(corner.x, corner.y).Unite(damage).Intersect(uncovered);
    Region frame(Moved({0, 0, window->surface.width, window->surface.height}, corner));
    // A shaped window hides only what its outline covers.
    if (window->shape) frame.Intersect(OutlineOf(*window).Offset(-origin.x, -origin.y));
    area.Intersect(frame);
    CopyPixels(window->surface, corner, surface, area);
    composition.changed.Unite(area);
    // The whole frame goes and not just the part redrawn, or windows behind would be copied over
    // this one.
    uncovered.Subtract(frame);
  }
  // Damage that no window covers shows the background.
  damage.Intersect(uncovered);
  FillPixels(surface, damage, PixelOf(GetSysColor(COLOR_BACKGROUND)));
  composition.changed.Unite(damage);
}

// Tells who sees the desktop in a window of his own what that one stands for.
void Entitle(Composition& composition, User& user) {
  std::vector<Window*> shown;
  std::ranges::copy_if(RootWindow().children, std::back_inserter(shown),
                       [](const Window* window) { return IsShown(*window); });
  const auto found = std::ranges::find_if(shown, [](const Window* w) { return FillsDesktop(*w); });
  if (found == shown.end()) {
    // Forgotten, so that a window which fills the desktop later is announced again, even if it is
    // the same one.
    composition.titled = nullptr;
    if (shown.size() == 1) user.FitTo({shown[0]->Width(), shown[0]->Height()});
    return;
  }
  Window& window = **found;
  // Called at each showing, but the user hears only of another window or a new title.
  if (composition.titled == window.handle && composition.title == window.title) return;
  composition.titled = window.handle;
  composition.title = window.title;
  const MINMAXINFO limits = LimitsOf(window);
  user.Entitle(composition.title, {limits.ptMinTrackSize.x, limits.ptMinTrackSize.y});
}

}  // namespace

void DamageDesktop(const Region& screenArea) { TheComposition().damage.Unite(screenArea); }
void DamageDesktop(const RECT& screenArea) { DamageDesktop(Region(screenArea)); }

// Leaves `changed` as it is, so taking a picture doesn't keep anything from the user.
const Raster& ComposeDesktop() {
  Composition& composition = TheComposition();
  Compose(composition);
  return composition.surface;
}

void ShowDesktop() {
  Composition& composition = TheComposition();
  User* user = GetUser();
  if (!user) return;
  Entitle(composition, *user);
  Compose(composition);
  if (std::exchange(composition.user, user) != user) {
    // A new user has seen nothing yet and gets the whole surface.
    composition.changed = Region(RECT{0, 0, composition.surface.width, composition.surface.height});
  }
  const Region changed = std::exchange(composition.changed, Region());
  if (!changed.IsEmpty()) user->Show(composition.surface, changed);
}

// From front to back, by WS_VISIBLE alone. Both rectangles are in screen coordinates.
std::vector<TopLevelWindow> VisibleWindows() {
  std::vector<TopLevelWindow> found;
  for (const Window* window : RootWindow().children) {
    if (!(window->style & WS_VISIBLE)) continue;
    const POINT corner = ClientCorner(*window);
    found.push_back({window->handle, window->title, ScreenFrame(*window),
                     Moved(ClientRegion(*window).Bounds(), corner)});
  }
  return found;
}

Raster ClientPicture(HWND handle) {
  Window* window = FindWindowOf(handle);
  // The raster without pixels tells the caller that there is nothing to see.
  if (!window || !window->parent || !IsShown(*window)) return {};
  const Window& top = TopLevelOf(*window);
  const POINT client = ClientCorner(*window);
  const POINT corner{client.x - top.frame.left, client.y - top.frame.top};
  Raster picture{
      window->client.right - window->client.left, window->client.bottom - window->client.top, {}};
  picture.pixels.resize(static_cast<std::size_t>(picture.width) * picture.height);
  // The window's surface as seen from the picture: with the client area 8, 30 inside the frame it
  // starts at -8, -30. Intersecting with it keeps the copy within both. Windows in front don't
  // show, since the pixels come from the window's own surface.
  const RECT surface = Moved({0, 0, top.surface.width, top.surface.height}, {-corner.x, -corner.y});
  Region area(RECT{0, 0, picture.width, picture.height});
  CopyPixels(top.surface, {surface.left, surface.top}, picture, area.Intersect(Region(surface)));
  return picture;
}

// Only posts the request, so true doesn't mean that the window has closed or will.
bool RequestClose(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window && IsUsable(*window) && PostMessageW(handle, WM_CLOSE, 0, 0);
}

void ResetDesktop() {
  // Comes first, while messages, activation and classes are still there for the windows' last
  // handlers.
  for (HWND handle : HandlesOf(RootWindow().children)) DestroyWindow(handle);
  ResetMessages();
  ResetActivation();
  ResetClasses();
  ResetMonitors();
  FreeBuriedWindows();
  // Forgets the user as well, so the next showing starts with the whole surface.
  TheComposition() = {};
}

}  // namespace Platform

BOOL GdiFlush() {
  Platform::ShowDesktop();
  return TRUE;
}
