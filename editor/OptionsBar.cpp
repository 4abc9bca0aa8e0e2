/*
 * Connects the controls of the strip to the document in both directions. SetUp registers for the
 * engine's notices; Refresh writes the engine's values into the current tool's controls and the
 * menu, while updating_ keeps the controls' answers from coming back as changes. User input
 * arrives in HandleValue and HandleCommand: single choices go straight through Choose, numbers
 * through Change, which gathers them in series_ until EndSeries completes or drops them. GetOption
 * and SetOption do the reading and writing, keyed by the ID that a control or menu entry shares
 * with its option.
 */
#include "editor/OptionsBar.h"

#include <cmath>
#include <utility>

#include "editor/CLEColorPane.h"
#include "editor/EditorIDs.h"
#include "editor/EditorOptions.h"
#include "editor/PDialog.h"
#include "editor/ToolSet.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/controls/CEditPopupSlider.h"
#include "framework/controls/CFlyoutPopup.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/panes/CPushButton.h"
#include "framework/panes/CRadioPopup.h"
#include "framework/panes/CStaticText.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CPopup.h"

namespace Calvora {

using namespace Vantor;
using namespace Project;

namespace {

const CPaneBuilder<OptionsBar> builder("OptionsBar");

// ---- The menu ----

struct MenuEntry {
  const char* text;  // null for a separator
  FlyoutChoice choice;
  EKeyCode key = EKeyCode::kNone;  // with Ctrl
  bool shift = false;
};

constexpr MenuEntry kMenuEntries[] = {
    {"$$$/Quadrane/Flyout/ShowEdges=Show Edges", kShowEdges, EKeyCode::kH},
    {"$$$/Quadrane/Flyout/ShowMeasurements=Show Measurements", kShowMeasurements, EKeyCode::kH,
     true},
    {},
    {"$$$/Quadrane/Flyout/RenderGrids=Render Grids to Canvara", kRenderGrids},
    {"$$$/Quadrane/Flyout/RenderMeasurements=Render Measurements to Canvara", kRenderMeasurements},
    {"$$$/Quadrane/Flyout/Return3DLayer=Return 3D Layer to Canvara", kReturn3DLayer},
    {},
    {"$$$/Quadrane/Flyout/ExportDXF=Export to DXF...", kExportDXF, EKeyCode::kE},
    {"$$$/Quadrane/Flyout/Export3DS=Export to 3DS...", kExport3DS, EKeyCode::kE, true},
    {"$$$/Quadrane/Flyout/ExportQDE=Export for Kinemar (.qde)...", kExportQDE},
    {},
    {"$$$/Quadrane/Flyout/DoMultiSurfaceSelection=Allow Multi-surface Operations", kMultiSurface},
    {"$$$/Quadrane/Flyout/ClipEditsToSurface=Clip Operations to Surface Edges", kClipToSurface},
};

void FillMenu(CMenu& menu) {
  for (const MenuEntry& entry : kMenuEntries) {
    if (!entry.text) {
      new CSeparatorItem(&menu);  // the menu owns its items
      continue;
    }
    CKeyCommand keys{entry.key, CKeyModifiers()};
    keys.modifiers.SetCommand(entry.key != EKeyCode::kNone);
    keys.modifiers.SetShift(entry.shift);
    // The command number doubles as the option's ID: RefreshMenu and HandleCommand turn it back
    // into a CObjID to look the option up.
    new CCommandItem(&menu, entry.text, keys, CCommandID(kFlyoutCommands.GetValue() + entry.choice),
                     kMenuItem_NoStatus);
  }
  menu.SetEnabled(true);
}

// ---- The choices of the pop-up menus ----

const CNamedObjID kMoveMode{"calvora/optionsbar/marquee/movemode"};

constexpr const char* kMoveModes[] = {
    "$$$/Quadrane/optionsbar/marquee/movemode/1=Destination",
    "$$$/Quadrane/optionsbar/marquee/movemode/2=Source",
};
constexpr const char* kHealModes[] = {
    "$$$/Quadrane/optionsbar/marquee/blending/1=Off",
    "$$$/Quadrane/optionsbar/marquee/blending/2=Luminance",
    "$$$/Quadrane/optionsbar/marquee/blending/3=On",
};

// The position of a text is the option's value: Destination is 0, Source is 1. Every pop-up other
// than the one for the move mode gets the heal modes, so another one with different choices needs
// its own case here.
void FillChoices(CRadioPopup& popup) {
  const auto add = [&popup](const auto& texts) {
    for (const char* text : texts) popup.AddItem(text, false, false);
  };
  kMoveMode == popup.GetID() ? add(kMoveModes) : add(kHealModes);
  popup.SyncSelection(false);
  popup.SetNoFocusOnClick(true);  // as for all options
}

std::uint32_t GetToolHelp(ToolID tool) {
  switch (tool) {
    case ToolID::kEditPlane:
      return kHelpEditPlane;
    case ToolID::kCreatePlane:
      return kHelpCreatePlane;
    case ToolID::kMarquee:
      return kHelpMarquee;
    case ToolID::kCloneStamp:
      return kHelpCloneStamp;
    case ToolID::kTransform:
      return kHelpTransform;
    case ToolID::kHand:
      return kHelpHand;
    case ToolID::kZoom:
      return kHelpZoom;
    case ToolID::kEyedropper:
      return kHelpEyedropper;
    case ToolID::kPaintBrush:
      return kHelpPaintBrush;
    case ToolID::kMeasure:
      return kHelpMeasure;
    default:
      return kNoHelp;
  }
}

// Steps there and back leave traces in the last digits.
bool IsSame(double first, double second) { return std::abs(first - second) <= 1e-5; }

// The keyboard is in the field, or the slider is open.
bool IsInUse(const CMessenger* control) {
  // A null source or another kind of control gives null here and counts as not in use, so only an
  // edit slider can hold a row open.
  const auto* slider = dynamic_cast<const CEditPopupSlider*>(control);
  return slider &&
         (slider->GetField()->IsEditing() || (slider->GetPopup() && slider->GetPopup()->IsOpen()));
}

// A colour travels as a number of 24 bits, which a double holds exactly. ToColor sets the top byte
// to 255 again.
std::uint32_t ToNumber(CColor color) { return color.GetValue() & 0xFFFFFF; }

CColor ToColor(double value) {
  return CColor(0xFF000000 | static_cast<std::uint32_t>(std::lround(value)));
}

}  // namespace

OptionsBar::OptionsBar(CView* parent, CViewParams& params)
    : CSwitchPane(parent, params),
      document_(PDialog::GetHostOf(*this).GetDocument()),
      menu_(this, kFlyoutMenu, kMenuItem_KeepState) {
  FillMenu(menu_);
}

OptionsBar::~OptionsBar() {
  DeleteSubviews();  // their buttons know the menu
  Dispose();
}

void OptionsBar::FinishCreate() {
  SetUp();
  // Until here updating_ is true, so what the controls report while they are being filled does not
  // reach the document.
  updating_ = false;
}

void OptionsBar::SetUp() {
  DocumentData& data = document_.GetData();
  data.AddToolListener(this);
  data.AddPendingWorkListener(this);
  data.AddSettingListener(this);
  data.AddDocumentListener(this);
  data.GetUndoer().AddListener(this);
  data.GetSurfacesModeManager()->AddListener(this);
  // This manager sends two kinds of notice and the strip listens to both, so a plain this would
  // fit either overload. The cast picks one.
  data.GetMeasurementManager()->AddListener(
      static_cast<Listener<MeasurementSelectionMessage const&>*>(this));
  data.GetMeasurementManager()->AddListener(
      static_cast<Listener<ChangeMeasurementMessage const&>*>(this));
  data.GetPaintBrushModeManager()->AddListener(
      static_cast<Listener<ChangeBrushColorMessage const&>*>(this));
  data.GetPaintBrushModeManager()->AddListener(
      static_cast<Listener<ChangeBrushParamsMessage const&>*>(this));
  data.GetCloneBrushModeManager()->AddListener(
      static_cast<Listener<ChangeBrushParamsMessage const&>*>(this));
  SetUpCase(*this);

  data.SetTool(data.GetSurfacesModeManager()->IsEmpty() ? ToolID::kCreatePlane
                                                        : ToolID::kEditPlane);
  // Called directly, so that the right case is filled and shown even if SetTool sends no notice.
  HandleMessage(data.GetTool());
  UpdateOKButton();
}

void OptionsBar::SetUpCase(CView& view) {
  if (auto* flyout = dynamic_cast<CFlyoutPopup*>(&view)) flyout->SetMenu(&menu_);
  if (auto* popup = dynamic_cast<CRadioPopup*>(&view)) FillChoices(*popup);
  for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) SetUpCase(*view.GetSubview(i));
}

// Showing what the engine has

void OptionsBar::Refresh() {
  // Inside a transaction only a note is taken, and the handler of DocumentMessage makes up for it
  // at the end. A refresh that does run clears the note.
  refreshPending_ = inTransaction_;
  if (inTransaction_) return;
  // Puts back the former value rather than false, since calls can nest and the one made during
  // SetUp must leave updating_ true.
  const ScopeExit restore([this, former = std::exchange(updating_, true)] { updating_ = former; });
  if (CCasePane* current = FindCase(GetToolViewID(document_.GetData().GetTool()))) {
    RefreshControls(*current);
  }
  RefreshMenu();
}

void OptionsBar::RefreshControls(CView& view) {
  // A view without an option is taken for a container and its subviews are searched; one with an
  // option is not searched further.
  const std::optional<OptionValue> option = GetOption(document_, view.GetID());
  if (!option) {
    for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) RefreshControls(*view.GetSubview(i));
    return;
  }
  const double value = option->value;
  if (auto* swatch = dynamic_cast<CLEColorPane*>(&view)) {
    swatch->SetColor(ToColor(value), false);
    return;
  }
  if (auto* slider = dynamic_cast<CEditPopupSlider*>(&view)) {
    const bool isInHand = series_ && series_->option == view.GetID();  // the user is at it
    // A number that the user is dragging or typing must not be overwritten by the notices that his
    // own change sets off. One that differs only in the last digits is left alone too.
    if (!isInHand && !IsSame(slider->GetValue(), value)) slider->AssignValue(value);
  } else if (auto* popup = dynamic_cast<CRadioPopup*>(&view)) {
    // Pop-ups count their items from 1 and options from 0: option value 1 selects item 2.
    // HandleValue takes the 1 off again.
    popup->SetValue(static_cast<std::uint32_t>(std::lround(value)) + 1, true);
  } else if (auto* button = dynamic_cast<CButtonControl*>(&view)) {
    button->SetChecked(std::lround(value) != 0);
  }
  if (view.IsEnabled() != option->enabled) view.SetEnabled(option->enabled);
}

void OptionsBar::RefreshMenu() {
  for (std::uint32_t i = 0; i < menu_.GetItemCount(); ++i) {
    CMenuItem* item = menu_.GetItem(i);
    const std::optional option = GetOption(document_, CObjID(item->GetCommandID().GetValue()));
    if (!option) continue;
    item->SetEnabled(option->enabled);
    item->SetChecked(option->value != 0);
  }
}

// As the dialog decides whether there is anything to accept.
void OptionsBar::UpdateOKButton() {
  auto* dialog = dynamic_cast<PDialog*>(GetWindow());
  CView* button = dialog ? dialog->FindSubview(kOKButton, true) : nullptr;
  if (button) button->SetEnabled(dialog->HasSomethingToApply());
}

void OptionsBar::Show(std::uint32_t id, const Parameters& parameters) {
  auto* line = dynamic_cast<CStaticText*>(GetWindow()->FindSubview(kHelpLine, true));
  if (!line) return;
  CString text(GetLocalizable(id));
  text.Localize();
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    text.ReplaceParam(static_cast<std::uint32_t>(i), CString(std::u16string_view(parameters[i])));
  }
  line->SetText(text, false);
  line->DeleteTips();
  line->AddTip(text, kTip_Always);  // the whole text where the line cuts it off
}

// What the user changes

bool OptionsBar::HandleValue(const CValueMessage& message) {
  if (updating_) return false;
  const CObjID option = message.GetID();
  if (const auto* number = dynamic_cast<const CValMsg<CNumber>*>(&message)) {
    return Change(option, number->GetValue(), message.GetCode(), IsInUse(message.GetSource()));
  }
  if (const auto* item = dynamic_cast<const CValMsg<std::uint32_t>*>(&message)) {
    return item->GetValue() > 0 && Choose(option, item->GetValue() - 1.0);
  }
  if (const auto* state = dynamic_cast<const CValMsg<EButtonValue>*>(&message)) {
    return Choose(option, state->GetValue());
  }
  if (const auto* color = dynamic_cast<const CValMsg<CColor>*>(&message)) {
    Choose(option, ToNumber(color->GetValue()));
  }
  return false;
}

bool OptionsBar::Choose(CObjID option, double value) {
  // A number still under way is completed first, so that this choice does not become part of its
  // row.
  EndSeries();
  return SetOption(document_, option, value, {});
}

// Typing 12 over 10 shows the path of a row. The first edit, 1, opens it with start 10 and goes to
// the engine as the first change; 12 follows as one in between; the end of the edit sends 12 again
// as the last. A single step from 10 to 11 that ends its row at once goes out only once, as first
// and last together. The result is false only for an ID that has no option.
bool OptionsBar::Change(CObjID option, double value, std::uint32_t code, bool isInUse) {
  const std::optional<OptionValue> present = GetOption(document_, option);
  if (!present) return false;
  // Only one row can be open: a value from another control ends it.
  if (series_ && series_->option != option) EndSeries();
  const bool isRowOver = !isInUse || !RecordsEachRow(option);  // with this drag or step
  const auto begin = [&] {
    if (!series_) series_ = Series{option, present->value, present->value, present->value};
  };
  const auto settle = [&](double settled) {
    isRowOver ? EndSeriesAt(settled) : ChangeSeries(settled);
  };
  switch (code) {
    case kValueChangeBegins:
      if (isRowOver) EndSeries();  // the former one
      begin();
      // A drag that is given up comes back to this value, not to start, because a row can hold
      // several drags. If it began at 10 and the first drag was committed at 15, giving up the
      // second at 20 leads back to 15.
      series_->beforeDrag = series_->value;
      break;
    case kValueEdited:
      begin();
      ChangeSeries(value);
      break;
    case kValueChanging:
      if (series_) ChangeSeries(value);
      break;
    case kValueCommitted:
    case kValueStepped:
      begin();
      // If the end of the drag is reported after the commit, it then settles on the committed
      // value instead of taking it back.
      series_->beforeDrag = value;
      settle(value);
      break;
    case kValueEditEnds:  // the field shows its number rounded: what was typed counts
      EndSeries();
      break;
    case kValueChangeEnds:  // a drag that has not been committed
      if (series_) settle(series_->beforeDrag);
      break;
    default:
      break;
  }
  return true;
}

void OptionsBar::ChangeSeries(double value) {
  if (value == series_->value) return;
  // Both fields are set before the call to the engine, so that a notice which ends the row from
  // within that call finds them up to date.
  const bool first = !std::exchange(series_->changed, true);
  series_->value = value;
  SetOption(document_, series_->option, value, {first, false});
  UpdateOKButton();
}

// An open slider is a window of its own, which has been left now.
void OptionsBar::OnActivate() {
  CSwitchPane::OnActivate();
  EndSeries();
}

void OptionsBar::EndSeriesAt(double value) {
  series_->value = value;
  EndSeries();
}

void OptionsBar::EndSeries() {
  if (!series_) return;
  // The row is taken out first: a notice that arrives during the calls below finds none and cannot
  // end it twice, and Refresh may write into the slider again.
  const Series series = *std::exchange(series_, std::nullopt);
  if (IsSame(series.value, series.start)) {
    // From 10 to 12 and back to 10 leaves no undo step: what the engine has heard is withdrawn. If
    // it has heard nothing, there is nothing to withdraw.
    if (series.changed) DropOptionChange(document_, series.option, series.start);
  } else {
    // The pair says whether this is the row's first change and whether it is the last.
    SetOption(document_, series.option, series.value, {!series.changed, true});
  }
  Refresh();
  UpdateOKButton();
}

bool OptionsBar::HandleCommand(const CCommandMessage& message) {
  const auto* command = dynamic_cast<const CMenuCommand*>(&message);
  if (updating_ || !command) return false;
  const CObjID id(command->GetCommand().GetValue());
  const std::optional<OptionValue> present = GetOption(document_, id);
  // An entry works as a switch: 0 becomes 1, and any other value becomes 0.
  return present && Choose(id, present->value == 0);
}

// Notices of the engine

void OptionsBar::HandleMessage(ToolID const tool) {
  CPopup::CloseAll(true);
  // The case is filled before it is shown. That works because Refresh finds it by the document's
  // tool, not by which case is current.
  Refresh();
  SetCurrentCase(GetToolViewID(tool));
  HelperText::SetText(GetToolHelp(tool));
}

void OptionsBar::HandleMessage(MultiUndoer::UndoerNotifyState) {
  Refresh();
  UpdateOKButton();
}

void OptionsBar::HandleMessage(DocumentSettingMessage const& message) {
  if (message.kind == DocumentSettingMessage::kCalcProjection) return;
  Refresh();
  if (message.kind == DocumentSettingMessage::kOutput) UpdateOKButton();
}

void OptionsBar::HandleMessage(DocumentMessage const& message) {
  if (message.kind == DocumentMessage::kBegin) inTransaction_ = true;
  if (message.kind != DocumentMessage::kAfterEnd) return;
  // Cleared before Refresh, which would otherwise only postpone itself again.
  inTransaction_ = false;
  if (refreshPending_) Refresh();
}

}  // namespace Calvora

namespace Vantor {

CView* CPaneBuilder<Calvora::OptionsBar>::Build(CView* parent, CViewParams& params) {
  return new Calvora::OptionsBar(parent, params);  // the parent owns it
}

}  // namespace Vantor
