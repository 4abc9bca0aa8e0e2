// The canvas as a view: where the picture lies, drawing and zoom.
#include "editor/VantorFrameworkView.h"

#include <algorithm>
#include <cmath>

#include "editor/PDialog.h"
#include "editor/PlatformDrawerImp.h"
#include "framework/foundation/Events.h"

namespace Project {

using namespace Vantor;
using Calvora::IntPoint;
using Calvora::IntRect;
using Calvora::IntSize;
using Calvora::Point;
using Calvora::XYRect;

namespace {

constexpr double kIdleSeconds = 0.01;

CPoint Round(const Point<double>& point) {
  const auto round = [](double value) {
    constexpr double kMost = 1 << 30;
    // Clamping has to come before the cast, because converting a double that is out of the
    // integer's range is undefined. Halves round away from zero: 2.5 gives 3 and -2.5 gives -3.
    return static_cast<std::int32_t>(std::clamp(std::round(value), -kMost, kMost));
  };
  return {round(point.x), round(point.y)};
}

}  // namespace

// The host is looked up through the dialog that the view lies in, so the view can't be made
// outside a PDialog. The base class comes first and has attached the parent by then.
VantorFrameworkView::VantorFrameworkView(CView* parent, CViewParams& params)
    : CScrollPane(parent, params),
      host_(PDialog::GetHostOf(*this)),
      idleTimer_(kIdleSeconds, nullptr) {
  // The timer hands this pointer back untyped, and OnIdleTimer casts it to the same class.
  idleTimer_.SetCallback(OnIdleTimer, this);
}

// The tracker and the layers still call the view.
VantorFrameworkView::~VantorFrameworkView() {
  // These are released here, while the view's members are all still alive, instead of being left
  // to the order of declaration. layeredView_ merely points at what view_ owned, so it is cleared
  // with it.
  immediateDrawing_.reset();
  tracker_.reset();
  view_.reset();
  layeredView_ = nullptr;
}

// The view keeps ownership and the caller gets a reference. Another call destroys the former
// layered view, and references to it with it.
Calvora::LayeredView& VantorFrameworkView::MakeLayeredView() {
  view_ = std::make_unique<Calvora::CanvasViewBase>(*this);
  layeredView_ = view_.get();
  return *view_;
}

// Zoom

void VantorFrameworkView::SetZoom(double zoom) {
  if (!view_) return;
  const IntSize size = view_->GetImageSize();
  // Zooms about the middle of the picture, in image pixels. The division is between integers, so a
  // width of 101 gives 50.
  view_->SetZoom({zoom, zoom}, {double(size.width / 2), double(size.height / 2)});
}

double VantorFrameworkView::GetZoom() const { return HasPicture() ? view_->GetZoom().x : 1; }
double VantorFrameworkView::GetMinZoom() const { return view_ ? view_->GetMinZoom().x : 1; }
double VantorFrameworkView::GetMaxZoom() const { return view_ ? view_->GetMaxZoom().x : 1; }

void VantorFrameworkView::ZoomIn() {
  if (HasPicture()) view_->ZoomInAtCenter();
}

void VantorFrameworkView::ZoomOut() {
  if (HasPicture()) view_->ZoomOutAtCenter();
}

void VantorFrameworkView::ZoomToFitOrActual() {
  if (!view_) return;
  const IntSize size = view_->GetImageSize();
  const CRect& bounds = GetBounds();
  // Compares the picture's own pixels with the pane, which is its size at a zoom of 1. In a pane
  // of 1000 by 700, a picture of 800 by 600 is shown at 1, while one of 2000 by 600 is fitted
  // because a single side is too long.
  if (size.width <= bounds.GetWidth() && size.height <= bounds.GetHeight()) return SetZoom(1);
  view_->ZoomToFit(bounds.GetWidth(), bounds.GetHeight());
}

// Place

Point<double> VantorFrameworkView::ToImage(const CPoint& local) const {
  Point<double> point{double(local.x), double(local.y)};
  view_->ViewToImage(point);
  return point;
}

// As far as it can be seen.
CRect VantorFrameworkView::ToShownRect(const XYRect& imageRect) const {
  const CRect& bounds = GetBounds();
  const IntRect rect =
      view_->GetViewRect(imageRect).Clip(bounds.left, bounds.top, bounds.right, bounds.bottom);
  return {rect.x, rect.y, rect.x + rect.width, rect.y + rect.height};
}

Point<double> VantorFrameworkView::GetVisibleOrigin() const { return ToImage(GetScrollPosition()); }

Point<double> VantorFrameworkView::GetVisibleSize() const {
  const Point<double> zoom = view_->GetZoom();
  // A pane 500 wide at a zoom of 2 shows 250 image pixels.
  return {GetBounds().GetWidth() / zoom.x, GetBounds().GetHeight() / zoom.y};
}

void VantorFrameworkView::ScrollTo(const Point<double>& topLeft, bool live) {
  Point<double> target = topLeft;
  view_->ImageToView(target);
  CPoint position = Round(target);
  // A live scroll is left to the framework as a whole. The steps below do the same by hand for the
  // other case: limit the position, store it and report the change.
  if (live) return CView::ScrollTo(position, true, true);
  ClampScrollPosition(position);
  // Has to be taken after clamping and before the new position is stored, or it would report a
  // distance that wasn't scrolled, or zero.
  const CPoint delta = position - GetScrollPosition();
  SetScrollPosition(position);
  ScrollChanged(position, delta, {GetBounds().GetWidth(), GetBounds().GetHeight()},
                GetScrollRange());
}

void VantorFrameworkView::UpdateScrollSize(bool keep) {
  if (!view_) return;
  const IntSize size = view_->GetImageViewSize();
  const CRect frame = GetFrame();
  // The content is never smaller than the frame, side by side: a frame of 800 by 600 with a
  // picture shown at 1000 by 400 gives 1000 by 600, which leaves room to scroll in one direction
  // only.
  SetContentRect(
      {0, 0, std::max(frame.GetWidth(), size.width), std::max(frame.GetHeight(), size.height)},
      keep);
}

void VantorFrameworkView::ResizeWithParent(const CRect& delta) {
  // The base class goes first, because UpdateScrollSize reads the frame that it has just resized.
  CScrollPane::ResizeWithParent(delta);
  UpdateScrollSize(false);
  if (view_) view_->UpdateOrigin();
}

Point<double> VantorFrameworkView::GetMouseImagePoint() const {
  return ToImage(ScreenToLocal(GetMouseLocation()));
}

void VantorFrameworkView::ViewToScreen(IntPoint& point) const {
  const CPoint screen = LocalToScreen({point.x, point.y});
  point = {screen.x, screen.y};
}

void VantorFrameworkView::ScreenToView(IntPoint& point) const {
  const CPoint local = ScreenToLocal({point.x, point.y});
  point = {local.x, local.y};
}

// Drawing

void VantorFrameworkView::Draw(const CDrawRequest& request) {
  if (!HasPicture()) return CScrollPane::Draw(request);
  // Only the part of the request inside the bounds is drawn, and the layers expect it in image
  // coordinates.
  const CRect area = GetBounds().Intersect(request.GetBounds());
  XYRect rect{double(area.left), double(area.top), double(area.GetWidth()),
              double(area.GetHeight())};
  view_->ViewToImageRect(rect);
  view_->DrawLayers(rect);
}

void VantorFrameworkView::InvalidateImageRect(const XYRect& rect) {
  InvalidateRegion(ToShownRect(rect));
}

void VantorFrameworkView::ValidateImageRect(const XYRect& rect) {
  ValidateRegion(ToShownRect(rect));
}

std::unique_ptr<Calvora::PlatformDrawer> VantorFrameworkView::MakeDrawer() {
  // The drawer keeps a reference to the port, so there must be one now and it must outlast the
  // drawer.
  return std::make_unique<PlatformDrawerImp>(*GetPort(), host_);
}

bool VantorFrameworkView::BeginImmediateDrawing(const XYRect& rect) {
  // On false no focus was taken, and the caller must not draw.
  if (!IsShown() || !GetPort()) return false;
  // A scope left from an earlier call must end before the next begins. Without this line the
  // assignment would build the new scope first and then destroy the old one, which would undo the
  // new one's setup of the port.
  immediateDrawing_.reset();
  immediateDrawing_ = std::make_unique<CPortFocusScope>(*this);
  // Narrows the clip that the scope has set instead of replacing it, so drawing stays within what
  // the pane may show.
  GetPort()->SetClip(IntersectRegions(GetPort()->GetClip(), ToShownRect(rect)));
  return true;
}

void VantorFrameworkView::EndImmediateDrawing() { immediateDrawing_.reset(); }

// Idle ticks

void VantorFrameworkView::StartIdleTimer(int) { idleTimer_.Start(); }
void VantorFrameworkView::StopIdleTimer() { idleTimer_.Stop(); }

void VantorFrameworkView::OnIdleTimer(CTimer*, double, double, void* view) {
  // view_ isn't checked, so the timer may run only while there is a layered view.
  static_cast<VantorFrameworkView*>(view)->view_->IdleLayers();
}

}  // namespace Project
