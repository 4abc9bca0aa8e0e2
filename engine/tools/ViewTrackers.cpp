/*
 * Moves the canvas, zooms it, or picks a colour with the mouse. The hand and the zoom band measure
 * from anchor_, set at the press, and use last_ to skip moves that change nothing; for the band,
 * last_ also tells which lines on the screen have to be redrawn. A zoom takes effect at the
 * release, while the hand and the eyedropper act as the mouse moves. The eyedropper reads the
 * picture where the point is in sight, and the screen elsewhere.
 */
#include "engine/tools/ViewTrackers.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/image/ImageSampler.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"

namespace Calvora {

namespace {

constexpr Color kBandColor{255, 79, 128, 255};

XYRect SpanRect(const Point<double>& a, const Point<double>& b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// Has the lines of the old band that the new one does not cover drawn over.
void EraseBand(LayeredView& view, const Point<double>& anchor, const Point<double>& before,
               Point<double> after) {
  const auto erase = [&](const Point<double>& from, const Point<double>& to) {
    constexpr double kMargin = 1.5;
    view.RefreshRect(Grow(SpanRect(from, to), kMargin), false);
  };
  // On another side of the anchor even the lines through it lie one pixel further.
  const auto getSide = [&](const Point<double>& p) {
    return std::pair(p.x > anchor.x, p.y > anchor.y);
  };
  // With the anchor as the new corner, the old band's lines are redrawn in full.
  if (getSide(before) != getSide(after)) after = anchor;
  // Anchor 0, old end 10, new end 6: the stretch from 6 to 10 is uncovered.
  if (std::abs(before.x - anchor.x) > std::abs(after.x - anchor.x)) {
    erase({after.x, anchor.y}, {before.x, anchor.y});
  }
  if (std::abs(before.y - anchor.y) > std::abs(after.y - anchor.y)) {
    erase({anchor.x, after.y}, {anchor.x, before.y});
  }
  erase({before.x, anchor.y}, before);
  erase({anchor.x, before.y}, before);
}

}  // namespace

void HandTracker::Start(int /*modifiers*/, const Point<double>& point, bool hover) {
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kHand);
    return;
  }
  last_ = anchor_ = point;
  pressOrigin_ = GetView().GetFrameworkView().GetVisibleOrigin();
}

void HandTracker::Track(int /*modifiers*/, const Point<double>& point) {
  FrameworkView& frameworkView = GetView().GetFrameworkView();
  // In the coordinates that the screen had at the press, whatever has been scrolled since.
  const Point<double> fixed = point + (pressOrigin_ - frameworkView.GetVisibleOrigin());
  if (IsSamePoint(fixed, last_)) return;
  // Origin 100, press at 150, mouse at 140: the canvas scrolls to 110. That puts image point 150
  // under the resting mouse again, and 150 + (100 - 110) is 140, equal to last_, so the scrolling
  // doesn't feed on itself.
  frameworkView.ScrollTo(pressOrigin_ + anchor_ - fixed, true);
  last_ = fixed;
}

void ZoomTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  // Alt counts at the press; letting it go later doesn't change the direction.
  zoomOut_ = (modifiers & kAlt) != 0;
  const LayeredView& view = GetView();
  const Point<double> limit = zoomOut_ ? view.GetMinZoom() : view.GetMaxZoom();
  PlatformCursors::SetCursor(hover && IsSamePoint(view.GetZoom(), limit) ? CursorID::kZoomLimit
                             : zoomOut_                                  ? CursorID::kZoomOut
                                                                         : CursorID::kZoomIn);
  last_ = anchor_ = point;
}

void ZoomTracker::Track(int modifiers, const Point<double>& point) {
  constexpr double kClickSize = 3;  // how far a click may stray, in image pixels
  const Point<double> way = point - anchor_;
  // Once set, this stays, so a band may shrink below the limit again.
  if (!zoomOut_ && std::max(std::abs(way.x), std::abs(way.y)) > kClickSize) dragged_ = true;
  if (!dragged_ || IsSamePoint(point, last_)) return;
  Tracker::Track(modifiers, point);
  // The old lines go first; erasing them later could take parts of the new band along.
  EraseBand(GetView(), anchor_, last_, point);
  DrawBand(SpanRect(anchor_, point));
  last_ = point;
}

void ZoomTracker::DrawBand(const XYRect& band) const {
  FrameworkView& frameworkView = GetView().GetFrameworkView();
  const XYRect touched = Grow(band, GetRedrawMargin(GetView().GetZoom().x));
  const ImmediateDrawing drawing(frameworkView, touched);
  if (!drawing) return;
  const std::unique_ptr<PlatformDrawer> drawer = frameworkView.MakeDrawer();
  drawer->SetColor(kBandColor);
  drawer->SetPenWidth(1);
  drawer->FrameRect(GetView().GetViewRect(band));
}

void ZoomTracker::Finish(int modifiers, const Point<double>& point) {
  if (dragged_) {
    Track(modifiers, point);
    const XYRect band = SpanRect(anchor_, point);
    // A band 40 wide and 0.5 high counts as a click; one exactly 1 high needs a width of at least
    // 1.
    if (band.height > 1 || (band.height == 1 && band.width >= 1)) return ZoomTo(band);
    EraseBand(GetView(), anchor_, point, anchor_);  // too flat: it was a click after all
  }
  zoomOut_ ? GetView().ZoomOut(point) : GetView().ZoomIn(point);
}

// Removes the band and leaves the zoom alone; the base version would call Finish and zoom.
void ZoomTracker::Abort(int /*modifiers*/, const Point<double>& /*point*/) {
  if (dragged_) EraseBand(GetView(), anchor_, last_, anchor_);
}

void ZoomTracker::ZoomTo(const XYRect& rect) const {
  LayeredView& view = GetView();
  const XYRect visible = view.GetFrameworkView().GetVisibleRect();
  const Point<double> zoom = view.GetZoom();
  // The smaller ratio lets the whole band fit: at zoom 1, with 800 by 600 in sight, a band of 200
  // by 100 gives min(4, 6) = 4. A band without width makes the first ratio infinite, and the
  // height decides.
  const double wanted =
      std::min(zoom.x * visible.width / rect.width, zoom.y * visible.height / rect.height);
  Point<double> next = view.ClampZoom({wanted, wanted});
  if (IsSamePoint(next, zoom)) {
    // At the largest zoom there is no change to make, so just the band's place is redrawn.
    // Elsewhere an unchanged zoom is raised by 1.
    if (IsSamePoint(next, view.GetMaxZoom())) return view.RefreshRect(rect, false);
    next = next + Point<double>{1, 1};
  }
  view.SetZoom(next, {rect.x + rect.width * 0.5, rect.y + rect.height * 0.5});
}

void EyedropperTracker::Start(int /*modifiers*/, const Point<double>& point, bool hover) {
  if (hover) PlatformCursors::SetCursor(CursorID::kEyedropper);
  anchor_ = point;
}

void EyedropperTracker::Track(int /*modifiers*/, const Point<double>& point) {
  // Empty until the first Track, so a click without a move picks a colour, too.
  if (sampled_ && IsSamePoint(*sampled_, point)) return;
  sampled_ = point;
  if (PaintBrushService* brush = document_.GetData().GetPaintBrush()) {
    brush->SetColor(PickColor(point));
  }
}

Color EyedropperTracker::PickColor(const Point<double>& point) const {
  const FrameworkView& frameworkView = GetView().GetFrameworkView();
  const XYRect visible = frameworkView.GetVisibleRect();
  if (point.x < visible.x || point.y < visible.y || point.x > visible.Right() ||
      point.y > visible.Bottom()) {
    Point<double> viewPoint = point;
    GetView().ImageToView(viewPoint);
    IntPoint screenPoint{static_cast<int>(std::lround(viewPoint.x)),
                         static_cast<int>(std::lround(viewPoint.y))};
    frameworkView.ViewToScreen(screenPoint);
    return frameworkView.GetScreenColor(screenPoint);
  }
  const SourceImage* source = document_.GetData().GetSourceImage();
  if (!source || !source->GetWorkImage()) return {};
  Color color{0, 255, 255, 255};  // beside the picture
  source->GetWorkImage()->Visit([&](const auto& image) {
    const Point<double> position = point * source->GetScale();
    // A negative pixel means that the position is off the picture, and white stays.
    if (GetBilinearPosition(position.x, image.GetWidth()).pixel < 0 ||
        GetBilinearPosition(position.y, image.GetHeight()).pixel < 0) {
      return;
    }
    const auto pixel = ConvertPixel<ImagePixel>(image.SampleBilinear(position.x, position.y));
    color = {0, pixel.red, pixel.green, pixel.blue};
  });
  return color;
}

}  // namespace Calvora
