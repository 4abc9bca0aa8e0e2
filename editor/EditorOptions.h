// What the controls of the options bar and the items of its menu mean to the engine. Controls know
// nothing of the engine, nor the engine of them: here each option, by the identifier of its
// control, has a value that can be read and changed.
//
// Every value is a double: switches are 0 or 1, choices count from 0, colours are 0xRRGGBB.
#pragma once

#include <optional>

#include "engine/document/Document.h"
#include "framework/foundation/Identifiers.h"

namespace Project {

struct OptionValue {
  double value = 0;
  bool enabled = true;
};

// Where a change stands in a row of changes that the user makes in one go.
struct OptionStage {
  bool first = true;
  bool last = true;
};

// None for an identifier that is no option's.
std::optional<OptionValue> GetOption(Calvora::Document& document, Vantor::CObjID id);
bool SetOption(Calvora::Document& document, Vantor::CObjID id, double value, OptionStage stage);

// Whether each row of changes is an undo step of its own. Other options replace their last step, or
// have none.
bool RecordsEachRow(Vantor::CObjID id);

// A row of changes has ended where it began: all is as before it, without an undo step.
void DropOptionChange(Calvora::Document& document, Vantor::CObjID id, double startValue);

// The menu's items are numbered on from kFlyoutCommands.
enum FlyoutChoice : std::uint32_t {
  kShowEdges,
  kShowMeasurements,
  kRenderGrids,
  kRenderMeasurements,
  kExportDXF,
  kExport3DS,
  kMultiSurface,
  kClipToSurface,
  kReturn3DLayer,
  kExportQDE,
};

}  // namespace Project
