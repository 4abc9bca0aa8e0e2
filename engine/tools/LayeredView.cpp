/*
 * Maps image coordinates to view pixels by a zoom and a whole-pixel origin, and walks the layers
 * for drawing and input. The origin depends on the picture's size, the zoom and the visible size,
 * so it is computed anew when one of them changes, before the framework view is told of the new
 * scroll size. The zoom steps and fits all end in SetZoom, which clamps, scrolls and repaints.
 * Until a zoom is set, the conversions to image coordinates would divide by zero.
 */
#include "engine/tools/LayeredView.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Calvora {

namespace {

// Must stay in ascending order: ZoomIn and ZoomOut search it by bisection.
constexpr std::array kZoomSteps{0.001,   0.005, 0.01,    0.025, 0.0625, 0.125, 0.25,
                                1.0 / 3, 0.5,   2.0 / 3, 1.0,   2.0,    3.0,   4.0,
                                6.0,     8.0,   10.0,    12.0,  16.0};

// Far out of sight is as good as beyond the integers.
int ToInt(double value) {
  constexpr double kMost = 1 << 29;  // even the distance of two such places is an int
  // NaN fails the comparison and takes the last branch. Casting it, or a double beyond the range
  // of int, would be undefined.
  return static_cast<int>(value > -kMost ? std::min(value, kMost) : -kMost);  // also for NaN
}

int Round(double value) { return ToInt(std::round(value)); }

Point<double> GetCenter(const XYRect& rect) {
  return {rect.x + rect.width * 0.5, rect.y + rect.height * 0.5};
}

// The start that a range must get for the part [low, high) to be inside it.
double MoveRange(double start, double length, double low, double high) {
  // For a range from 100 to 150, a part from 130 to 170 gives 100 + 170 - 150 = 120, and one from
  // 80 to 90 gives 80. A part that is already inside leaves the start as it is.
  const double moved = std::min(start, low);
  return high > start + length ? moved + high - (start + length) : moved;
}

}  // namespace

void LayeredView::AddLayer(std::unique_ptr<Layer> layer) {
  // Finds the first layer with a lower number, so the list stays in descending order: a new 20
  // among 30, 20, 10 goes between 20 and 10.
  const auto place = std::find_if(layers_.begin(), layers_.end(), [&](const auto& other) {
    return other->GetOrderNumber() < layer->GetOrderNumber();
  });
  layers_.insert(place, std::move(layer));
}

void LayeredView::SetImageSize(int width, int height, bool keep) {
  imageSize_ = {width, height};
  ComputeOrigin();
  frameworkView_.UpdateScrollSize(keep);
}

IntSize LayeredView::GetImageViewSize() const {
  return {Round(imageSize_.width * zoom_.x), Round(imageSize_.height * zoom_.y)};
}

void LayeredView::UpdateOrigin() {
  const IntPoint before = origin_;
  ComputeOrigin();
  if (origin_ != before) frameworkView_.UpdateScrollSize(true);
}

void LayeredView::ComputeOrigin() {
  origin_ = {};
  if (zoom_.x == 0 || zoom_.y == 0) return;  // not known yet, nor is the visible size
  const Point<double> size = frameworkView_.GetVisibleSize();
  // The visible size is in image pixels, hence the factor. A picture 100 wide at zoom 2 in a view
  // of 400 pixels sees 200, leaves 100 over, and starts at 50 * 2 = 100. One larger than the view
  // starts at 0.
  origin_ = {Round(std::max(0.0, size.x - imageSize_.width) * 0.5 * zoom_.x),
             Round(std::max(0.0, size.y - imageSize_.height) * 0.5 * zoom_.y)};
}

Point<double> LayeredView::ClampZoom(const Point<double>& zoom) const {
  const Point<double> least = GetMinZoom();
  const Point<double> most = GetMaxZoom();
  // The lower limit is applied last, so it wins if overridden limits should cross.
  return {std::max(std::min(zoom.x, most.x), least.x), std::max(std::min(zoom.y, most.y), least.y)};
}

void LayeredView::SetZoom(const Point<double>& zoom, const Point<double>& center) {
  const Point<double> allowed = ClampZoom(zoom);
  // Tested after clamping: a request beyond a limit already reached neither scrolls nor repaints.
  if (IsSamePoint(allowed, zoom_)) return;
  zoom_ = allowed;
  ComputeOrigin();
  frameworkView_.UpdateScrollSize(false);
  // Asked only now, because the visible size follows the new zoom. If 200 image pixels fit across,
  // a center at 300 puts the left edge at 200.
  const Point<double> size = frameworkView_.GetVisibleSize();
  frameworkView_.ScrollTo(center - size * 0.5, false);
  frameworkView_.InvalidateImageRect(frameworkView_.GetVisibleRect());
}

void LayeredView::ZoomIn(const Point<double>& center) {
  if (zoom_.x >= GetMaxZoom().x) return;
  // The first step above the zoom: 0.4 gives 0.5, and 0.5 gives 2/3. The search leaves out the
  // last step, so that from 12 on it yields 16 and not the end of the array.
  const double next = *std::upper_bound(kZoomSteps.begin(), kZoomSteps.end() - 1, zoom_.x);
  SetZoom({next, next}, center);
}

void LayeredView::ZoomOut(const Point<double>& center) {
  if (zoom_.x <= GetMinZoom().x) return;
  // The last step below the zoom: 0.4 finds 0.5 and steps back to 1/3, and 1 finds itself and
  // gives 2/3. Starting at the second step keeps the step back inside the array.
  const double next = *(std::lower_bound(kZoomSteps.begin() + 1, kZoomSteps.end(), zoom_.x) - 1);
  SetZoom({next, next}, center);
}

void LayeredView::ZoomInAtCenter() { ZoomIn(GetCenter(frameworkView_.GetVisibleRect())); }

void LayeredView::ZoomOutAtCenter() { ZoomOut(GetCenter(frameworkView_.GetVisibleRect())); }

void LayeredView::ZoomToFit(int viewWidth, int viewHeight) {
  constexpr int kMargins = 4;
  // The tighter side decides: 1000 by 500 in a view of 404 by 404 gives the lesser of 0.4 and 0.8.
  const double zoom = std::min((viewWidth - kMargins) / double(imageSize_.width),
                               (viewHeight - kMargins) / double(imageSize_.height));
  SetZoom({zoom, zoom}, {double(imageSize_.width / 2), double(imageSize_.height / 2)});
}

void LayeredView::ZoomToFitInView() {
  // Multiplies the visible size by the zoom again to get view pixels, so a zoom must have been set
  // before.
  const IntRect visible = GetViewRect(frameworkView_.GetVisibleRect());
  ZoomToFit(visible.width, visible.height);
}

void LayeredView::ZoomToActualPixels() {
  SetZoom({1, 1}, {imageSize_.width * 0.5, imageSize_.height * 0.5});
}

bool LayeredView::ScrollToShow(const XYRect& r) {
  const XYRect visible = frameworkView_.GetVisibleRect();
  const Point<double> before{visible.x, visible.y};
  const Point<double> after{MoveRange(visible.x, visible.width, r.x, r.Right()),
                            MoveRange(visible.y, visible.height, r.y, r.Bottom())};
  if (IsSamePoint(before, after)) return false;
  frameworkView_.ScrollTo(after, true);
  return true;
}

void LayeredView::ImageToView(Point<double>& point) const {
  point = {point.x * zoom_.x + origin_.x, point.y * zoom_.y + origin_.y};
}

void LayeredView::ViewToImage(Point<double>& point) const {
  point = {(point.x - origin_.x) / zoom_.x, (point.y - origin_.y) / zoom_.y};
}

Matrix3 LayeredView::GetImageToViewMatrix() const {
  return {{zoom_.x, 0, double(origin_.x), 0, zoom_.y, double(origin_.y), 0, 0, 1}};
}

void LayeredView::ImageToViewRect(XYRect& rect) const {
  rect = {rect.x * zoom_.x + origin_.x, rect.y * zoom_.y + origin_.y, rect.width * zoom_.x,
          rect.height * zoom_.y};
}

void LayeredView::ViewToImageRect(XYRect& rect) const {
  rect = {(rect.x - origin_.x) / zoom_.x, (rect.y - origin_.y) / zoom_.y, rect.width / zoom_.x,
          rect.height / zoom_.y};
}

void LayeredView::ImageToViewIntRect(IntRect& rect) const {
  const IntRect view =
      GetViewRect({double(rect.x), double(rect.y), double(rect.width), double(rect.height)});
  // An empty side stays empty. Rounding outward alone would turn zero width at 2.5 into the pixel
  // from 2 to 3.
  rect = {view.x, view.y, rect.width == 0 ? 0 : view.width, rect.height == 0 ? 0 : view.height};
}

IntRect LayeredView::GetViewRect(XYRect rect) const {
  constexpr double kSlack = 1e-6;  // an edge that only arithmetic pushed over a pixel's border
  ImageToViewRect(rect);
  // The edges are rounded, not the size: from 2.5 to 6.5 becomes 2 to 7, a width of 5, where
  // rounding up the width of 4 would miss the last pixel.
  const int left = ToInt(std::floor(rect.x + kSlack));
  const int top = ToInt(std::floor(rect.y + kSlack));
  return {left, top, ToInt(std::ceil(rect.Right() - kSlack)) - left,
          ToInt(std::ceil(rect.Bottom() - kSlack)) - top};
}

void LayeredView::RefreshRect(const XYRect& imageRect, bool deferred) {
  if (imageRect.IsEmpty()) return;
  if (deferred) {
    frameworkView_.InvalidateImageRect(imageRect);
  } else if (const ImmediateDrawing drawing(frameworkView_, imageRect); drawing) {
    DrawLayers(imageRect);
    // Only after the layers have drawn; otherwise an exception on the way would leave the
    // rectangle stale and no longer due for painting.
    frameworkView_.ValidateImageRect(imageRect);
  }
}

void LayeredView::DrawLayers(const XYRect& imageRect) {
  // One drawer serves all layers, and is gone before RefreshRect's bracket closes. Later layers
  // paint over earlier ones.
  const std::unique_ptr<PlatformDrawer> drawer = frameworkView_.MakeDrawer();
  for (const auto& layer : layers_) {
    if (layer->IsEnabled()) layer->Draw(imageRect, *drawer);
  }
}

bool LayeredView::DispatchMouse(int modifiers, const Point<double>& point) {
  // Stops at the first layer that returns true. Disabled layers are asked too.
  return std::any_of(layers_.begin(), layers_.end(),
                     [&](const auto& layer) { return layer->HandleMouse(modifiers, point); });
}

std::unique_ptr<Tracker> LayeredView::MakeTool(const Point<double>& point, bool flag) {
  for (const auto& layer : layers_) {
    if (std::unique_ptr<Tracker> tracker = layer->MakeTool(point, flag)) return tracker;
  }
  return nullptr;
}

bool LayeredView::DispatchKey(const KeyEvent& event) {
  return std::any_of(layers_.begin(), layers_.end(),
                     [&](const auto& layer) { return layer->HandleKey(event); });
}

void LayeredView::IdleLayers() {
  // No layer may call AddLayer from here, since the insertion would invalidate the loop's
  // iterators.
  for (const auto& layer : layers_) layer->Idle();
}

void LayeredView::LeaveLayers() {
  for (const auto& layer : layers_) layer->MouseLeave();
}

}  // namespace Calvora
