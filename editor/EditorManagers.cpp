/*
 * Gives a new document its five mode and measurement managers, with opaque white as the paint
 * brush's first colour. The document takes ownership of each. The option functions in
 * EditorOptions.cpp dereference these managers without a null check, so all five must be set
 * before an option is read or changed.
 */
#include "editor/EditorManagers.h"

#include "engine/measure/MeasurementManager.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Project {

void MakeEditorManagers(Calvora::Document& document) {
  constexpr Calvora::Color kWhite{255, 255, 255, 255};
  Calvora::DocumentData& data = document.GetData();
  data.SetManager(std::make_unique<Calvora::SurfacesModeManager>(document));
  data.SetManager(std::make_unique<Calvora::MarqueeModeManager>(document));
  data.SetManager(std::make_unique<Calvora::CloneBrushModeManager>(document));
  data.SetManager(std::make_unique<Calvora::PaintBrushModeManager>(document, kWhite));
  data.SetManager(std::make_unique<Calvora::MeasurementManager>(document));
}

}  // namespace Project
