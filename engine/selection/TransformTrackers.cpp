/*
 * Turns and scales the floating selection while the mouse drags. A press opens an interactive
 * change and keeps a copy of the selection in press_. Each move works out the turn or scale since
 * the press, applies it to a fresh copy of press_ and hands that to UpdateFloating, so what Shift
 * or Alt did to one move doesn't carry over to the next. EndDrag closes the change. Drags are
 * measured through the inverse of the destination matrix, on the plane instead of in the picture,
 * where perspective would distort them.
 */
#include "engine/selection/TransformTrackers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/geometry/PointTransfer.h"
#include "engine/selection/PixelArea.h"
#include "engine/selection/SelectionGeometry.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

namespace {

// What dragging a handle toward larger plane coordinates does to the size.
struct HandleAxes {
  int x;
  int y;
};
constexpr std::array<HandleAxes, kNoNode> kHandleAxes{
    {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};

NodeID GetOppositeHandle(NodeID handle) { return (handle + 4) % 8; }

Point<double> GetMiddle(const SurfaceSelection& selection) {
  // Corners 0 and 3 lie diagonally across from each other, so their mean is the middle.
  const Quad q = selection.GetDestinationQuad(true);
  return (q[0] + q[3]) * 0.5;
}

}  // namespace

void MarqueeRotateTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  if (const SurfaceSelection* selection = GetMarquee().GetSelection();
      selection && selection->IsFloating()) {
    PlatformCursors::SetCursor(static_cast<CursorID>(static_cast<int>(CursorID::kRotateFirst) +
                                                     GetOctant(point, GetMiddle(*selection))));
  }
  HelperText::Get().ShowTemporary(kHelpRotateFloating);
  if (hover) return;
  GetFloating().BeginInteractive(FloatingChange::kRotate, GetZoom());
  if (!GetFloating().IsInteractive()) return;
  BeginDrag(modifiers, point);
  // Filled only once the change is interactive, which is why Track asks IsInteractive before it
  // reads press_.
  press_ = *GetMarquee().GetSelection();
}

void MarqueeRotateTracker::Track(int modifiers, const Point<double>& point) {
  if (!FollowMouse(modifiers, point) || !GetFloating().IsInteractive()) return;
  XYRect bounds;
  Quad::GetBounds(bounds, press_->GetDestinationQuad(true));
  const Matrix3 toPlane = Invert(press_->GetDestinationMatrix());
  const Point<double> centre =
      MapPoint({bounds.x + bounds.width / 2, bounds.y + bounds.height / 2}, toPlane);
  const double turn = GetLineAngle(centre, MapPoint(point, toPlane)) -
                      GetLineAngle(centre, MapPoint(anchor_, toPlane));
  // With turn_ at 170 and a new reading of -170, the remainder of -340 is 20, so turn_ goes on to
  // 190 instead of jumping back.
  turn_ += std::remainder(turn - turn_, 360);  // the short way on from the last move
  double angle = press_->GetAngle() + turn_;
  constexpr double kStep = 15;
  // Steps are cut toward zero: 52.4 gives 45. Rounding to whole degrees first lets 44.6 count as
  // 45 and not drop to 30.
  if (modifiers & kShift) angle = std::trunc(std::round(angle) / kStep) * kStep;
  SurfaceSelection turned = *press_;
  turned.SetAngle(angle);
  GetFloating().UpdateFloating(turned);
}

void MarqueeRotateTracker::EndDrag() { GetFloating().EndInteractive(); }

void MarqueeScaleTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  MarqueeModeManager& marquee = GetMarquee();
  if (!marquee.IsFloating()) return;
  handle_ = SelectionGeometry(*marquee.GetSelection()).HitTestHandle(point, GetZoom());
  constexpr std::array kCursors{CursorID::kResizeHorizontal, CursorID::kResizeDown,
                                CursorID::kResizeVertical, CursorID::kResizeUp};
  // Opposite directions share a cursor: octants 1 and 5 both give entry 1.
  PlatformCursors::SetCursor(kCursors[GetOctant(point, GetMiddle(*marquee.GetSelection())) % 4]);
  if (handle_ == kNoNode) return;
  HelperText::Get().ShowTemporary(kHelpScaleFloating);
  if (hover) return;

  GetFloating().BeginInteractive(FloatingChange::kScale, GetZoom());
  if (!GetFloating().IsInteractive()) return;
  BeginDrag(modifiers, point);
  press_ = *marquee.GetSelection();
  // FindOtherSurface reads press_, so press_ must be set by now. The move comes before fixedPoint_
  // is taken, so that the point is measured on the plane the selection ends up on.
  if (Surface* surface = FindOtherSurface(point)) press_->MoveDestinationToSurface(surface);
  fixedPoint_ = SelectionGeometry(*press_).GetHandleCentre(GetOppositeHandle(handle_), false);
}

// A plane joined to the selection's that the mouse has gone over to.
Surface* MarqueeScaleTracker::FindOtherSurface(const Point<double>& point) const {
  for (Surface* surface : GetDocument().GetData().GetSurfacesModeManager()->GetSurfaces()) {
    if (surface->GetRelations() != press_->GetDestinationSurface()->GetRelations() ||
        !IsPointInQuad(surface->GetBox().GetQuad(), point)) {
      continue;
    }
    // The plane under the mouse is selected even if the selection already lies on it. Null then
    // just means that nothing has to move.
    SelectOnly(GetDocument(), surface);
    return surface == press_->GetDestinationSurface() ? nullptr : surface;
  }
  return nullptr;
}

void MarqueeScaleTracker::Track(int modifiers, const Point<double>& point) {
  if (!FollowMouse(modifiers, point) || !GetFloating().IsInteractive()) return;
  if (Surface* surface = FindOtherSurface(point)) {
    // Both points belong to the former plane and must be carried over before press_ leaves it;
    // otherwise the next measurement would mix two planes.
    const Surface* former = press_->GetDestinationSurface();
    anchor_ = TransferPointToSurfaceByMeasure(former, surface, anchor_);
    fixedPoint_ = TransferPointToSurfaceByMeasure(former, surface, fixedPoint_);
    press_->MoveDestinationToSurface(surface);
  }
  const Matrix3 toDestination = Invert(press_->GetDestinationMatrix());
  SurfaceSelection scaled = *press_;
  scaled.SetScale(
      GetScale(MapPoint(point, toDestination) - MapPoint(anchor_, toDestination), modifiers));
  // SetScale leaves the opposite handle displaced, so the centre is shifted by as much as that
  // handle went astray. If a width of 100 grows to 120 about its centre, the left handle goes from
  // 0 to -10; moving the centre by 10 puts it back at 0.
  if (!(modifiers & kAlt)) {
    const Matrix3 toPlane =
        press_->GetDestinationSurface()->GetImageToSurfaceMatrix(press_->GetSourceSurface());
    const Point<double> moved =
        SelectionGeometry(scaled).GetHandleCentre(GetOppositeHandle(handle_), false);
    scaled.SetCenter(scaled.GetCenter() + MapPoint(fixedPoint_, toPlane) -
                     MapPoint(moved, toPlane));
  }
  GetFloating().UpdateFloating(scaled);
}

Point<double> MarqueeScaleTracker::GetScale(Point<double> way, int modifiers) const {
  const auto [x, y] = kHandleAxes[handle_];
  // With the centre fixed both sides move, so a drag of 10 must add 20 to the size.
  if (modifiers & kAlt) way = way * 2;
  // The signs turn an outward drag into growth: the left handle pulled by -10 adds 10. A zero
  // leaves that side's scale as it was.
  way = {way.x * x, way.y * y};
  const Point<double> size = press_->GetDestinationSize();
  const Point<double> scale = press_->GetScale();
  if (!(modifiers & kShift) || x == 0 || y == 0) {
    return {(size.x + way.x) / size.x * scale.x, (size.y + way.y) / size.y * scale.y};
  }
  // Both sides grow in proportion, by what the smaller part of the way demands.
  const double growth = way.y > way.x ? way.x / size.x : way.y / size.y;
  const double grown = (1 + growth) * std::max(scale.x, scale.y);
  return {grown, grown};
}

void MarqueeScaleTracker::EndDrag() { GetFloating().EndInteractive(); }

}  // namespace Calvora
