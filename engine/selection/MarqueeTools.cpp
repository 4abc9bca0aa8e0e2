/*
 * Picks the tracker for a drag from the place of the mouse, the modifiers and the move mode. A
 * null tracker means that no drag follows. Hovering takes the same decisions, but neither
 * duplicates nor clears the selection. Where a copy is to be dragged, Lift makes it first, and the
 * tracker then works on the result.
 */
#include "engine/selection/MarqueeTools.h"

#include "engine/selection/MarqueeSelectTracker.h"
#include "engine/selection/MoveSelectionTrackers.h"
#include "engine/selection/SelectionGeometry.h"
#include "engine/selection/TransformTrackers.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

std::unique_ptr<Tracker> SelectionTool::Lift(bool fill, bool hover) {
  if (hover) {
    PlatformCursors::SetCursor(fill ? CursorID::kMoveSelection : CursorID::kCopy);
    HelperText::Get().ShowTemporary(fill ? kHelpFillFromSource : kHelpFloatSelection);
    return nullptr;
  }
  MarqueeModeManager& marquee = GetMarquee();
  // A floating selection and a plain marquee are duplicated by different routes. If either fails,
  // no tracker is made.
  if (!(marquee.IsFloating() ? marquee.GetFloatingCopy().DuplicateFloating(fill)
                             : marquee.Duplicate(true, fill))) {
    PlatformCursors::SetCursor(CursorID::kImpossible);
    return nullptr;
  }
  return fill ? Make<MoveSourceTracker>() : Make<MoveDuplicateTracker>();
}

std::unique_ptr<Tracker> MarqueeTool::Choose(int modifiers, const Point<double>& point,
                                             bool hover) {
  MarqueeModeManager& marquee = GetMarquee();
  // Comes before GetSelection, because ending a gesture can change the selection that is tested
  // below.
  if (!hover) marquee.FinishOpenGesture();
  const SurfaceSelection* selection = marquee.GetSelection();
  const bool isInside = selection && selection->HitTest(true, point);
  const bool lifts = (modifiers & (kControl | kAlt)) || MovesSource();
  if (marquee.IsFloating()) {
    if (isInside) return lifts ? Lift(MovesSource(), hover) : Make<MoveDuplicateTracker>();
    if (modifiers & kAlt) return Make<MarqueeRotateTracker>();
  } else if (isInside) {
    // Over a plain marquee in the other move mode, Control alone lifts with fill, while Alt, with
    // or without Control, lifts the copy. In source mode it is fill either way.
    const bool fills = MovesSource() || !(modifiers & kAlt);
    return lifts ? Lift(fills, hover) : Make<MoveSourceTracker>();
  }
  return ChooseNewSelection(point, hover);
}

std::unique_ptr<Tracker> MarqueeTool::ChooseNewSelection(const Point<double>& point, bool hover) {
  // The plane under the mouse is selected while hovering too, not just at the press.
  if (Surface* surface = FindSurfaceAt(GetDocument(), point)) {
    SelectOnly(GetDocument(), surface);
    return std::make_unique<MarqueeSelectTracker>(GetDocument(), surface, GetView());
  }
  GetDocument().GetData().GetSurfacesModeManager()->DeselectAll();
  if (!hover) {
    const Transaction transaction(GetDocument());
    GetMarquee().ClearSelection();
  }
  PlatformCursors::SetCursor(CursorID::kArrow);
  return nullptr;
}

std::unique_ptr<Tracker> TransformTool::Choose(int modifiers, const Point<double>& point,
                                               bool hover) {
  MarqueeModeManager& marquee = GetMarquee();
  if (!hover) marquee.FinishOpenGesture();
  const SurfaceSelection* selection = marquee.GetSelection();
  if (!selection) return nullptr;
  const bool isInside = selection->HitTest(true, point);
  const bool lifts = (modifiers & (kControl | kAlt)) || MovesSource();
  if (marquee.IsFloating()) {
    // Handles are tested before inside and outside, so one wins on either side of the edge.
    const NodeID handle = SelectionGeometry(*selection).HitTestHandle(point, GetView().GetZoom().x);
    if (handle != kNoNode) return Make<MarqueeScaleTracker>();
    // Outside a floating selection this tool rotates without a key, where the marquee tool asks
    // for Alt.
    if (!isInside) return Make<MarqueeRotateTracker>();
    return lifts ? Lift(MovesSource(), hover) : Make<MoveDuplicateTracker>();
  }
  if (isInside) return lifts ? Lift(MovesSource(), hover) : Make<MoveSourceTracker>();
  if (hover) PlatformCursors::SetCursor(CursorID::kArrow);
  // A press outside a plain marquee leaves it as it is, unlike with the marquee tool, which clears
  // it or draws a new one.
  return nullptr;
}

}  // namespace Calvora
