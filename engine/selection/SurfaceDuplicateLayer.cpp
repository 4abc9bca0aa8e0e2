/*
 * Serves the marquee mode: shows the outlines of the planes, supplies the marquee and transform
 * tools, and turns mouse and keys into calls to the marquee manager. The layer is enabled and
 * disabled by HandleMessage as the editing mode changes, and most input is ignored while it is
 * disabled. Pasting is the exception, since it can itself bring the mode about. Its own state is
 * small: arrowSteps_ carries the step size from the press of an arrow key to its release.
 */
#include "engine/selection/SurfaceDuplicateLayer.h"

#include <array>

#include "engine/document/SelectionDeed.h"
#include "engine/document/Transaction.h"
#include "engine/geometry/Polygons.h"
#include "engine/selection/MarqueeTools.h"
#include "engine/selection/SelectionTracker.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 1;
constexpr Color kBlue{255, 79, 128, 255};

struct Arrow {
  Key key;
  Point<double> step;
};
// Steps for a y axis that points down: up is -1.
constexpr std::array<Arrow, 4> kArrows{
    {{kKeyLeft, {-1, 0}}, {kKeyUp, {0, -1}}, {kKeyRight, {1, 0}}, {kKeyDown, {0, 1}}}};

}  // namespace

SurfaceDuplicateLayer::SurfaceDuplicateLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, document.GetData().GetEditingMode() == EditingMode::kMarquee),
      document_(document),
      view_(view) {
  document.GetData().AddEditingModeListener(this);
}

void SurfaceDuplicateLayer::Draw(const XYRect& imageRect, PlatformDrawer& drawer) {
  if (!document_.GetData().GetShowEdges()) return;
  // Widened, so that a plane just outside the rectangle is drawn as well when its pen reaches in.
  const XYRect touched = Grow(imageRect, GetRedrawMargin(view_.GetZoom().x));
  const SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  for (auto surface = planes.SurfacesBegin(); surface != planes.SurfacesEnd(); ++surface) {
    // A copy, because its corners are moved into the view in place below. The overlap test has to
    // come before that, while the outline is still in image coordinates.
    Quad outline = (*surface)->GetBox().GetQuad();
    XYRect bounds;
    Quad::GetBounds(bounds, outline);
    if (!Overlap(bounds, touched)) continue;
    for (Point<double>& corner : outline.corners) view_.ImageToView(corner);
    drawer.SetPenWidth((*surface)->IsSelected() ? 3 : 1);
    drawer.SetColor(kBlue);
    DrawOutline(outline, drawer);
  }
}

std::unique_ptr<Tracker> SurfaceDuplicateLayer::MakeTool(const Point<double>&, bool) {
  if (!IsEnabled()) return nullptr;
  switch (document_.GetData().GetTool()) {
    case ToolID::kMarquee:
      return std::make_unique<MarqueeTool>(document_, view_);
    case ToolID::kTransform:
      return std::make_unique<TransformTool>(document_, view_);
    default:
      return nullptr;
  }
}

// Selects the whole extent of the plane under the mouse. False, where there is no plane or another
// tool is in use, means that the click was not used.
bool SurfaceDuplicateLayer::HandleMouse(int, const Point<double>& point) {
  DocumentData& data = document_.GetData();
  if (!IsEnabled() || data.GetTool() != ToolID::kMarquee) return false;
  Surface* surface = FindSurfaceAt(document_, point);
  if (!surface) return false;
  SelectOnly(document_, surface);
  MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
  // This and the saving come before the new selection is installed: an open gesture still belongs
  // to the old one, and the old one is what must be saved.
  marquee.FinishOpenGesture();
  marquee.SaveSelection();
  SourceImage* picture = data.GetSourceImage();
  // Lives until the return, so the new selection and its undo step both fall within it.
  const Transaction transaction(document_);
  // An undo step is added only if the selection was in fact installed.
  if (marquee.InstallSelection({picture, picture, surface, surface->GetExtent(), nullptr,
                                marquee.GetMultiSurface(), marquee.GetClipToSurface()})) {
    data.GetUndoer().AddDeed(
        std::make_shared<SelectionDeed>(document_, MarqueeModeManager::kSelected, false));
  }
  return true;
}

bool SurfaceDuplicateLayer::HandleKey(const KeyEvent& event) {
  // Arrows come first because they also need repeats and releases, which the next line drops for
  // all other keys.
  if (HandleArrow(event)) return true;
  if (event.kind != KeyEvent::kPressed) return false;
  // Returns in any case, so Delete together with Ctrl never reaches the deletion below.
  if (event.modifiers & kControl) return HandleCommandKey(event);
  if (IsEnabled() && (event.key == kKeyBackspace || event.key == kKeyDelete)) {
    document_.GetData().GetMarqueeModeManager()->GetFloatingCopy().DeleteFloating();
  }
  return false;  // other layers delete things of their own
}

void SurfaceDuplicateLayer::MouseLeave() {
  // Only while enabled, so that planes selected in another mode stay selected when the mouse
  // leaves.
  if (IsEnabled()) document_.GetData().GetSurfacesModeManager()->DeselectAll();
}

bool SurfaceDuplicateLayer::HandleArrow(const KeyEvent& event) {
  using Phase = MarqueeModeManager::KeyPhase;
  const DocumentData& data = document_.GetData();
  const auto* arrow = std::ranges::find(kArrows, event.key, &Arrow::key);
  // With Ctrl it is another command, but what was begun without ends with every release.
  const bool isPlain = !(event.modifiers & kControl) || event.kind == KeyEvent::kReleased;
  // Also guards the use of arrow further down, which is the end of the table for any other key.
  const bool isMine =
      arrow != kArrows.end() && isPlain && data.GetEditingMode() == EditingMode::kMarquee;
  if (!isMine) return false;
  const Phase phase = event.kind == KeyEvent::kPressed    ? Phase::kPress
                      : event.kind == KeyEvent::kRepeated ? Phase::kRepeat
                                                          : Phase::kRelease;
  // A tap moves at its release, when Shift may be up already.
  if (phase != Phase::kRelease) arrowSteps_ = (event.modifiers & kShift) ? 10 : 1;
  // Shift and Left give (-1, 0) * 10 = (-10, 0). At a release the steps are those of the last
  // press or repeat.
  data.GetMarqueeModeManager()->Nudge(arrow->step * arrowSteps_, phase, view_.GetZoom().x);
  return true;
}

bool SurfaceDuplicateLayer::HandleCommandKey(const KeyEvent& event) const {
  DocumentData& data = document_.GetData();
  MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
  // Ahead of the test for being enabled, so pasting works in every mode; the marquee tool is
  // chosen afterwards if the mode is still another.
  if (event.key == 'V') {
    marquee.Paste();
    if (data.GetEditingMode() != EditingMode::kMarquee) data.SetTool(ToolID::kMarquee);
    return true;
  }
  if (!IsEnabled()) return false;
  if (event.key == 'C') {
    marquee.Copy();
  } else if (event.key == 'T' && (event.modifiers & kShift)) {
    // Shift is tested before Alt, so with both held the transform is repeated and nothing is
    // duplicated.
    marquee.GetFloatingCopy().RepeatTransform();
  } else if (event.key == 'T' && (event.modifiers & kAlt)) {
    marquee.Duplicate(false, false);
  } else {
    return false;
  }
  return true;
}

void SurfaceDuplicateLayer::HandleMessage(EditingMode const mode) {
  const bool isMine = mode == EditingMode::kMarquee;
  DocumentData& data = document_.GetData();
  if (isMine) data.GetSurfacesModeManager()->DeselectAll();
  // The matte is wanted in all modes but this one, so it is switched on leaving as well as on
  // entering.
  data.GetMarqueeModeManager()->SetMatteWanted(!isMine);
  SetEnabled(isMine);
  FrameworkView& frameworkView = view_.GetFrameworkView();
  // The outlines of all planes appear or vanish with the mode, so everything visible is redrawn.
  frameworkView.InvalidateImageRect(frameworkView.GetVisibleRect());
}

}  // namespace Calvora
