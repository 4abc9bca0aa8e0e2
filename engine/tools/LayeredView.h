// The layers of the canvas, and where the picture lies in the view.
//
// view coordinate = image coordinate * zoom + origin. A picture smaller than the view is centred.
#pragma once

#include <memory>
#include <vector>

#include "engine/image/IntRect.h"
#include "engine/tools/FrameworkView.h"
#include "engine/tools/Layer.h"

namespace Calvora {

// The rectangle with a margin all round.
inline XYRect Grow(const XYRect& rect, double margin) {
  return {rect.x - margin, rect.y - margin, rect.width + 2 * margin, rect.height + 2 * margin};
}

class LayeredView {
 public:
  explicit LayeredView(FrameworkView& frameworkView) : frameworkView_(frameworkView) {}
  LayeredView(const LayeredView&) = delete;
  LayeredView& operator=(const LayeredView&) = delete;
  virtual ~LayeredView() = default;

  FrameworkView& GetFrameworkView() const { return frameworkView_; }

  // Goes above the layers with its own order number or a higher one.
  void AddLayer(std::unique_ptr<Layer> layer);

  // --- Place and size of the picture. There is no zoom before the first SetZoom ---

  void SetImageSize(int width, int height, bool keep);
  IntSize GetImageSize() const { return imageSize_; }
  IntSize GetImageViewSize() const;  // in view pixels
  IntPoint GetOrigin() const { return origin_; }
  Point<double> GetZoom() const { return zoom_; }

  // The view was resized.
  virtual void UpdateOrigin();
  virtual void ComputeOrigin();

  // Brings the image point `center` to the middle. The zoom is kept between the limits.
  virtual void SetZoom(const Point<double>& zoom, const Point<double>& center);
  virtual Point<double> GetMinZoom() const { return {0.0625, 0.0625}; }
  virtual Point<double> GetMaxZoom() const { return {16, 16}; }
  Point<double> ClampZoom(const Point<double>& zoom) const;

  // To the next step of a fixed ladder.
  void ZoomIn(const Point<double>& center);
  void ZoomOut(const Point<double>& center);
  void ZoomInAtCenter();
  void ZoomOutAtCenter();

  // Shows the whole picture, which is not empty, in a view of so many pixels.
  void ZoomToFit(int viewWidth, int viewHeight);
  void ZoomToFitInView();

  void ZoomToActualPixels();  // about the middle of the picture

  // Scrolls as little as shows the rectangle. False when nothing moved.
  bool ScrollToShow(const XYRect& imageRect);

  // --- Conversions, in place ---

  void ImageToView(Point<double>& point) const;
  void ViewToImage(Point<double>& point) const;
  Matrix3 GetImageToViewMatrix() const;
  void ImageToViewRect(XYRect& rect) const;
  void ViewToImageRect(XYRect& rect) const;
  // Rounded outward.
  void ImageToViewIntRect(IntRect& rect) const;
  IntRect GetViewRect(XYRect imageRect) const;

  // --- What the layers do: each walks them from the bottom up ---

  // Has the rectangle drawn anew: by the next paint request when deferred, else at once.
  void RefreshRect(const XYRect& imageRect, bool deferred);

  void DrawLayers(const XYRect& imageRect);  // those that are enabled

  // Asked until one of them takes it.
  bool DispatchMouse(int modifiers, const Point<double>& point);
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag);
  bool DispatchKey(const KeyEvent& event);

  void IdleLayers();
  void LeaveLayers();

 private:
  FrameworkView& frameworkView_;
  IntSize imageSize_;
  IntPoint origin_;
  Point<double> zoom_;
  std::vector<std::shared_ptr<Layer>> layers_;  // from the bottom up
};

// The layered view of the editor's canvas.
class CanvasViewBase final : public LayeredView {
 public:
  using LayeredView::LayeredView;
};

}  // namespace Calvora
