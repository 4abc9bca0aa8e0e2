/*
 * Keeps what a device context draws on and with: window contexts are aimed at a Raster, memory
 * contexts hold a bitmap, and the presence of state.bitmap tells the two apart. GetPixels() picks
 * between them, and the visible and drawable regions follow from its size. The drawable region is
 * cached, so code that changes the aim, clip or bitmap has to call ForgetDrawableRegion(). The
 * setters for colours, modes and objects exchange a value in the state and answer the old one, or
 * a failure value for a null context.
 */
#include "platform/drawing/DeviceContext.h"

#include <utility>

using namespace Platform;

namespace {

// What a memory context draws on until it gets a bitmap: shared by all, and seen by nobody.
std::shared_ptr<BitmapObject> FirstBitmap() {
  // Made on the first call and kept until the program ends, so a new memory context has a bitmap
  // that SelectObject() can answer as the previous one.
  static const std::shared_ptr<BitmapObject> bitmap = [] {
    auto made = Find<BitmapObject>(CreateBitmap(1, 1, 1, 1, nullptr));
    made->isStock = true;
    return made;
  }();
  return bitmap;
}

// Puts an object in the place of one of its kind and answers the handle of the latter.
template <class Object>
HGDIOBJ Replace(std::shared_ptr<Object>& place, std::shared_ptr<Object> object) {
  // A handle is the object's address. It is read first because the move below replaces the
  // pointer.
  const HGDIOBJ previous = place.get();
  place = std::move(object);
  return previous;
}

BOOL ExchangePoint(POINT& place, POINT value, POINT* previous) {
  if (previous) *previous = place;
  place = value;
  return TRUE;
}

}  // namespace

Pixels DeviceContextRecord::GetPixels() const {
  if (state.bitmap) return state.bitmap->pixels;
  // Without a surface the size is 0 by 0, which leaves the regions empty.
  if (!surface) return {};
  return {surface->width,
          surface->height,
          32,
          reinterpret_cast<std::uint8_t*>(surface->pixels.data()),
          std::ptrdiff_t{4} * surface->width,
          {}};
}

Region DeviceContextRecord::VisibleRegion() const {
  const Pixels pixels = GetPixels();
  Region region(RECT{0, 0, pixels.width, pixels.height});
  // A bitmap is visible as a whole; `visible` applies to windows.
  if (!state.bitmap) region.Intersect(visible);
  return region;
}

const Region& DeviceContextRecord::DrawableRegion() {
  const Pixels pixels = GetPixels();
  // Only the size is compared. A new origin, clip or visible region goes unnoticed here, so the
  // code that sets it must forget the cached region.
  if (drawableSize_.cx != pixels.width || drawableSize_.cy != pixels.height) {
    drawable_ = VisibleRegion();
    // The clip is kept relative to the origin. A copy is shifted, so the stored one stays valid
    // when the origin changes.
    if (state.clip) drawable_.Intersect(Region(*state.clip).Offset(origin.x, origin.y));
    drawableSize_ = {pixels.width, pixels.height};
  }
  return drawable_;
}

void DeviceContextRecord::NoteDrawn(const RECT& rect) {
  // An empty rectangle must not be joined: 0, 0, 0, 0 with 50, 50, 60, 60 would give 0, 0, 60, 60.
  if (IsEmpty(drawn)) {
    drawn = rect;
  } else {
    drawn = {std::min(drawn.left, rect.left), std::min(drawn.top, rect.top),
             std::max(drawn.right, rect.right), std::max(drawn.bottom, rect.bottom)};
  }
}

// ---- Contexts of windows ----

HDC Platform::CreateWindowContext() { return std::make_unique<DeviceContextRecord>().release(); }

void Platform::DeleteWindowContext(HDC context) {
  std::unique_ptr<DeviceContextRecord> owned(context);
}

void Platform::AimWindowContext(HDC context, Raster* surface, POINT origin, const Region& visible) {
  context->surface = surface;
  context->origin = origin;
  context->visible = visible;
  context->ForgetDrawableRegion();
}

void Platform::ResetWindowContext(HDC context) {
  // The aim and the drawn bounds stay as they are.
  context->state = {};
  context->saved.clear();
  context->path.reset();
  context->isPathOpen = false;
  context->ForgetDrawableRegion();
}

RECT Platform::TakeDrawnBounds(HDC context) { return std::exchange(context->drawn, RECT{}); }

// ---- Contexts that programs make ----

HDC CreateCompatibleDC(HDC) {
  auto context = std::make_unique<DeviceContextRecord>();
  // Being set at all marks this as a memory context, which lets SelectObject() accept bitmaps.
  context->state.bitmap = FirstBitmap();
  return context.release();
}

HDC CreateICW(LPCWSTR, LPCWSTR, LPCWSTR, const void*) { return CreateWindowContext(); }

BOOL DeleteDC(HDC context) {
  if (!context) return FALSE;
  DeleteWindowContext(context);
  return TRUE;
}

int GetDeviceCaps(HDC context, int index) {
  if (!context) return 0;
  switch (index) {
    case BITSPIXEL:
      return 32;
    case PLANES:
      return 1;
    case LOGPIXELSX:
    case LOGPIXELSY:
      return 96;
    default:
      return 0;
  }
}

int SaveDC(HDC context) {
  if (!context) return 0;
  context->saved.push_back(context->state);
  return static_cast<int>(context->saved.size());
}

BOOL RestoreDC(HDC context, int saved) {
  if (!context) return FALSE;
  const int count = static_cast<int>(context->saved.size());
  // Negative numbers count from the newest: with 3 saved, -1 becomes 3 and -3 becomes 1.
  if (saved < 0) saved += count + 1;
  if (saved < 1 || saved > count) return FALSE;
  context->state = std::move(context->saved[static_cast<std::size_t>(saved) - 1]);
  // The restored state and those saved after it leave the stack: going back to 2 of 3 leaves 1.
  context->saved.resize(static_cast<std::size_t>(saved) - 1);
  // The restored state may have another clip or bitmap.
  context->ForgetDrawableRegion();
  return TRUE;
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ handle) {
  if (!context) return nullptr;
  const std::shared_ptr<DrawingObject> object = FindObject(handle);
  DrawingState& state = context->state;
  if (auto pen = std::dynamic_pointer_cast<PenObject>(object)) {
    return Replace(state.pen, std::move(pen));
  }
  if (auto brush = std::dynamic_pointer_cast<BrushObject>(object)) {
    return Replace(state.brush, std::move(brush));
  }
  if (auto font = std::dynamic_pointer_cast<FontObject>(object)) {
    return Replace(state.font, std::move(font));
  }
  if (auto bitmap = std::dynamic_pointer_cast<BitmapObject>(object)) {
    if (!state.bitmap) return nullptr;  // a window has its own pixels
    context->ForgetDrawableRegion();
    return Replace(state.bitmap, std::move(bitmap));
  }
  if (std::dynamic_pointer_cast<RegionObject>(object)) {
    // For a region the answer is the kind of clip that results, not the previous object.
    const auto kind = static_cast<ULONG_PTR>(SelectClipRgn(context, static_cast<HRGN>(handle)));
    return reinterpret_cast<HGDIOBJ>(kind);
  }
  return nullptr;
}

HGDIOBJ GetCurrentObject(HDC context, UINT kind) {
  if (!context) return nullptr;
  const DrawingState& state = context->state;
  switch (kind) {
    case OBJ_PEN:
      return state.pen.get();
    case OBJ_BRUSH:
      return state.brush.get();
    case OBJ_PAL:
      return state.palette.get();
    case OBJ_FONT:
      return state.font.get();
    case OBJ_BITMAP:
      return state.bitmap.get();
    default:
      return nullptr;
  }
}

HPALETTE SelectPalette(HDC context, HPALETTE handle, BOOL) {
  auto palette = Find<PaletteObject>(handle);
  if (!context || !palette) return nullptr;
  return static_cast<HPALETTE>(Replace(context->state.palette, std::move(palette)));
}

// Pixels here are true colours: there are no entries to claim.
UINT RealizePalette(HDC) { return 0; }

BOOL GetWindowOrgEx(HDC context, POINT* origin) {
  if (!context || !origin) return FALSE;
  *origin = context->state.windowOrigin;
  return TRUE;
}

BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* previous) {
  return context ? ExchangePoint(context->state.windowOrigin, {x, y}, previous) : FALSE;
}

BOOL GetViewportExtEx(HDC context, SIZE* extent) {
  if (!context || !extent) return FALSE;
  // The extent reaches from the origin to the far edge of the visible part: an edge at 300 and an
  // origin at 100 give 200. An origin beyond the edge gives 0.
  const RECT seen = context->VisibleRegion().Bounds();
  *extent = {std::max(seen.right - context->origin.x, 0),
             std::max(seen.bottom - context->origin.y, 0)};
  return TRUE;
}

BOOL GetBrushOrgEx(HDC context, POINT* origin) {
  if (!context || !origin) return FALSE;
  *origin = context->state.brushOrigin;
  return TRUE;
}

BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous) {
  return context ? ExchangePoint(context->state.brushOrigin, {x, y}, previous) : FALSE;
}

int GetROP2(HDC context) { return context ? context->state.mixMode : 0; }

int SetROP2(HDC context, int mode) {
  // No valid mode is 0, so 0 can stand for failure.
  if (!context || mode < R2_BLACK || mode > R2_WHITE) return 0;
  return std::exchange(context->state.mixMode, mode);
}

int GetBkMode(HDC context) { return context ? context->state.backgroundMode : 0; }

int SetBkMode(HDC context, int mode) {
  if (!context || (mode != TRANSPARENT && mode != OPAQUE)) return 0;
  return std::exchange(context->state.backgroundMode, mode);
}

// CLR_INVALID rather than 0, which is black.
COLORREF GetBkColor(HDC context) { return context ? context->state.backgroundColor : CLR_INVALID; }

COLORREF SetBkColor(HDC context, COLORREF color) {
  return context ? std::exchange(context->state.backgroundColor, color) : CLR_INVALID;
}

COLORREF GetTextColor(HDC context) { return context ? context->state.textColor : CLR_INVALID; }

COLORREF SetTextColor(HDC context, COLORREF color) {
  return context ? std::exchange(context->state.textColor, color) : CLR_INVALID;
}

UINT SetTextAlign(HDC context, UINT align) {
  return context ? std::exchange(context->state.textAlign, align) : 0;
}

int SetStretchBltMode(HDC context, int mode) {
  // HALFTONE makes SourcePicture average pixels when it stretches; with any other value it takes
  // the nearest.
  return context ? std::exchange(context->state.stretchMode, mode) : 0;
}
