// What a press with the measure tool does, by what lies under the mouse: it grabs a measurement, or
// draws a new one on the plane there.
#pragma once

#include "engine/document/Document.h"
#include "engine/measure/Measurement.h"
#include "engine/tools/ToolTracker.h"

namespace Calvora {

class MeasureTool final : public ToolTracker {
 public:
  MeasureTool(Document& document, LayeredView& view) : ToolTracker(view), document_(document) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  std::unique_ptr<Tracker> ChooseForLine(Measurement& measurement, int modifiers, bool hover);
  std::unique_ptr<Tracker> Edit(Measurement* measurement, Surface* plane);

  Document& document_;
};

}  // namespace Calvora
