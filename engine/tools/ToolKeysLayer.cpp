/*
 * Chooses a tool when its letter is pressed, and acts on a double click on a tool's button. Keys
 * come in through HandleKey, double clicks through HandleMessage, for which the constructor
 * registers with the document's data.
 */
#include "engine/tools/ToolKeysLayer.h"

#include <algorithm>
#include <iterator>

#include "engine/tools/CreateSurfaceTracker.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 2;

struct ToolKey {
  char key;
  ToolID tool;
};

constexpr ToolKey kToolKeys[] = {
    {'V', ToolID::kEditPlane},  {'C', ToolID::kCreatePlane}, {'M', ToolID::kMarquee},
    {'S', ToolID::kCloneStamp}, {'B', ToolID::kPaintBrush},  {'T', ToolID::kTransform},
    {'I', ToolID::kEyedropper}, {'R', ToolID::kMeasure},     {'Z', ToolID::kZoom},
    {'H', ToolID::kHand},
};

}  // namespace

ToolKeysLayer::ToolKeysLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, true), document_(document), view_(view) {
  document.GetData().AddToolDoubleClickListener(this);
}

bool ToolKeysLayer::HandleKey(const KeyEvent& event) {
  // Returning false leaves the key unused: for a release, with Alt or Shift, and further down for
  // an unknown letter or a tool that needs planes while there are none.
  if (event.kind != KeyEvent::kPressed || (event.modifiers & (kAlt | kShift))) return false;
  const auto* entry = std::ranges::find(kToolKeys, event.key, &ToolKey::key);
  if (entry == std::end(kToolKeys)) return false;
  DocumentData& data = document_.GetData();
  if (NeedsPlanes(entry->tool) && data.GetSurfacesModeManager()->IsEmpty()) return false;
  // With Control held, T still chooses its tool, while V or C is refused.
  if ((event.modifiers & kControl) && entry->tool != ToolID::kTransform) return false;
  data.SetTool(entry->tool);
  return true;
}

void ToolKeysLayer::HandleMessage(ToolID const tool) {
  if (!document_.GetData().GetSourceImage()) return;
  if (tool == ToolID::kZoom) {
    view_.ZoomToActualPixels();
  } else if (tool == ToolID::kHand) {
    view_.ZoomToFitInView();
  } else if (tool == ToolID::kCreatePlane) {
    CoverPictureWithPlane();
  }
}

void ToolKeysLayer::CoverPictureWithPlane() {
  DocumentData& data = document_.GetData();
  const IntSize size = data.GetSourceImage()->GetSize();
  const double width = size.width;
  const double height = size.height;
  // The corners go round the picture from the top left. When they give no box, nothing is created.
  const std::optional<SurfaceBox> box = MakeSurfaceBoxFromClicks(
      {{{0, 0}, {width, 0}, {width, height}, {0, height}}}, document_.GetViewCenter());
  if (box) data.GetSurfacesModeManager()->CreateSurface(*box);
}

}  // namespace Calvora
