/*
 * Draws the outline of the marquee and, with the transform tool, the handles of a floating
 * selection. The layer keeps no copy: Draw asks the marquee manager for the selection each time,
 * and the messages only serve to work out which parts of the image must be redrawn. Those
 * rectangles all pass through Refresh, which widens them by a margin that depends on the zoom.
 */
#include "engine/selection/SelectionLayer.h"

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/SelectionGeometry.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 0;
constexpr Color kWhite{255, 255, 255, 255};

}  // namespace

SelectionLayer::SelectionLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, true), document_(document), view_(view) {
  MarqueeModeManager& marquee = *document.GetData().GetMarqueeModeManager();
  // The layer is three kinds of listener at once; each cast picks the overload for one message.
  marquee.AddListener(static_cast<Listener<ChangeMarqueeSelectionMessage const&>*>(this));
  marquee.AddListener(static_cast<Listener<ClearMarqueeSelectionMessage const&>*>(this));
  marquee.AddListener(static_cast<Listener<NewMarqueeSelectionMessage const&>*>(this));
}

void SelectionLayer::Draw(const XYRect&, PlatformDrawer& drawer) {
  const DocumentData& data = document_.GetData();
  const SurfaceSelection* selection = data.GetMarqueeModeManager()->GetSelection();
  if (!selection || !data.GetShowEdges()) return;
  const Matrix3 toView = view_.GetImageToViewMatrix();
  const SelectionGeometry geometry(*selection, toView);

  drawer.SetPenWidth(1);
  drawer.SetColor(kBlack);
  drawer.SetDotted(true);
  for (const Segment& segment : geometry.GetOutlineSegments()) DrawSegment(segment, drawer);
  // Before the return below, so that the dotted pen is not left on, and the frames of the handles
  // are solid.
  drawer.SetDotted(false);
  if (!selection->IsFloating() || data.GetTool() != ToolID::kTransform) return;
  for (const auto& [node, box] : geometry.GetHandles(true)) {
    // Only the corner is rounded. Rounding the far edge as well could make a handle of 6 units
    // come out as 5 or 7, depending on where it lies.
    const IntPoint corner = RoundPoint({box.x, box.y});
    drawer.FillFrameRect({corner.x, corner.y, int(box.width), int(box.height)}, kBlack, kWhite);
  }
}

void SelectionLayer::Refresh(const XYRect& area, bool deferred) const {
  view_.RefreshRect(Grow(area, GetRedrawMargin(view_.GetZoom().x)), deferred);
}

void SelectionLayer::RefreshBoth(const SurfaceSelection& selection) const {
  Refresh(selection.GetBounds(true, true), true);
  // A floating selection has a second rectangle to redraw, got with false as the last argument.
  if (selection.IsFloating()) Refresh(selection.GetBounds(true, false), true);
}

void SelectionLayer::HandleMessage(NewMarqueeSelectionMessage const& message) {
  if (IsEnabled()) RefreshBoth(*message.selection);
}

void SelectionLayer::HandleMessage(ClearMarqueeSelectionMessage const& message) {
  if (IsEnabled()) RefreshBoth(*message.selection);
}

void SelectionLayer::HandleMessage(ChangeMarqueeSelectionMessage const& message) {
  if (!IsEnabled()) return;
  const SurfaceSelection& previous = *message.previous;
  const SurfaceSelection& current = *message.current;
  XYRect before = previous.GetBounds(true, true);
  const XYRect after = current.GetBounds(true, true);
  // Equal bounds need no redraw, unless the selection went to another plane.
  if (before != after || previous.GetDestinationSurface() != current.GetDestinationSurface()) {
    Refresh(before.Union(after), false);
  }
  if (previous.IsFloating() && current.IsFloating()) {
    XYRect floating = previous.GetBounds(true, false);
    const XYRect moved = current.GetBounds(true, false);
    // One rectangle takes in the old and the new place: moving from 10..20 to 15..25 redraws
    // 10..25, so nothing of the old outline stays behind.
    if (floating != moved) Refresh(floating.Union(moved), false);
  } else if (previous.IsFloating()) {
    // The selection floated before and no longer does, so only its old place is left to redraw.
    Refresh(previous.GetBounds(true, false), true);
  } else if (current.IsFloating()) {
    Refresh(current.GetBounds(true, false), true);
  }
}

}  // namespace Calvora
