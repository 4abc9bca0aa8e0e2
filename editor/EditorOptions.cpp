/*
 * Maps the identifier of a control or menu item to a pair of functions that read and change one
 * setting of the engine. GetOption and SetOption both go through FindAccess, which tries the
 * menu's numbered commands first and then searches the table of named controls. Values travel as
 * doubles, and each pair converts them to the manager's own type. The stage of a change reaches
 * only those managers that group or delay changes. DropOptionChange undoes a row of changes either
 * by abandoning the manager's gesture or by setting the first value again.
 */
#include "editor/EditorOptions.h"

#include <algorithm>
#include <cmath>

#include "editor/EditorIDs.h"
#include "editor/ExportCommands.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CColor.h"

namespace Project {

using namespace Calvora;
using Vantor::CNamedObjID;
using Vantor::CObjID;

namespace {

// Rounds to the nearest, halves away from zero: 49.9999 gives 50, where a plain cast would give
// 49, and 2.5 gives 3.
int ToInt(double value) { return static_cast<int>(std::lround(value)); }

// Plain function pointers, to which lambdas without captures convert, so that the tables can be
// built at compile time. `set` gets the whole document as well, because the exports need more than
// its data.
struct Access {
  OptionValue (*get)(DocumentData&);
  void (*set)(Document&, DocumentData&, double value, OptionStage stage);
};

struct Option {
  CNamedObjID id;
  Access access;
};

// One set of functions for both brushes.
template <auto kGetBrush>
struct BrushOptions {
  // kGetBrush is a pointer to one of DocumentData's getters. Its manager is used through
  // BrushModeManager, so one set of functions serves both.
  static BrushModeManager& Brush(const DocumentData& data) { return *(data.*kGetBrush)(); }

  // The explicit double is needed: inside braces the language refuses an implicit conversion from
  // int to double.
  static OptionValue GetWidth(DocumentData& data) { return {double(Brush(data).GetDiameter())}; }
  // The stage has no name because it isn't used: each value of a row takes effect at once, whether
  // it is the last or not.
  static void SetWidth(Document&, DocumentData& data, double value, OptionStage) {
    Brush(data).SetDiameter(ToInt(value));
  }
  static OptionValue GetHardness(DocumentData& data) { return {double(Brush(data).GetHardness())}; }
  static void SetHardness(Document&, DocumentData& data, double value, OptionStage) {
    Brush(data).SetHardness(ToInt(value));
  }
  static OptionValue GetOpacity(DocumentData& data) { return {double(Brush(data).GetOpacity())}; }
  static void SetOpacity(Document&, DocumentData& data, double value, OptionStage) {
    Brush(data).SetOpacity(ToInt(value));
  }
  static OptionValue GetHeal(DocumentData& data) { return {double(Brush(data).GetHealMode())}; }
  static void SetHeal(Document&, DocumentData& data, double value, OptionStage) {
    Brush(data).SetHealMode(ToInt(value));
  }
};
using Clone = BrushOptions<&DocumentData::GetCloneBrushModeManager>;
using Paint = BrushOptions<&DocumentData::GetPaintBrushModeManager>;

// These three have names because RecordsEachRow and DropOptionChange compare against them too. A
// control's identifier must match its text here, or the option isn't found.
constexpr char kGridSize[] = "calvora/optionsbar/shared/gridsize";
constexpr char kPlaneAngle[] = "calvora/optionsbar/shared/planeangle";
constexpr char kLength[] = "calvora/optionsbar/measure/length";

// Searched from the start, so the order is free, but of two entries with the same identifier only
// the first would be reached.
constinit const Option kOptions[] = {
    {CNamedObjID{kGridSize},
     [](DocumentData& data) { return OptionValue{data.GetSurfacesModeManager()->GetGridSize()}; },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       // The manager learns where a row begins and ends. A drag with three changes would pass true
       // and false, then false twice, then false and true.
       data.GetSurfacesModeManager()->ChangeGridSize(value, stage.first, stage.last);
     }},
    {CNamedObjID{kPlaneAngle},
     [](DocumentData& data) {
       const SurfacesModeManager& planes = *data.GetSurfacesModeManager();
       // The angle can be read at any time, but the control is enabled only while the planes allow
       // an edit.
       return OptionValue{planes.GetPlaneAngle(), planes.CanEditPlaneAngle()};
     },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       data.GetSurfacesModeManager()->ChangePlaneAngle(value, stage.first, stage.last);
     }},
    {CNamedObjID{kLength},
     [](DocumentData& data) {
       return OptionValue{data.GetMeasurementManager()->GetMeasurementLength()};
     },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       data.GetMeasurementManager()->SetMeasurementLength(value, stage.first, stage.last);
     }},
    {CNamedObjID{"calvora/optionsbar/measure/linkMeasureWithGridSize"},
     [](DocumentData& data) {
       return OptionValue{double(data.GetSurfacesModeManager()->GetLinkMeasureWithGridSize())};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       // Only exactly 1 switches the link on; any other value switches it off.
       data.GetSurfacesModeManager()->ChangeLinkMeasureWithGridSize(value == 1);
     }},

    {CNamedObjID{"calvora/optionsbar/clone/width"}, Clone::GetWidth, Clone::SetWidth},
    {CNamedObjID{"calvora/optionsbar/clone/hardness"}, Clone::GetHardness, Clone::SetHardness},
    {CNamedObjID{"calvora/optionsbar/clone/opacity"}, Clone::GetOpacity, Clone::SetOpacity},
    {CNamedObjID{"calvora/optionsbar/clone/blending"}, Clone::GetHeal, Clone::SetHeal},
    {CNamedObjID{"calvora/optionsbar/clone/align"},
     [](DocumentData& data) {
       return OptionValue{double(data.GetCloneBrushModeManager()->IsAligned())};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       data.GetCloneBrushModeManager()->SetAligned(value == 1);
     }},

    {CNamedObjID{"calvora/optionsbar/marquee/hardness"},
     [](DocumentData& data) {
       const FloatingCopy& floating = data.GetMarqueeModeManager()->GetFloatingCopy();
       // Of the floating copy's feather, opacity and heal, only feather tells whether it can be
       // edited. The other two leave `enabled` at its default, true.
       return OptionValue{double(floating.GetFeather()), floating.CanEditFloatOptions()};
     },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       // Passes on just whether the row ends here; the first change of a row gets no special
       // treatment.
       data.GetMarqueeModeManager()->GetFloatingCopy().SetFeather(ToInt(value), stage.last);
     }},
    {CNamedObjID{"calvora/optionsbar/marquee/opacity"},
     [](DocumentData& data) {
       return OptionValue{double(data.GetMarqueeModeManager()->GetFloatingCopy().GetOpacity())};
     },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       data.GetMarqueeModeManager()->GetFloatingCopy().SetOpacity(ToInt(value), stage.last);
     }},
    {CNamedObjID{"calvora/optionsbar/marquee/blending"},
     [](DocumentData& data) {
       return OptionValue{double(data.GetMarqueeModeManager()->GetFloatingCopy().GetHeal())};
     },
     [](Document&, DocumentData& data, double value, OptionStage stage) {
       // Values in the middle of a row are ignored, and heal changes once, with the last one.
       if (stage.last) data.GetMarqueeModeManager()->GetFloatingCopy().SetHeal(ToInt(value));
     }},
    {CNamedObjID{"calvora/optionsbar/marquee/movemode"},
     [](DocumentData& data) {
       const MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
       return OptionValue{double(marquee.GetMoveMode()), marquee.HasPlainSelection()};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       // The number is cast without a range check, so the control's choices must follow the order
       // of MoveMode.
       data.GetMarqueeModeManager()->SetMoveMode(static_cast<MoveMode>(ToInt(value)));
     }},
    {CNamedObjID{"calvora/optionsbar/transform/flip"},
     [](DocumentData& data) {
       MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
       // Flip, like flop below, is enabled only while a selection floats, though its value is read
       // either way.
       return OptionValue{double(marquee.GetFloatingCopy().GetFlip()), marquee.IsFloating()};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       data.GetMarqueeModeManager()->GetFloatingCopy().SetFlip(value == 1);
     }},
    {CNamedObjID{"calvora/optionsbar/transform/flop"},
     [](DocumentData& data) {
       MarqueeModeManager& marquee = *data.GetMarqueeModeManager();
       return OptionValue{double(marquee.GetFloatingCopy().GetFlop()), marquee.IsFloating()};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       data.GetMarqueeModeManager()->GetFloatingCopy().SetFlop(value == 1);
     }},

    {CNamedObjID{"calvora/optionsbar/brush/width"}, Paint::GetWidth, Paint::SetWidth},
    {CNamedObjID{"calvora/optionsbar/brush/hardness"}, Paint::GetHardness, Paint::SetHardness},
    {CNamedObjID{"calvora/optionsbar/brush/opacity"}, Paint::GetOpacity, Paint::SetOpacity},
    {CNamedObjID{"calvora/optionsbar/brush/blending"}, Paint::GetHeal, Paint::SetHeal},
    {CNamedObjID{"calvora/optionsbar/brush/color"},
     [](DocumentData& data) {
       const Color& color = data.GetPaintBrushModeManager()->GetColor();
       // The fourth component is 0, so the number is plain 0xRRGGBB: red 255, green 128 and blue 0
       // give 0xFF8000, or 16744448. A double holds each 32-bit number exactly.
       return OptionValue{double(Vantor::CColor(color.red, color.green, color.blue, 0).GetValue())};
     },
     [](Document&, DocumentData& data, double value, OptionStage) {
       // The way back from the number to components. The value mustn't be negative, since
       // converting a negative double to an unsigned type is undefined.
       const Vantor::CColor color(static_cast<std::uint32_t>(value));
       data.GetPaintBrushModeManager()->SetColor(
           {0, color.GetRed(), color.GetGreen(), color.GetBlue()});
     }},
};

// The menu's items, by FlyoutChoice.
template <bool (DocumentData::*kGet)() const, void (DocumentData::*kSet)(bool)>
constexpr Access kSetting{
    [](DocumentData& data) { return OptionValue{double((data.*kGet)())}; },
    [](Document&, DocumentData& data, double value, OptionStage) { (data.*kSet)(value != 0); }};

// Like kSetting, but enabled only while the current tool uses surface options. The setter doesn't
// check this and stores the value regardless.
template <bool (DocumentData::*kGet)() const, void (DocumentData::*kSet)(bool)>
constexpr Access kToolSetting{
    [](DocumentData& data) {
      return OptionValue{double((data.*kGet)()), data.ToolUsesSurfaceOptions()};
    },
    [](Document&, DocumentData& data, double value, OptionStage) { (data.*kSet)(value != 0); }};

// A command in the form of an option: it reads as 0, is enabled once there are planes, and setting
// it runs the export whatever the value and stage.
template <void (*kExport)(Document&)>
constexpr Access kExportCommand{
    [](DocumentData& data) {
      return OptionValue{0, !data.GetSurfacesModeManager()->IsEmpty()};
    },
    [](Document& document, DocumentData&, double, OptionStage) { kExport(document); }};

// The index is the FlyoutChoice, so both lists must change together. The sixth entry, for
// instance, is kExport3DS, number 5.
const Access* const kMenuOptions[] = {
    &kSetting<&DocumentData::GetShowEdges, &DocumentData::SetShowEdges>,
    &kSetting<&DocumentData::GetShowMeasurements, &DocumentData::SetShowMeasurements>,
    &kSetting<&DocumentData::GetRenderGrids, &DocumentData::SetRenderGrids>,
    &kSetting<&DocumentData::GetRenderMeasurements, &DocumentData::SetRenderMeasurements>,
    &kExportCommand<ExportDXF>,
    &kExportCommand<Export3DS>,
    &kToolSetting<&DocumentData::GetMultiSurfaceOperations,
                  &DocumentData::SetMultiSurfaceOperations>,
    &kToolSetting<&DocumentData::GetClipToSurfaceEdges, &DocumentData::SetClipToSurfaceEdges>,
    &kSetting<&DocumentData::GetReturn3DLayer, &DocumentData::SetReturn3DLayer>,
    &kExportCommand<ExportQDE>,
};

const Access* FindAccess(CObjID id) {
  // The subtraction is unsigned, so one comparison covers both ends. The base plus 4 gives 4,
  // kExportDXF; an identifier one below the base wraps to 4294967295 and goes on to the search by
  // name.
  const std::uint32_t choice = id.GetValue() - kFlyoutCommands.GetValue();
  if (choice < std::size(kMenuOptions)) return kMenuOptions[choice];
  const auto* option =
      std::ranges::find_if(kOptions, [id](const Option& one) { return one.id == id; });
  return option == std::end(kOptions) ? nullptr : &option->access;
}

}  // namespace

std::optional<OptionValue> GetOption(Document& document, CObjID id) {
  const Access* option = FindAccess(id);
  if (!option) return std::nullopt;
  return option->get(document.GetData());
}

// True means that the identifier is known, not that anything changed. `enabled` isn't checked
// here, so a caller that cares must ask GetOption first.
bool SetOption(Document& document, CObjID id, double value, OptionStage stage) {
  const Access* option = FindAccess(id);
  if (option) option->set(document, document.GetData(), value, stage);
  return option != nullptr;
}

// The same three options whose setters pass both ends of a row to their manager.
bool RecordsEachRow(CObjID id) {
  return id.IsNamed(kGridSize) || id.IsNamed(kPlaneAngle) || id.IsNamed(kLength);
}

void DropOptionChange(Document& document, CObjID id, double startValue) {
  if (id.IsNamed(kGridSize) || id.IsNamed(kPlaneAngle)) {
    // The manager drops its open gesture by itself, so startValue isn't needed here.
    document.GetData().GetSurfacesModeManager()->AbandonGesture();
  } else {
    // Length and the remaining options get their old value as the last change of the running row.
    // With `first` true it would count as the start of a new one.
    SetOption(document, id, startValue, {false, true});
  }
}

}  // namespace Project
