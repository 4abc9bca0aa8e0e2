/*
 * Decides which pixels each window may draw on and which parts still need painting. All windows
 * below one top-level window share its surface; a window's contexts are aimed at that surface and
 * clipped to what is visible. Invalidating adds to a window's update region, the message queue
 * finds such windows through FindWindowToPaint, and BeginPaint takes the region and confines
 * drawing to it until EndPaint. Regions are kept in client coordinates and shifted by
 * SurfaceCorner for clipping. After windows move, change shape or are shown, AimContexts must run
 * again, or contexts keep their old clip.
 */
#include "platform/windows/Painting.h"

#include <algorithm>
#include <utility>

#include "platform/Drawing.h"
#include "platform/drawing/DrawingObjects.h"
#include "platform/system/Failure.h"

namespace Platform {
namespace {

constexpr UINT kEverything = RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN;

POINT Negative(POINT point) { return {-point.x, -point.y}; }

// The corner of a window's client area on its top-level window's surface.
POINT SurfaceCorner(Window& window) {
  const POINT client = ClientCorner(window);
  const POINT surface = ScreenCorner(TopLevelOf(window));
  // Both corners are in screen coordinates: a client area at (130, 150) in a top-level window at
  // (100, 100) starts at (30, 50) on the surface.
  return {client.x - surface.x, client.y - surface.y};
}

Region OutlineFrom(const Window& window, POINT parentCorner) {
  return OutlineOf(window).Offset(parentCorner.x, parentCorner.y);
}

// Leaves of `area` what no sibling in front, no shape and no ancestor's edge hides. In surface
// pixels.
void ClipToSurroundings(Window& window, Region& area) {
  // Climbs to the top-level window and cuts at every level. It stops there because each top-level
  // window has a surface of its own, so others in front take nothing from it.
  for (Window* at = &window; !at->IsTopLevel(); at = at->parent) {
    Window& parent = *at->parent;
    const POINT corner = SurfaceCorner(parent);
    area.Intersect(Region(Moved(ClientRegion(parent).Bounds(), corner)));
    if (at->shape) area.Intersect(OutlineFrom(*at, corner));
    for (const Window* sibling : parent.children) {
      // Children are listed front to back, so whatever follows the window itself lies behind it.
      if (sibling == at) break;
      if (sibling->style & WS_VISIBLE) area.Subtract(OutlineFrom(*sibling, corner));
    }
  }
}

// In surface pixels and without the visible children, so a parent never draws over them. Empty for
// the root, which has no parent, and for hidden windows.
Region VisibleClient(Window& window) {
  if (!window.parent || !IsShown(window)) return {};
  const POINT corner = SurfaceCorner(window);
  Region area = ClientRegion(window).Offset(corner.x, corner.y);
  for (const Window* child : window.children) {
    if (child->style & WS_VISIBLE) area.Subtract(OutlineFrom(*child, corner));
  }
  ClipToSurroundings(window, area);
  return area;
}

Region VisibleFrame(Window& window) {
  if (!window.parent || !IsShown(window)) return {};
  const POINT corner = SurfaceCorner(window);
  // `client` is measured from the window's own corner. With a client area 4 right and 28 down, at
  // (30, 50) on the surface, the frame starts at (26, 22).
  const POINT frame{corner.x - window.client.left, corner.y - window.client.top};
  Region area(Moved({0, 0, window.Width(), window.Height()}, frame));
  area.Subtract(Region(Moved(window.client, frame)));
  ClipToSurroundings(window, area);
  return area;
}

// Points the existing contexts at the right surface, origin and clip, so a handle the program has
// kept follows its window. A hidden or dead window gets no surface and an empty clip.
void Aim(Window& window) {
  if (!window.context && !window.frameContext) return;
  Window& top = TopLevelOf(window);
  const bool shown = window.alive && window.parent && IsShown(window);
  Raster* surface = shown ? &top.surface : nullptr;
  const POINT corner = shown ? SurfaceCorner(window) : POINT{};
  if (window.context) {
    Region area = VisibleClient(window);
    if (window.painting) {
      // Between BeginPaint and EndPaint only the part being painted may be drawn on.
      area.Intersect(Region(window.paintClip).Offset(corner.x, corner.y));
    }
    AimWindowContext(window.context, surface, corner, area);
  }
  if (window.frameContext) {
    const POINT frame{corner.x - window.client.left, corner.y - window.client.top};
    AimWindowContext(window.frameContext, surface, frame, VisibleFrame(window));
  }
}

HDC ContextOf(Window& window) {
  if (!window.context) {
    window.context = CreateWindowContext();
    Aim(window);
  } else if (window.contextHolders == 0 &&
             !(window.windowClass && window.windowClass->info.style & CS_OWNDC)) {
    ResetWindowContext(window.context);
  }
  return window.context;
}

void BeginDrawingIn(Window& window, const Region& clientArea) {
  window.painting = true;
  window.paintClip = clientArea;
  Aim(window);
}

void EndDrawing(Window& window) {
  window.painting = false;
  Aim(window);
}

// True when the window has wiped its background.
bool EraseBackground(Window& window, HDC context) {
  // Erasing is no longer pending once asked for. If the window declines, the caller decides:
  // EraseNow marks it again, BeginPaint reports it in fErase.
  window.eraseUpdate = false;
  return SendMessageW(window.handle, WM_ERASEBKGND, reinterpret_cast<WPARAM>(context), 0) != 0;
}

void EraseNow(Window& window) {
  if (!window.eraseUpdate || window.update.IsEmpty()) return;
  const HDC context = ContextOf(window);
  // Counts as a holder, so a GetDC in the handler does not reset the context in use.
  ++window.contextHolders;
  BeginDrawingIn(window, window.update);
  window.eraseUpdate = !EraseBackground(window, context);
  --window.contextHolders;
  EndDrawing(window);
}

// Sends WM_PAINT directly instead of waiting for the queue, parent before children. Each child is
// looked up anew, since painting another may have destroyed it.
void PaintNow(Window& window, bool withChildren) {
  if (!window.update.IsEmpty()) SendMessageW(window.handle, WM_PAINT, 0, 0);
  if (!withChildren) return;
  for (HWND child : HandlesOf(window.children)) {
    if (Window* alive = FindWindowOf(child)) PaintNow(*alive, true);
  }
}

void Validate(Window& window, const Region& clientArea) {
  window.update.Subtract(clientArea);
  // The erase mark stays as long as any part is still to be painted.
  if (window.update.IsEmpty()) window.eraseUpdate = false;
}

bool HasFrame(const Window& window) {
  return window.client.left || window.client.top || window.client.right != window.Width() ||
         window.client.bottom != window.Height();
}

// Parents come before their children, and front children before those behind.
HWND FindToPaint(Window& window) {
  if (!window.update.IsEmpty()) return window.handle;
  for (Window* child : window.children) {
    if (const HWND found = FindToPaint(*child)) return found;
  }
  return nullptr;
}

void Redraw(Window& window, const Region& clientArea, UINT flags);

void RedrawChildren(Window& window, const Region& clientArea, UINT flags) {
  for (HWND handle : HandlesOf(window.children)) {
    Window* child = FindWindowOf(handle);
    if (!child || Region(child->frame).Intersect(clientArea).IsEmpty()) continue;
    const int dx = child->frame.left + child->client.left;
    const int dy = child->frame.top + child->client.top;
    // Shifts the area into the child's client coordinates: for a child at 50 with a border of 2, x
    // = 60 becomes 8.
    Redraw(*child, Region(clientArea).Offset(-dx, -dy), flags);
  }
}

// Invalidating wins when both flags are given, and the frame is drawn only along with it.
// Coordinates are the window's own client coordinates.
void Redraw(Window& window, const Region& clientArea, UINT flags) {
  if (flags & RDW_INVALIDATE) {
    Invalidate(window, clientArea, flags & RDW_ERASE);
    if (flags & RDW_FRAME) DrawFrameNow(window);
  } else if (flags & RDW_VALIDATE) {
    Validate(window, clientArea);
  }
  if (flags & RDW_ALLCHILDREN) RedrawChildren(window, clientArea, flags);
}

}  // namespace

void AimContexts(Window& window) {
  Aim(window);
  for (Window* child : window.children) AimContexts(*child);
}

// A hidden window's surface shrinks to nothing. Otherwise the pixels both sizes share are kept
// from the top left corner, and new ones start in the button face colour.
void FitSurface(Window& window) {
  Raster& surface = window.surface;
  const int width = window.style & WS_VISIBLE ? window.Width() : 0;
  const int height = window.style & WS_VISIBLE ? window.Height() : 0;
  if (surface.width == width && surface.height == height) return;
  Raster fitted{width, height, {}};
  fitted.pixels.assign(static_cast<std::size_t>(width) * height,
                       PixelOf(GetSysColor(COLOR_BTNFACE)));
  for (int y = 0; y < std::min(height, surface.height); ++y) {
    std::copy_n(surface.Row(y), std::min(width, surface.width), fitted.Row(y));
  }
  surface = std::move(fitted);
}

Region ClientRegion(const Window& window) {
  // Monitors may lie left of and above the main one, whose corner is (0, 0).
  if (!window.parent) return Region(RECT{-0x8000, -0x8000, 0x8000, 0x8000});
  return Region(RECT{0, 0, window.client.right - window.client.left,
                     window.client.bottom - window.client.top});
}

void Invalidate(Window& window, const Region& clientArea, bool erase) {
  if (!window.parent || !IsShown(window)) return;
  const POINT corner = Negative(SurfaceCorner(window));
  // Brings the visible part from surface pixels back to client coordinates. Only that part is
  // recorded, so covered or hidden places never cause a WM_PAINT.
  Region area = VisibleClient(window).Offset(corner.x, corner.y);
  area.Intersect(clientArea);
  if (area.IsEmpty()) return;
  window.update.Unite(area);
  // Once set, the mark survives later calls that ask for no erasing.
  window.eraseUpdate |= erase;
}

void InvalidateWithChildren(Window& window, const Region& clientArea) {
  Invalidate(window, clientArea, true);
  RedrawChildren(window, clientArea, kEverything);
}

void RepaintAll(Window& window) { Redraw(window, ClientRegion(window), kEverything); }

void DrawFrameNow(Window& window) {
  // A wParam of 1 asks for the whole frame.
  if (IsShown(window) && HasFrame(window)) SendMessageW(window.handle, WM_NCPAINT, 1, 0);
}

void ForgetUpdates(Window& window) {
  window.update = Region();
  window.eraseUpdate = false;
  for (Window* child : window.children) ForgetUpdates(*child);
}

HWND FindWindowToPaint(HWND within) {
  Window* window = within ? FindWindowOf(within) : &RootWindow();
  return window ? FindToPaint(*window) : nullptr;
}

}  // namespace Platform

using namespace Platform;

HDC GetDC(HWND handle) {
  Window* window = handle ? FindWindowOf(handle) : &RootWindow();
  if (!window) return nullptr;
  const HDC context = ContextOf(*window);
  ++window->contextHolders;
  return context;
}

HDC GetWindowDC(HWND handle) {
  Window* window = FindWindowOf(handle);
  if (!window) return nullptr;
  if (!window->frameContext) {
    window->frameContext = CreateWindowContext();
    Aim(*window);
  }
  return window->frameContext;
}

int ReleaseDC(HWND handle, HDC context) {
  Window* window = handle ? FindWindowOf(handle) : &RootWindow();
  if (!window) return 0;
  // Only the client context counts its holders; the frame context is simply kept.
  if (context == window->context && window->contextHolders > 0) --window->contextHolders;
  return 1;
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint) {
  Window* window = FindWindowOf(handle);
  if (!window || !paint) return nullptr;
  *paint = {};
  paint->hdc = GetDC(handle);
  // Takes the region before any drawing, so whatever is invalidated during painting collects in a
  // new one and brings another WM_PAINT.
  const Region area = std::exchange(window->update, Region());
  paint->rcPaint = area.Bounds();
  BeginDrawingIn(*window, area);
  // Comes after the clip is set, so only the part to be painted is wiped. fErase then tells the
  // program whether it must still wipe the background itself.
  if (window->eraseUpdate) paint->fErase = !EraseBackground(*window, paint->hdc);
  return paint->hdc;
}

BOOL EndPaint(HWND handle, const PAINTSTRUCT* paint) {
  Window* window = FindWindowOf(handle);
  if (!window || !paint) return FALSE;
  EndDrawing(*window);
  ReleaseDC(handle, paint->hdc);
  return TRUE;
}

int GetUpdateRgn(HWND handle, HRGN region, BOOL erase) {
  Window* window = FindWindowOf(handle);
  if (!window || !region) return ERROR;
  // Erasing leaves the update region as it is, so the answer below still covers what needs
  // painting.
  if (erase) EraseNow(*window);
  RegionOf(region) = window->update;
  return KindOf(window->update);
}

BOOL GetUpdateRect(HWND handle, RECT* rect, BOOL erase) {
  Window* window = FindWindowOf(handle);
  if (!window) return FALSE;
  if (erase) EraseNow(*window);
  if (rect) *rect = window->update.Bounds();
  return !window->update.IsEmpty();
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase) {
  return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL InvalidateRgn(HWND window, HRGN region, BOOL erase) {
  return RedrawWindow(window, nullptr, region, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL ValidateRect(HWND window, const RECT* rect) {
  return RedrawWindow(window, rect, nullptr, RDW_VALIDATE | RDW_NOCHILDREN);
}

BOOL ValidateRgn(HWND window, HRGN region) {
  return RedrawWindow(window, nullptr, region, RDW_VALIDATE | RDW_NOCHILDREN);
}

BOOL UpdateWindow(HWND window) { return RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW); }

BOOL RedrawWindow(HWND handle, const RECT* rect, HRGN region, UINT flags) {
  Window* window = handle ? FindWindowOf(handle) : &RootWindow();
  if (!window) return FALSE;
  // The root cannot be invalidated itself, so the request goes to the windows on it.
  if (!window->parent) flags |= RDW_ALLCHILDREN;
  // A region takes precedence over a rectangle; with neither, the whole client area is meant.
  const Region area = region ? RegionOf(region) : rect ? Region(*rect) : ClientRegion(*window);
  Redraw(*window, area, flags);
  if (flags & RDW_ERASENOW) EraseNow(*window);
  if (flags & RDW_UPDATENOW) PaintNow(*window, !(flags & RDW_NOCHILDREN));
  return TRUE;
}

BOOL ScrollDC(HDC context, int dx, int dy, const RECT* scroll, const RECT* clip, HRGN update,
              RECT* updateRect) {
  if (!context) return Fail(ERROR_INVALID_HANDLE);
  const Region bare = ScrollPixels(context, dx, dy, scroll, clip);
  if (update) RegionOf(update) = bare;
  if (updateRect) {
    // The rectangle is reported relative to the context's window origin, while the region above
    // stays unshifted.
    POINT origin{};
    GetWindowOrgEx(context, &origin);
    *updateRect = Moved(bare.Bounds(), origin);
  }
  return TRUE;
}

int SetWindowRgn(HWND handle, HRGN region, BOOL redraw) {
  Window* window = FindWindowOf(handle);
  if (!window || !window->parent) return FALSE;
  const Region before = OutlineOf(*window);
  window->shape.reset();
  if (region) window->shape = RegionOf(region);
  // The window keeps a copy and the passed region is deleted, so the caller must not use it after
  // this call.
  DeleteObject(region);
  const Region now = OutlineOf(*window);
  if (now == before || !IsShown(*window)) return TRUE;
  if (window->IsTopLevel()) {
    // The surface itself is unaffected by the shape; only the desktop around the window has to be
    // put together again.
    DamageDesktop(window->frame);
    return TRUE;
  }
  // The outline also limits what the parent and the siblings may draw on, so all contexts are
  // aimed again before anything is invalidated.
  AimContexts(TopLevelOf(*window));
  Region changed = before;
  // Both outlines together minus what they share: if the width shrinks from 100 to 60, only the
  // strip from 60 to 100 is repainted.
  changed.Unite(now).Subtract(Region(before).Intersect(now));
  if (redraw) InvalidateWithChildren(*window->parent, changed);
  return TRUE;
}

int GetWindowRgn(HWND handle, HRGN region) {
  const Window* window = FindWindowOf(handle);
  // A window without a shape of its own gives ERROR, not its full rectangle.
  if (!window || !window->shape || !region) return ERROR;
  RegionOf(region) = *window->shape;
  return KindOf(*window->shape);
}
