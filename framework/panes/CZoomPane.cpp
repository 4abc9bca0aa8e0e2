/*
 * Turns clicks, drags and the wheel into changes of a scale pane's zoom. A request passes through
 * SetZoom, which holds it within the limits, ends the fit mode and hands it to SetScale;
 * ScaleChanged then brings zoom_ up to date and calls ZoomChanged if it differs. The limits depend
 * on the document's size, so UpdateZoomLimits has to run before the first SetZoom and again when
 * that size changes.
 */
#include "framework/panes/CZoomPane.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/panes/CPanner.h"
#include "framework/panes/CSystemButton.h"
#include "framework/panes/CZoomTracker.h"

namespace Vantor {
namespace {

const CPaneBuilder<CZoomPane> builder("CZoomPane");

// Has to stay in ascending order, since NextZoomIn and NextZoomOut do binary searches in it.
constexpr double kSteps[] = {0.001, 0.005, 0.01, 0.025, 0.0625, 0.125, 0.25, 1.0 / 3, 0.5, 2.0 / 3,
                             1,     2,     3,    4,     6,      8,     10,   12,      16};

// How far the system draws, and how far points can be told.
constexpr std::int32_t kMostPixels = 32000;
constexpr std::int32_t kMostBigPixels = 0x3FFFFFFF;

constexpr std::int32_t kLeastDrag = 5;  // in either direction; less is a click

// One tenth of the way on from `from` to `to`, counted from whichever tenth the zoom is at.
double NextTenth(double zoom, double from, double to) {
  // From 1 to 2, a zoom of 1.24 is nearest to the second tenth and so goes to 1.3. The way may
  // also lead down: from 2 to 1, 1.5 goes to 1.4. The two ends must differ, or this divides by
  // zero.
  const double tenths = RoundNearest((zoom - from) / (to - from) * 10) + 1;
  return std::lerp(from, to, std::clamp(tenths / 10, 0.0, 1.0));
}

}  // namespace

CZoomPane::CZoomPane(CView* parent, CViewParams& params)
    : CScalePane(parent, params),
      zoom_(GetScale().x),
      minimumSetting_(params.GetZoomMin(0.0625)),
      maximumSetting_(params.GetZoomMax(16)) {
  SetDrawParts(true);
  // Both limits are still 0 here, and SetZoom would clamp any zoom to them, so they are worked out
  // first.
  CZoomPane::UpdateZoomLimits();
  double zoom = 0;
  // A zoom among the parameters yields to the fit mode, which SetZoom would end.
  if (!IsFitInView() && params.FindDouble("zoom", zoom) && zoom > 0) CZoomPane::SetZoom(zoom);
}

CZoomPane::~CZoomPane() {
  // A pane that goes while the mouse is inside gets no MouseLeave to undo what MouseEnter did.
  if (mouseInside_) ReleaseButtonSpaceKey();
}

// The zoom

void CZoomPane::SetZoom(double zoom, const Anchor& anchor) {
  // In this order the minimum wins should the limits ever cross, a case that std::clamp does not
  // allow.
  zoom = std::max(std::min(zoom, maximumZoom_), minimumZoom_);
  // A request that comes to the present zoom ends here, so neither the fit mode nor the position
  // changes.
  if (zoom == zoom_) return;
  StopFitInView();
  SetScale({.scale = CScalePair{zoom, zoom}, .anchor = anchor});
}

void CZoomPane::ScaleChanged() {
  // The new scale is stored before ZoomChanged runs, so an override already sees it in GetZoom.
  if (std::exchange(zoom_, GetScale().x) != GetScale().x) ZoomChanged();
}

void CZoomPane::ZoomIn(const Anchor& anchor) {
  if (zoom_ < maximumZoom_) SetZoom(NextZoomIn(zoom_), anchor);
}

void CZoomPane::ZoomOut(const Anchor& anchor) {
  if (zoom_ > minimumZoom_) SetZoom(NextZoomOut(zoom_), anchor);
}

double CZoomPane::NextZoomIn(double zoom) const {
  if (zoom >= maximumZoom_) return zoom;
  // Finds the first step above the zoom: 1 and 1.5 both lead to 2. The step may lie beyond the
  // maximum, as SetZoom does the clamping.
  const double* next = std::upper_bound(std::begin(kSteps), std::end(kSteps), zoom);
  return next == std::end(kSteps) ? next[-1] : *next;
}

double CZoomPane::NextZoomOut(double zoom) const {
  if (zoom <= minimumZoom_) return zoom;
  // Finds the first step that is not below the zoom, so the one before it is truly smaller: 1
  // leads to 2/3, and 1.5 to 1.
  const double* next = std::lower_bound(std::begin(kSteps), std::end(kSteps), zoom);
  return next == std::begin(kSteps) ? *next : next[-1];
}

void CZoomPane::ZoomToRect(const CRect& rect, bool noEnlarge) {
  if (rect.IsEmpty()) return;
  // The anchor is wanted in base units, so the middle is converted while the old scale still
  // holds.
  CPoint middle = GetMiddle(rect);
  ImageToBase(middle, Floor);
  const double width = FitScaleX(GetBounds().GetWidth() - 2 * GetFitCushion());
  const double height = FitScaleY(GetBounds().GetHeight() - 2 * GetFitCushion());
  // A rectangle half as wide as the content allows twice the scale that fits the whole width. The
  // smaller result is taken so that both sides fit.
  const double zoom = std::min(width * GetContent().GetWidth() / rect.GetWidth(),
                               height * GetContent().GetHeight() / rect.GetHeight());
  // With noEnlarge a result above 1 is dropped, not cut down to 1: the zoom then stays as it was.
  if (!noEnlarge || zoom <= 1) SetZoom(zoom, middle);
}

double CZoomPane::GetFitZoom() const {
  return std::min(FitScaleY(GetBounds().GetHeight() - 2 * GetFitCushion()),
                  FitScaleX(GetBounds().GetWidth() - 2 * GetFitCushion()));
}

void CZoomPane::SetPrintSize(bool on) {
  constexpr CScalePair kScreen = {72, 72};
  if (std::exchange(printSize_, on) == on) return;
  StopFitInView();
  // Tells afterwards whether SetScale has already led to ZoomChanged through ScaleChanged, so that
  // it is called once and not twice.
  const double former = zoom_;
  SetScale({.scale = CScalePair{}, .localResolution = on ? kScreen : GetBaseResolution()});
  if (zoom_ == former) ZoomChanged();  // the document has another size all the same
  UpdateZoomLimits();
}

void CZoomPane::ActualPixels() {
  // Goes first because it sets a scale of its own, which would undo the zoom of 1.
  SetPrintSize(false);
  SetZoom(1);
}

// The smaller side keeps at least one pixel, and the larger one as many as there can be.
void CZoomPane::UpdateZoomLimits() {
  minimumZoom_ = std::max(minimumSetting_, FitScaleLarger(1));
  maximumZoom_ = std::min(maximumSetting_,
                          FitScaleSmaller(HasBigCoordinates() ? kMostBigPixels : kMostPixels));
  // Asking for the present zoom moves it only if it now lies outside the limits. The fit mode is
  // left out, since a clamped zoom would end it.
  if (!IsFitInView()) SetZoom(zoom_);
}

// Drawing

void CZoomPane::DrawContent(const CDrawRequest& request) {
  GetPort()->FillRegion(request.GetRegion(), *CDrawTools::Get()->GetWhiteBrush());
}

void CZoomPane::DrawFrame(const CDrawRequest& request) {
  GetPort()->FillRegion(request.GetRegion(), *CDrawTools::Get()->GetWorkspaceBrush());
  const CRect& image = GetContent();
  if (image.IsEmpty()) return;
  // Grown by one pixel, the line runs around the image and covers none of it.
  GetPort()->FrameRect(GrowBy(image, {1, 1, 1, 1}), *CDrawTools::Get()->GetBlackPen());
}

// The mouse

void CZoomPane::MouseEnter(const CEventInfo&) {
  // The flag lets a repeated MouseEnter suppress the key only once, so that one release is enough.
  if (!std::exchange(mouseInside_, true)) SuppressButtonSpaceKey();
}

void CZoomPane::MouseLeave() {
  if (std::exchange(mouseInside_, false)) ReleaseButtonSpaceKey();
}

// Elsewhere the space bar may be pressing a button.
bool CZoomPane::WantsToPan(const CEventInfo& event) const {
  // With the mouse inside, the target does not matter. Outside, a CSystemButton as target keeps
  // the space bar for itself; no target at all does not hinder panning.
  return event.modifiers.HasSpaceBar() &&
         (mouseInside_ || !dynamic_cast<CSystemButton*>(CMessenger::GetTarget()));
}

void CZoomPane::AdjustCursor(const CEventInfo& event) {
  // Alt is asked first, as in HandlePrimaryDown: with both keys down the cursor and the click
  // agree on zooming out.
  if (event.modifiers.HasAlt()) return CSystemCursor::GetZoomOut().Set();
  if (event.modifiers.HasControl()) return CSystemCursor::GetZoomIn().Set();
  WantsToPan(event) ? CSystemCursor::GetOpenHand().Set() : CSystemCursor::GetCross().Set();
}

void CZoomPane::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (event.modifiers.HasControl() || event.modifiers.HasAlt()) {
    return ZoomTrack(event, event.modifiers.HasAlt());
  }
  WantsToPan(event) ? Pan(event) : PlainClick(event);
}

void CZoomPane::ZoomTrack(const CMouseButtonEvent& event, bool zoomOut) {
  CPoint anchor = event.location;
  // Converted before the drag, which may scroll the view under the mouse.
  ImageToBase(anchor, Floor);
  if (zoomOut) return ZoomOut(anchor);
  CZoomTracker tracker(this, kTrack_AutoScrollX | kTrack_AutoScrollY | kTrack_Idle | kTrack_Clamp);
  if (!tracker.Track(event)) return;
  const CRect& rect = tracker.GetRect();
  // The rectangle counts the pixels at both ends: moving by 4 makes it 5 wide and a drag, moving
  // by 3 is still a click. Without a move it is empty.
  const bool isDrag = rect.GetWidth() >= kLeastDrag || rect.GetHeight() >= kLeastDrag;
  isDrag ? ZoomToRect(rect, false) : ZoomIn(anchor);
}

void CZoomPane::Pan(const CMouseButtonEvent& event) {
  CSystemCursor::Get<kCursor_ClosedHand>().Set();
  CPanner(this).Track(event);
}

bool CZoomPane::DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) {
  if (!CanAct() || !event.modifiers.HasAlt()) {
    return CScalePane::DoWheel(event, axis, lines);
  }
  // With the page modifier each call goes a whole step; otherwise it goes a tenth of the way
  // between two steps. Only the sign of the lines counts, not their number.
  if (event.modifiers.HasWheelPage()) {
    if (lines > 0) ZoomOut();
    if (lines < 0) ZoomIn();
  } else if (lines > 0) {
    const double lower = NextZoomOut(zoom_);
    // Found from the lower step and not from the zoom, so that a zoom right on a step uses the
    // interval below it: 1 moves from 1 towards 2/3, and 1.5 from 2 towards 1, to 1.4.
    const double upper = NextZoomIn(lower);
    if (upper > lower) SetZoom(NextTenth(zoom_, upper, lower));
  } else if (lines < 0) {
    const double upper = NextZoomIn(zoom_);
    const double lower = NextZoomOut(upper);
    if (upper > lower) SetZoom(NextTenth(zoom_, lower, upper));
  }
  // Taken even when a limit stops the zoom, so the wheel does not go on to scroll.
  return true;
}

CView* CPaneBuilder<CZoomPane>::Build(CView* parent, CViewParams& params) {
  return new CZoomPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
