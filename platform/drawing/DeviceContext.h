// A device context from the inside: its state, and the canvas that every drawing call works on.
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "platform/Raster.h"
#include "platform/Rects.h"
#include "platform/drawing/DrawingObjects.h"

namespace Platform {

// What SaveDC keeps.
struct DrawingState {
  std::shared_ptr<PenObject> pen = FindStock<PenObject>(BLACK_PEN);
  std::shared_ptr<BrushObject> brush = FindStock<BrushObject>(WHITE_BRUSH);
  std::shared_ptr<FontObject> font = FindStock<FontObject>(SYSTEM_FONT);
  std::shared_ptr<PaletteObject> palette = FindStock<PaletteObject>(DEFAULT_PALETTE);
  std::shared_ptr<BitmapObject> bitmap;  // null for a window's context
  POINT windowOrigin{};
  POINT brushOrigin{};
  POINT position{};
  int mixMode = R2_COPYPEN;
  int backgroundMode = OPAQUE;
  int stretchMode = BLACKONWHITE;
  UINT textAlign = TA_LEFT | TA_TOP;
  COLORREF textColor = RGB(0, 0, 0);
  COLORREF backgroundColor = RGB(255, 255, 255);
  std::optional<Region> clip;  // device coordinates
};

inline RECT ToRect(const pixman_box32_t& box) { return {box.x1, box.y1, box.x2, box.y2}; }

}  // namespace Platform

struct DeviceContextRecord {
  Platform::DrawingState state;
  std::vector<Platform::DrawingState> saved;

  // A window's context; a null surface drops all drawing.
  Platform::Raster* surface = nullptr;
  POINT origin{};            // the surface pixel of device point (0, 0)
  Platform::Region visible;  // surface pixels

  std::optional<std::vector<std::vector<POINT>>> path;  // lines in logical coordinates
  bool isPathOpen = false;
  RECT drawn{};

  Platform::Pixels GetPixels() const;
  // What can be drawn on, in surface pixels: the visible part within the clip.
  const Platform::Region& DrawableRegion();
  Platform::Region VisibleRegion() const;
  void ForgetDrawableRegion() { drawableSize_ = {-1, -1}; }
  void NoteDrawn(const RECT& rect);

 private:
  Platform::Region drawable_;
  SIZE drawableSize_{-1, -1};  // of the pixels that `drawable_` was made for
};

namespace Platform {

// The pixels of a context within its clip. Coordinates are pixels of the surface or bitmap.
class Canvas {
 public:
  explicit Canvas(HDC context)
      : context_(*context),
        pixels_(context->GetPixels()),
        boxes_(context->DrawableRegion().Boxes()),
        toPixel_{Sum(context->origin.x, -std::int64_t{context->state.windowOrigin.x}),
                 Sum(context->origin.y, -std::int64_t{context->state.windowOrigin.y})} {}

  const Pixels& GetPixels() const { return pixels_; }
  RECT Bounds() const { return context_.DrawableRegion().Bounds(); }  // of all that can be drawn on
  POINT Offset() const { return toPixel_; }                           // from logical coordinates
  POINT ToPixel(int x, int y) const { return {Sum(x, toPixel_.x), Sum(y, toPixel_.y)}; }
  RECT ToPixels(const RECT& rect) const { return Moved(rect, toPixel_); }

  // Calls visit(part) for every part of the rectangle that can be drawn on.
  template <class Visit>
  void VisitClipped(const RECT& rect, Visit visit) {
    // The boxes are banded: bottoms never decrease.
    auto box = std::partition_point(boxes_.begin(), boxes_.end(),
                                    [&](const auto& b) { return b.y2 <= rect.top; });
    for (; box != boxes_.end() && box->y1 < rect.bottom; ++box) {
      const RECT part = IntersectionOf(rect, ToRect(*box));
      if (IsEmpty(part)) continue;
      context_.NoteDrawn(part);
      visit(part);
    }
  }

  // Calls edit(pixels, x, y, count) for every run of pixels in a part that VisitClipped gave.
  template <class Edit>
  void EditRuns(const RECT& part, Edit edit) {
    const int count = part.right - part.left;
    if (pixels_.bits == 32) {
      for (int y = part.top; y < part.bottom; ++y) {
        edit(pixels_.Row32(y) + part.left, part.left, y, count);
      }
      return;
    }
    std::vector<std::uint32_t> before(static_cast<std::size_t>(count));
    std::vector<std::uint32_t> after;
    for (int y = part.top; y < part.bottom; ++y) {
      pixels_.Load(part.left, y, count, before.data());
      after = before;
      edit(after.data(), part.left, y, count);
      pixels_.Store(part.left, y, count, after.data(), before.data());
    }
  }

  template <class Edit>
  void Draw(const RECT& rect, Edit edit) {
    VisitClipped(rect, [&](const RECT& part) { EditRuns(part, edit); });
  }

 private:
  DeviceContextRecord& context_;
  Pixels pixels_;
  std::span<const pixman_box32_t> boxes_;
  POINT toPixel_;
};

}  // namespace Platform
