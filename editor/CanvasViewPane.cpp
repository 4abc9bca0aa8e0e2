/*
 * Sets up the canvas over the document: FinishCreate stacks the engine's layers, gives the view
 * the picture's size and picks the first zoom. While the mouse is tracked, HandleKey lets just a
 * few keys through to the base class. Scroll changes are passed on to the dialog's zoom field, and
 * the destructor commits brush work that is still open.
 */
#include "editor/CanvasViewPane.h"

#include "editor/CanvasKeys.h"
#include "editor/ExportCommands.h"
#include "editor/PDialog.h"
#include "engine/measure/MeasureLayer.h"
#include "engine/selection/CloneBrushLayer.h"
#include "engine/selection/SelectionLayer.h"
#include "engine/selection/SurfaceDuplicateLayer.h"
#include "engine/tools/CanvasLayer.h"
#include "engine/tools/MeasureText.h"
#include "engine/tools/SurfacesLayer.h"
#include "engine/tools/ToolKeysLayer.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/NumberText.h"
#include "framework/foundation/StandardIDs.h"

namespace Project {

using namespace Vantor;

namespace {

const CPaneBuilder<CanvasViewPane> builder("CanvasViewPane");

}  // namespace

CanvasViewPane::~CanvasViewPane() {
  // An exception that left the destructor would end the program, so it is reported here instead.
  try {
    GetDocument().GetData().CommitBrushWork();
  } catch (...) {
    ReportCurrentException();
  }
}

void CanvasViewPane::FinishCreate() {
  Calvora::SetDecimalSeparator(static_cast<char16_t>(GetDecimalSeparator()));
  Calvora::Document& document = GetDocument();
  Calvora::LayeredView& view = MakeLayeredView();
  view.AddLayer(std::make_unique<Calvora::CanvasLayer>(
      document, view, Calvora::CanvasLayer::Exports{ExportDXF, Export3DS}));
  view.AddLayer(std::make_unique<Calvora::ToolKeysLayer>(document, view));
  auto floating = std::make_unique<Calvora::SurfaceDuplicateLayer>(document, view);
  // Disabled before the move into AddLayer, because the pointer is null afterwards. The clone
  // brush layer below is handled alike.
  floating->SetEnabled(false);
  view.AddLayer(std::move(floating));
  auto brushes = std::make_unique<Calvora::CloneBrushLayer>(document, view);
  brushes->SetEnabled(false);
  view.AddLayer(std::move(brushes));
  view.AddLayer(std::make_unique<Calvora::SurfacesLayer>(document, view));
  view.AddLayer(std::make_unique<Calvora::SelectionLayer>(document, view));
  view.AddLayer(std::make_unique<Calvora::MeasureLayer>(document, view));

  const Calvora::SourceImage* source = document.GetData().GetSourceImage();
  // Without a picture the view keeps its layers, but gets no image size and no zoom.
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
    // GetCanvasKey gives capitals, so 'x' and 'h' pass too. The space bar going down is refused,
    // and only its release passes.
    if (key != 'X' && key != 'H' && !isSpaceUp) return false;
  }
  return VantorFrameworkView::HandleKey(message);
}

void CanvasViewPane::UpdateScrollSize(bool keep) {
  VantorFrameworkView::UpdateScrollSize(keep);
  // The cast gives null when the window isn't a PDialog, and then there is no field to update.
  if (auto* dialog = dynamic_cast<PDialog*>(GetWindow())) dialog->UpdateZoomField();
}

}  // namespace Project

namespace Vantor {

CView* CPaneBuilder<Project::CanvasViewPane>::Build(CView* parent, CViewParams& params) {
  return new Project::CanvasViewPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
