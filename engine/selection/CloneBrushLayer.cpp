/*
 * Draws the plane outlines and, for the clone stamp, the source cross; gives out the trackers of
 * both brushes; and turns the bracket keys into a new diameter or, with Shift, hardness. The
 * editing mode switches the layer on and off and commits a brush that is left. Notices from the
 * two managers become refreshes of the areas they touch, or of everything visible when a footprint
 * is cleared. Drawing asks the manager for the footprint each time, so the layer keeps no copy
 * that could go stale.
 */
#include "engine/selection/CloneBrushLayer.h"

#include "engine/geometry/Polygons.h"
#include "engine/selection/BrushTool.h"
#include "engine/selection/BrushingTrackers.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 1;
constexpr Color kBlue{255, 79, 128, 255};
constexpr Color kGreen{255, 0, 255, 0};
constexpr double kOutlineMargin = 2;
constexpr double kCrossReach = 6;  // view pixels

bool IsBrushMode(EditingMode mode) {
  return mode == EditingMode::kCloneStamp || mode == EditingMode::kPaintBrush;
}

XYRect GetOutlineArea(const Surface& surface) {
  XYRect bounds;
  Quad::GetBounds(bounds, surface.GetBox().GetQuad());
  return Grow(bounds, kOutlineMargin);
}

// The step of the bracket keys from a value on: larger brushes grow and shrink faster.
int GetKeyStep(int value) { return value < 100 ? 10 : value < 200 ? 25 : value < 300 ? 50 : 100; }
// Goes to the next multiple of the step: 57 gives 60, 100 gives 125 and 210 gives 250.
int GetNextLarger(int value) {
  const int step = GetKeyStep(value);
  return value + step - value % step;
}
int GetNextSmaller(int value) {
  // The step is that of the range below, so that at a boundary shrinking undoes growing: 100 goes
  // to 90, not to 75. A value between multiples goes down to the nearest one, 57 to 50.
  const int step = GetKeyStep(value - 1);
  return value % step == 0 ? value - step : value - value % step;
}

}  // namespace

CloneBrushLayer::CloneBrushLayer(Document& document, LayeredView& view)
    : IdleLayer(kOrderNumber, IsBrushMode(document.GetData().GetEditingMode()), view),
      document_(document) {
  document.GetData().AddEditingModeListener(this);
  ListenTo(*document.GetData().GetCloneBrushModeManager());
  ListenTo(*document.GetData().GetPaintBrushModeManager());
}

void CloneBrushLayer::ListenTo(BrushModeManager& manager) {
  // The layer listens for several kinds of message, so without the cast the call would be
  // ambiguous between the overloads.
  manager.AddListener(static_cast<Listener<ChangeBrushSelectionMessage const&>*>(this));
  manager.AddListener(static_cast<Listener<ClearBrushSelectionMessage const&>*>(this));
  manager.AddListener(static_cast<Listener<NewBrushSelectionMessage const&>*>(this));
}

CloneBrushLayer::~CloneBrushLayer() {
  try {
    document_.GetData().GetCloneBrushModeManager()->CommitBrush(false, false);
    document_.GetData().GetPaintBrushModeManager()->CommitBrush(false, false);
  } catch (...) {
    // The canvas is closing; what could be saved is.
  }
}

// Drawing

void CloneBrushLayer::Draw(const XYRect& imageRect, PlatformDrawer& drawer) {
  const LayeredView& view = GetView();
  const DocumentData& data = document_.GetData();
  // Without a footprint the plane stays null: no outline is green and no cross is drawn.
  SurfaceSelection::PlanePoint source{};
  if (const SurfaceSelection* footprint = data.GetCloneBrushModeManager()->GetBrushSelection()) {
    source = footprint->GetSourcePlaneAtCentre();
  }
  if (data.GetShowEdges()) {
    const SurfacesModeManager& planes = *data.GetSurfacesModeManager();
    for (auto surface = planes.SurfacesBegin(); surface != planes.SurfacesEnd(); ++surface) {
      if (!Overlap(GetOutlineArea(**surface), imageRect)) continue;
      const bool isSource = surface->get() == source.plane;
      // The source plane keeps a thin green outline even when it is selected; another selected
      // plane gets a blue one 3 wide.
      drawer.SetPenWidth(!isSource && (*surface)->IsSelected() ? 3 : 1);
      drawer.SetColor(isSource ? kGreen : kBlue);
      Quad outline = (*surface)->GetBox().GetQuad();
      for (Point<double>& corner : outline.corners) view.ImageToView(corner);
      DrawOutline(outline, drawer);
    }
  }
  // The source comes from the clone stamp's manager in either mode, so the paint brush has to be
  // ruled out here.
  if (source.plane && data.GetEditingMode() == EditingMode::kCloneStamp) {
    DrawSourceCross(source.point, drawer);
  }
}

void CloneBrushLayer::DrawSourceCross(const Point<double>& imagePoint,
                                      PlatformDrawer& drawer) const {
  Point<double> point = imagePoint;
  GetView().ImageToView(point);
  // Drawn in view coordinates, so the arms reach 5 pixels at any zoom. RefreshSource relies on
  // kCrossReach covering them when the cross moves.
  const IntPoint center = RoundPoint(point);
  drawer.SetPenWidth(1);
  drawer.SetColor(kGreen);
  drawer.DrawLine({center.x - 5, center.y}, {center.x + 5, center.y});
  drawer.DrawLine({center.x, center.y - 5}, {center.x, center.y + 5});
}

// Tools and keys

std::unique_ptr<Tracker> CloneBrushLayer::MakeTool(const Point<double>& /*point*/, bool /*flag*/) {
  DocumentData& data = document_.GetData();
  // Hovering with the paint brush may fall back on the first plane of the list, so the list
  // mustn't be empty.
  if (data.GetSurfacesModeManager()->IsEmpty()) return nullptr;
  switch (data.GetEditingMode()) {
    case EditingMode::kCloneStamp:
      return std::make_unique<BrushTool>(document_, GetView(), *this);
    case EditingMode::kPaintBrush:
      return std::make_unique<PaintBrushingTracker>(document_, GetView(), *this,
                                                    *data.GetPaintBrushModeManager());
    default:
      return nullptr;
  }
}

bool CloneBrushLayer::HandleKey(const KeyEvent& event) {
  if (!IsEnabled() || event.kind == KeyEvent::kReleased || (event.modifiers & kControl)) {
    return false;
  }
  if (event.key != kKeyOpenBracket && event.key != kKeyCloseBracket) return false;

  DocumentData& data = document_.GetData();
  BrushModeManager* manager = data.GetCloneBrushModeManager();
  if (data.GetEditingMode() == EditingMode::kPaintBrush) manager = data.GetPaintBrushModeManager();
  const auto change = [&](int value, int least, int most, auto set) {
    const int next = event.key == kKeyCloseBracket ? GetNextLarger(value) : GetNextSmaller(value);
    // A step out of range is refused, not clamped: a diameter of 10 would go to 0 and stays 10,
    // one of 500 would go to 600 and stays 500.
    if (next >= least && next <= most) (manager->*set)(next);
  };
  if (event.modifiers & kShift) {
    change(manager->GetHardness(), 0, 100, &BrushModeManager::SetHardness);
  } else {
    change(manager->GetDiameter(), 1, 500, &BrushModeManager::SetDiameter);
  }
  return true;
}

// The dab that shows what the brush would do is in the picture.
void CloneBrushLayer::MouseLeave() {
  if (!IsEnabled()) return;
  DocumentData& data = document_.GetData();
  data.GetSurfacesModeManager()->DeselectAll();
  data.CommitBrushWork();
}

// Changes

void CloneBrushLayer::HandleMessage(EditingMode const mode) {
  SetEnabled(IsBrushMode(mode));
  DocumentData& data = document_.GetData();
  if (IsBrushMode(mode)) data.GetSurfacesModeManager()->DeselectAll();
  // The brush of the new mode is left alone; a mode that is neither commits both. No clear notice
  // is asked for, as RefreshAll follows anyway.
  if (mode != EditingMode::kPaintBrush) data.GetPaintBrushModeManager()->CommitBrush(false, false);
  if (mode != EditingMode::kCloneStamp) data.GetCloneBrushModeManager()->CommitBrush(false, false);
  RefreshAll();
}

void CloneBrushLayer::HandleMessage(NewBrushSelectionMessage const& message) {
  GetView().RefreshRect(GetOutlineArea(*message.selection->GetSourceSurface()), true);
}

// The footprint's planes, and even its picture, may be about to go: nothing is asked of it.
void CloneBrushLayer::HandleMessage(ClearBrushSelectionMessage const& /*message*/) { RefreshAll(); }

void CloneBrushLayer::HandleMessage(ChangeBrushSelectionMessage const& message) {
  const SurfaceSelection& previous = *message.previous;
  const SurfaceSelection& current = *message.current;
  RefreshSource(previous, current, message.immediate);

  XYRect before;
  XYRect after;
  // Only a floating footprint has a destination to redraw. If neither floats, both areas keep
  // their equal defaults, and nothing is refreshed here unless forced.
  if (previous.IsFloating()) before = previous.GetBounds(true, false);
  if (current.IsFloating()) after = current.GetBounds(true, false);
  if (!message.force && before == after) return;
  GetView().RefreshRect(Grow(before.Union(after), 1), !message.immediate);
}

void CloneBrushLayer::RefreshSource(const SurfaceSelection& previous,
                                    const SurfaceSelection& current, bool immediate) const {
  if (QuadsEqual(previous.GetSourceQuad(true), current.GetSourceQuad(true))) return;
  const SurfaceSelection::PlanePoint before = previous.GetSourcePlaneAtCentre();
  const SurfaceSelection::PlanePoint after = current.GetSourcePlaneAtCentre();
  // The reach is in view pixels but the refreshed area is in the picture: at zoom 2 it becomes 6 /
  // 2 + 1 = 4, at zoom 0.5 it becomes 13.
  const double reach = kCrossReach / GetView().GetZoom().x + 1;
  const auto getCross = [&](const Point<double>& point) {
    return Grow({point.x, point.y, 0, 0}, reach);
  };
  GetView().RefreshRect(getCross(before.point).Union(getCross(after.point)), !immediate);
  // When the clone stamp's source changes planes, the old outline loses its green and the new one
  // gets it, so both are redrawn whole.
  if (before.plane == after.plane) return;
  GetView().RefreshRect(GetOutlineArea(*before.plane).Union(GetOutlineArea(*after.plane)), true);
}

void CloneBrushLayer::RefreshAll() const {
  const FrameworkView& frameworkView = GetView().GetFrameworkView();
  GetView().RefreshRect(frameworkView.GetVisibleRect(), true);
}

}  // namespace Calvora
