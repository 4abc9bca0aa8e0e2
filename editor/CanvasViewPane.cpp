#include "editor/CanvasViewPane.h"

#include "editor/CanvasKeys.h"
#include "engine/tools/CanvasLayer.h"
#include "engine/tools/SurfacesLayer.h"
#include "engine/tools/ToolKeysLayer.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/StandardIDs.h"

namespace Project {

using namespace Vantor;

CanvasViewPane::~CanvasViewPane() {
  try {
    GetDocument().GetData().CommitBrushWork();
  } catch (...) {
    ReportCurrentException();
  }
}

void CanvasViewPane::FinishCreate() {
  Calvora::Document& document = GetDocument();
  Calvora::LayeredView& view = MakeLayeredView();
  view.AddLayer(std::make_unique<Calvora::CanvasLayer>(document, view));
  view.AddLayer(std::make_unique<Calvora::ToolKeysLayer>(document, view));
  view.AddLayer(std::make_unique<Calvora::SurfacesLayer>(document, view));

  const Calvora::SourceImage* source = document.GetData().GetSourceImage();
  if (!source) return;
  const Calvora::IntSize size = source->GetSize();
  view.SetImageSize(size.width, size.height, false);
  ZoomToFitOrActual();
}

bool CanvasViewPane::HandleKey(const CKeyboardMessage& message) {
  if (IsTracking()) {
    const std::int32_t key = GetCanvasKey(message.GetStroke());
    // The space bar's release ends the tool that it stands for.
    const bool isSpaceUp =
        key == ' ' && (message.GetID() == kMessageKeyUp || message.GetID() == kMessageSysKeyUp);
    if (key != 'X' && key != 'H' && !isSpaceUp) return false;
  }
  return VantorFrameworkView::HandleKey(message);
}

}  // namespace Project
