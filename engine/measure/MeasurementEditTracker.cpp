/*
 * Drags one end of a measurement or the whole of it, and makes new ones. Start finds out which end
 * was grabbed, and on a press StartDrag notes the measures that a moved whole must keep. Track
 * adds a new measurement or a copy only after the dead zone is left, then hands each move to
 * MoveEnd or MoveWhole, which change the measurement through the manager. Finish records an undo
 * step for a measurement that was there before; a new one has its step from Add.
 */
#include "engine/measure/MeasurementEditTracker.h"

#include <cmath>

#include "engine/geometry/PointTransfer.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/measure/MeasurementDeeds.h"
#include "engine/measure/MeasurementGeometry.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

constexpr int kUnits = SurfaceProjectionData::kMeasurementUnits;

struct Hint {
  int cursor;  // counted from kMeasureFirst
  HelperTextID text;
};
constexpr Hint kCreate{0, kHelpCreateMeasurement};
constexpr Hint kEnd{1, kHelpEditMeasurement};
constexpr Hint kLine{2, kHelpMoveMeasurement};
constexpr Hint kCopy{3, kHelpMoveMeasurement};

}  // namespace

MeasurementEditTracker::MeasurementEditTracker(Document& document, LayeredView& view,
                                               Measurement* measurement, Surface* plane)
    : Tracker(view),
      document_(document),
      measurement_(measurement),
      plane_(measurement ? measurement->GetSurface() : plane),
      isNew_(!measurement) {
  if (measurement) startEnds_ = measurement->GetEnds();
}

MeasurementEditTracker::~MeasurementEditTracker() {
  if (!hidesAgain_) return;
  try {
    document_.GetData().SetShowMeasurements(false);
  } catch (...) {  // it is hidden, if not everywhere at once
  }
}

void MeasurementEditTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  // Without a measurement end_ keeps its initial 1, so the second end of the new one follows the
  // mouse.
  if (measurement_) {
    end_ = HitTestMeasurementEnds({*measurement_}, point, GetView().GetZoom().x);
  }
  hover ? ShowHint(modifiers) : StartDrag(modifiers);
}

void MeasurementEditTracker::ShowHint(int modifiers) const {
  // Creating is tested first, because end_ is 1 then too and would pass for a grabbed end.
  const Hint hint = !measurement_        ? kCreate
                    : end_ != kNoEnd     ? kEnd
                    : (modifiers & kAlt) ? kCopy
                                         : kLine;
  PlatformCursors::SetCursor(
      static_cast<CursorID>(static_cast<int>(CursorID::kMeasureFirst) + hint.cursor));
  HelperText::Get().ShowTemporary(hint.text);
}

void MeasurementEditTracker::StartDrag(int modifiers) {
  if (end_ == kNoEnd) {
    if (const SurfaceProjectionData* projection = FindProjection(plane_)) {
      extent_ = {projection->MeasureAlongVPs(anchor_, startEnds_.first, kUnits, true),
                 projection->MeasureAlongVPs(startEnds_.first, startEnds_.second, kUnits, true)};
    }
    // Alt counts for copying only at the press, and only on a plane that can be measured;
    // elsewhere the copy couldn't be moved off the original.
    copies_ = extent_ && (modifiers & kAlt);
  } else if (measurement_) {
    HelperText::Get().ShowTemporary(kHelpDragMeasurementEnd);
  }
  if (!document_.GetData().GetShowMeasurements()) {
    hidesAgain_ = true;
    document_.GetData().SetShowMeasurements(true);
  }
}

bool MeasurementEditTracker::HasLeftDeadZone(const Point<double>& point) const {
  const double zoom = GetView().GetZoom().x;
  // In picture pixels: 1 from zoom 1 up, and more in a reduced view, where zoom 0.5 gives 1 + 2 /
  // 0.5 = 5, or 2.5 on screen.
  const double reach = zoom < 1 ? 1 + 2 / zoom : 1;
  return std::abs(point.x - anchor_.x) > reach || std::abs(point.y - anchor_.y) > reach;
}

void MeasurementEditTracker::Track(int modifiers, const Point<double>& point) {
  dragging_ = dragging_ || HasLeftDeadZone(point);
  if (!dragging_) return;
  if (!measurement_) {
    // Already drawn to the mouse, so the check below ends this call unless a key is held that
    // MoveEnd has to apply.
    Add({anchor_, point});
    last_ = point;
  } else if (copies_) {
    copies_ = false;
    // The copy's own step covers the whole drag, so Finish must not add an edit step.
    isNew_ = true;
    Add(startEnds_);
  }
  if (IsSamePoint(last_, point) && modifiers == lastModifiers_) return;
  Tracker::Track(modifiers, point);
  lastModifiers_ = modifiers;
  end_ == kNoEnd ? MoveWhole(modifiers, point) : MoveEnd(modifiers, point);
  last_ = point;
}

void MeasurementEditTracker::Add(const Segment& ends) {
  auto measurement = std::make_unique<Measurement>(plane_, ends.first, ends.second);
  Measurement* added = measurement.get();
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<AddMeasurementDeed>(document_, std::move(measurement)));
  measurement_ = added;
}

void MeasurementEditTracker::MoveEnd(int modifiers, const Point<double>& point) {
  constexpr double kAngleStep = 15;
  // A new measurement has no startEnds_ for Shift or Alt to refer to, so only Control counts.
  if (isNew_) modifiers &= kControl;
  Segment ends = measurement_->GetEnds();
  Point<double>& moved = end_ == 0 ? ends.first : ends.second;
  const Point<double>& fixed = end_ == 0 ? ends.second : ends.first;
  moved = point;
  // Where nothing can be measured, no key has a meaning.
  if (const SurfaceProjectionData* projection = FindProjection(plane_)) {
    if (modifiers & kAlt) {
      moved = MeetingPoint(GetPerpendicularThrough(point, startEnds_), startEnds_, point);
    } else if (modifiers & (kShift | kControl)) {
      // Shift alone takes the angle of the mouse and the old length, Control alone the mouse's
      // distance and a rounded angle: 52 / 15 rounds to 3, so 45 degrees. Together they fix both.
      double angle = projection->MeasureAngle(fixed, point);
      if (modifiers & kControl) angle = std::round(angle / kAngleStep) * kAngleStep;
      const double length =
          GetMeasuredLength(*projection, (modifiers & kShift) ? startEnds_ : Segment{fixed, point});
      moved = projection->PointFromAngleAndLength(fixed, angle, length, kUnits);
    }
  }
  document_.GetData().GetMeasurementManager()->ApplyMeasurementEdits(
      {{measurement_, plane_, ends}});
}

// The plane under the mouse, the measurement's own one before others.
Surface* MeasurementEditTracker::FindTarget(const Point<double>& point) const {
  const auto contains = [&](const Surface* surface) {
    return SurfaceGeometry(surface).ContainsPoint(point);
  };
  Surface* current = measurement_->GetSurface();
  if (contains(current)) return current;
  SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  for (Surface* surface : planes.GetSurfaces()) {
    if (!contains(surface) || !FindProjection(surface)) continue;
    if (!surface->IsSelected()) planes.SetSelection({surface});
    return surface;
  }
  // Off every usable plane the measurement stays on its present one, which is measured beyond its
  // edge.
  return current;
}

void MeasurementEditTracker::MoveWhole(int modifiers, const Point<double>& point) {
  if (!extent_) return;
  Surface* target = FindTarget(point);
  if (target != measurement_->GetSurface()) {
    // Shift measures from the anchor on the target plane, so the anchor has to go over with the
    // measurement, before the manager changes its plane.
    anchor_ = TransferPointToSurface(measurement_->GetSurface(), target, anchor_);
  }
  const SurfaceProjectionData* projection = FindProjection(target);
  if (!projection) return;
  Point<double> grabbed = point;
  if (modifiers & kShift) {
    VPMeasures way = projection->MeasureAlongVPs(anchor_, point, kUnits, true);
    KeepLarger(way.begin()->second, way.rbegin()->second);
    grabbed = projection->PointFromVPMeasures(anchor_, way, kUnits);
  }
  // Remapped afresh from the plane at the press on each move, so crossing several planes doesn't
  // pile up changes, and extent_ itself stays as it was.
  Extent extent = *extent_;
  RemapMeasuresToSurface(plane_, target, extent.toEnd0);
  RemapMeasuresToSurface(plane_, target, extent.toEnd1);
  const Point<double> end0 = projection->PointFromVPMeasures(grabbed, extent.toEnd0, kUnits);
  const Point<double> end1 = projection->PointFromVPMeasures(end0, extent.toEnd1, kUnits);
  document_.GetData().GetMeasurementManager()->ApplyMeasurementEdits(
      {{measurement_, target, {end0, end1}}});
}

void MeasurementEditTracker::Finish(int, const Point<double>&) {
  if (isNew_ || !dragging_) return;
  document_.GetData().GetUndoer().AddDeed(std::make_shared<EditMeasurementDeed>(
      document_, std::vector{MeasurementState{measurement_, plane_, startEnds_}}));
}

}  // namespace Calvora
