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
  bool needsPlanes;
};

constexpr ToolKey kToolKeys[] = {
    {'V', ToolID::kEditPlane, true},   {'C', ToolID::kCreatePlane, false},
    {'M', ToolID::kMarquee, true},     {'S', ToolID::kCloneStamp, true},
    {'B', ToolID::kPaintBrush, true},  {'T', ToolID::kTransform, true},
    {'I', ToolID::kEyedropper, false}, {'R', ToolID::kMeasure, true},
    {'Z', ToolID::kZoom, false},       {'H', ToolID::kHand, false},
};

}  // namespace

ToolKeysLayer::ToolKeysLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, true), document_(document), view_(view) {
  document.GetData().AddToolDoubleClickListener(this);
}

bool ToolKeysLayer::HandleKey(const KeyEvent& event) {
  if (event.kind != KeyEvent::kPressed || (event.modifiers & (kAlt | kShift))) return false;
  const auto* entry = std::ranges::find(kToolKeys, event.key, &ToolKey::key);
  if (entry == std::end(kToolKeys)) return false;
  DocumentData& data = document_.GetData();
  if (entry->needsPlanes && data.GetSurfacesModeManager()->IsEmpty()) return false;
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
  const std::optional<SurfaceBox> box = MakeSurfaceBoxFromClicks(
      {{{0, 0}, {width, 0}, {width, height}, {0, height}}}, document_.GetViewCenter());
  if (box) data.GetSurfacesModeManager()->CreateSurface(*box);
}

}  // namespace Calvora
