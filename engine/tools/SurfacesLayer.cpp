/*
 * Draws the planes of a document over its image and asks for a redraw when they change. Messages
 * from the planes' manager end in RefreshNetwork, which only marks an area of the image as stale;
 * the drawing itself happens in Draw. Stale areas are reckoned in image coordinates, while
 * outlines, grid lines and handles are brought into view coordinates before they are drawn. A
 * plane being made lives in the manager's list of creation nodes, which this layer both draws and
 * shortens by key.
 */
#include "engine/tools/SurfacesLayer.h"

#include <algorithm>
#include <cmath>

#include "engine/document/SurfaceDeeds.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/image/ColorLuma.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/SurfacesTool.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 1;
constexpr int kHandleReach = 3;  // view pixels from a handle's middle to its edge

constexpr Color kBlue{255, 79, 128, 255};
constexpr Color kRed{255, 255, 0, 0};
constexpr Color kYellow{255, 255, 255, 0};
constexpr Color kGreen{255, 74, 255, 74};
constexpr Color kWhite{255, 255, 255, 255};
constexpr Color kCreationBlue{255, 0, 0, 255};
constexpr double kOutlineLuma = 0.6;  // of a plane's outline, beside its grid

XYRect GetBounds(const SurfaceBox& box) {
  XYRect bounds;
  Quad::GetBounds(bounds, box.GetQuad());
  return bounds;
}

}  // namespace

SurfacesLayer::SurfacesLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, true), document_(document), view_(view) {
  document.GetData().AddEditingModeListener(this);
  SurfacesModeManager& planes = *document.GetData().GetSurfacesModeManager();
  // The manager overloads AddListener by message type and this class listens to several of them,
  // so each cast picks the one that is meant; a bare `this` would be ambiguous.
  planes.AddListener(static_cast<Listener<AddSurfaceMessage const&>*>(this));
  planes.AddListener(static_cast<Listener<ChangeSurfaceMessage const&>*>(this));
  planes.AddListener(static_cast<Listener<RemoveSurfaceMessage const&>*>(this));
}

void SurfacesLayer::Draw(const XYRect& imageRect, PlatformDrawer& drawer) {
  if (document_.GetData().GetShowEdges()) {
    XYRect viewRect = imageRect;
    view_.ImageToViewRect(viewRect);
    const SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
    for (auto surface = planes.SurfacesBegin(); surface != planes.SurfacesEnd(); ++surface) {
      DrawSurface(**surface, viewRect, drawer);
    }
  }
  DrawCreationNodes(drawer);
}

void SurfacesLayer::DrawSurface(const Surface& surface, const XYRect& viewRect,
                                PlatformDrawer& drawer) const {
  const Matrix3 toView = view_.GetImageToViewMatrix();
  const SurfaceGeometry geometry(&surface, toView);
  if (!Overlap(geometry.GetBounds(), viewRect)) return;

  std::vector<SurfaceGeometry::Handle> handles;
  const Quad outline = geometry.GetOutline(surface.IsSelected() ? &handles : nullptr);
  const Color color = GetOutlineColor(surface);
  drawer.SetPenWidth(1);
  drawer.SetColor(ScaleColorLuma(color, kOutlineLuma));
  DrawOutline(outline, drawer);
  if (!surface.IsSelected()) return;

  drawer.SetColor(color);
  // The clip area is a pixel larger than the part to redraw, so that a line just outside it isn't
  // dropped while its pen still touches the part.
  const XYRect touched = Grow(viewRect, 1);
  const SurfaceProjectionData& data =
      surface.GetRelations()->GetRelationsProjectionData().GetProjectionData(&surface);
  for (const auto& [vanish, lines] : data.GetGridLines()) {
    // Each line is a copy, because ImageToView and ClipSegment work in place and the grid in the
    // projection data must stay in image coordinates.
    for (Segment line : lines) {
      view_.ImageToView(line.first);
      view_.ImageToView(line.second);
      if (ClipSegment(line, touched)) DrawSegment(line, drawer);
    }
  }
  if (document_.GetData().GetEditingMode() != EditingMode::kPlanes) return;
  for (const auto& [id, box] : handles) {
    if (!Overlap(Grow(box, 1), viewRect)) continue;
    // Only the corner is rounded and the size is fixed, so that all handles are 6 pixels wide: a
    // box at x = 10.6 is filled from 11 to 17.
    const IntPoint corner = RoundPoint({box.x, box.y});
    drawer.FillFrameRect({corner.x, corner.y, 2 * kHandleReach, 2 * kHandleReach}, kBlue, kWhite);
  }
}

Color SurfacesLayer::GetOutlineColor(const Surface& surface) const {
  if (document_.GetData().GetEditingMode() != EditingMode::kPlanes) return kGreen;
  SurfaceRelationsProjectionData& network = surface.GetRelations()->GetRelationsProjectionData();
  switch (network.cameraStatus) {
    case SurfaceRelationsProjectionData::kSolved:
      return kBlue;
    // Here the colour depends on the plane and not on its network alone: yellow when its own
    // projection data is valid, red when it isn't.
    case SurfaceRelationsProjectionData::kTwoKnown:
      return network.GetProjectionData(&surface).valid ? kYellow : kRed;
    default:
      return kRed;
  }
}

void SurfacesLayer::DrawCreationNodes(PlatformDrawer& drawer) const {
  constexpr std::size_t kCorners = 4;
  const std::vector<Point<double>>& nodes =
      document_.GetData().GetSurfacesModeManager()->GetCreationNodes();
  if (nodes.size() < 2) return;
  std::vector<IntPoint> points;
  for (Point<double> node : nodes) {
    view_.ImageToView(node);
    points.push_back(RoundPoint(node));
  }
  // With four nodes the shape can be closed, so the first point is repeated and the line runs
  // through five. The squares below are counted by nodes, not by points: of four nodes, the first
  // three get one.
  if (points.size() == kCorners) points.push_back(points.front());
  drawer.SetColor(kCreationBlue);
  drawer.SetPenWidth(1);
  drawer.DrawPolyline(points);
  // The last node follows the mouse and is no corner yet.
  for (std::size_t i = 0; i + 1 < nodes.size(); ++i) {
    drawer.FillFrameRect({points[i].x - kHandleReach, points[i].y - kHandleReach, 2 * kHandleReach,
                          2 * kHandleReach},
                         kBlue, kWhite);
  }
}

std::unique_ptr<Tracker> SurfacesLayer::MakeTool(const Point<double>&, bool) {
  if (document_.GetData().GetEditingMode() != EditingMode::kPlanes) return nullptr;
  return std::make_unique<SurfacesTool>(document_, view_);
}

bool SurfacesLayer::HandleKey(const KeyEvent& event) {
  const bool isMine = IsEnabled() && event.kind == KeyEvent::kPressed &&
                      !(event.modifiers & kControl) &&
                      document_.GetData().GetEditingMode() == EditingMode::kPlanes;
  if (!isMine) return false;
  std::vector<Point<double>>& nodes =
      document_.GetData().GetSurfacesModeManager()->GetCreationNodes();
  const bool deletes = event.key == kKeyBackspace || event.key == kKeyDelete;
  if (nodes.empty()) {
    if (deletes) DeleteSelectedSurfaces();
    return false;  // other layers delete things of their own
  }
  if (deletes) {
    // Takes back the last click. With two clicked corners and the mouse's node, two nodes stay,
    // and the second corner becomes the one that follows the mouse. A single node that is left has
    // no clicked corner beside it, so the plane is given up.
    nodes.pop_back();
    if (nodes.size() == 1) nodes.clear();
  } else if (event.key == kKeyPeriod || event.key == kKeyEscape) {
    nodes.clear();
  } else {
    return false;
  }
  // The nodes are a plain list that announces nothing, so whoever changes them has to ask for the
  // redraw.
  RefreshAll();
  return true;
}

void SurfacesLayer::DeleteSelectedSurfaces() {
  DocumentData& data = document_.GetData();
  std::vector<Surface*> surfaces;
  for (Surface* surface : data.GetSurfacesModeManager()->GetSelectedSurfaces()) {
    surfaces.push_back(surface);
    const std::vector<Surface*> descendants = surface->GetDescendants();
    surfaces.insert(surfaces.end(), descendants.begin(), descendants.end());
  }
  // Without this, an empty step would enter the undo history.
  if (surfaces.empty()) return;
  if (MarqueeService* marquee = data.GetMarquee()) marquee->Deselect(false);
  data.GetUndoer().AddDeed(std::make_shared<RemoveSurfaceDeed>(document_, std::move(surfaces)));
  RefreshAll();
}

void SurfacesLayer::HandleMessage(EditingMode const mode) {
  // In kMeasure the layer stays enabled, but MakeTool and HandleKey both turn down their work
  // there.
  SetEnabled(mode == EditingMode::kPlanes || mode == EditingMode::kMeasure);
  if (mode != EditingMode::kPlanes) {
    document_.GetData().GetSurfacesModeManager()->GetCreationNodes().clear();
  }
  RefreshAll();
}

void SurfacesLayer::HandleMessage(AddSurfaceMessage const& message) {
  RefreshNetwork(*message.surface, GetBounds(message.surface->GetBox()));
}

// By now the plane has left the manager's list and may be disabled, so its own box is passed along
// and not left to the network's list of planes.
void SurfacesLayer::HandleMessage(RemoveSurfaceMessage const& message) {
  RefreshNetwork(*message.surface, GetBounds(message.surface->GetBox()));
}

void SurfacesLayer::HandleMessage(ChangeSurfaceMessage const& message) {
  // front() below needs at least one change.
  if (message.changes->empty()) return;
  XYRect area;
  for (const SurfaceBoxChange& change : *message.changes) {
    // The old place counts as well as the new one, or the plane's former outline would stay on the
    // screen.
    area.Union(GetBounds(change.before)).Union(GetBounds(change.surface->GetBox()));
  }
  RefreshNetwork(*message.changes->front().surface, area);
}

// One plane's change can show on all that are joined to it: in their colour, in the width of their
// grids, and in the handles, which are missing where planes meet.
void SurfacesLayer::RefreshNetwork(const Surface& surface, XYRect area) {
  for (const Surface* joined : surface.GetRelations()->GetSurfaces(true)) {
    area.Union(GetBounds(joined->GetBox()));
  }
  // The area is in image units, but handles and pen keep their size in view pixels, so the margin
  // has to depend on the zoom: at zoom 2, the 3 pixels of a handle's reach are 1.5 image units.
  view_.GetFrameworkView().InvalidateImageRect(Grow(area, GetRedrawMargin(view_.GetZoom().x)));
}

void SurfacesLayer::RefreshAll() {
  FrameworkView& frameworkView = view_.GetFrameworkView();
  frameworkView.InvalidateImageRect(frameworkView.GetVisibleRect());
}

}  // namespace Calvora
