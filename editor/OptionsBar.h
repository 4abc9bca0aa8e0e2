// The strip at the top of the dialog with the options of the current tool: a case for each tool. It
// is where the dialog's controls meet the engine. It shows the engine's values, hands on what the
// user changes, enables the OK button, and shows the line of help.
//
// Changes of a number come in rows: a drag, or typing. A row is one undo step, made when it ends;
// none when it ends where it began. What describes planes, such as the grid size, goes on with its
// row until the user leaves the control, whatever the keys and the mouse do there.
#pragma once

#include <memory>
#include <optional>

#include "engine/document/Document.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/SurfaceMessages.h"
#include "framework/menus/CMenu.h"
#include "framework/panes/CSwitchPane.h"

namespace Calvora {

class OptionsBar final : public Vantor::CSwitchPane,
                         private HelperText,
                         private Listener<ToolID const>,
                         private Listener<PendingWorkMessage const&>,
                         private Listener<SurfaceSelectionMessage const&>,
                         private Listener<MultiUndoer::UndoerNotifyState>,
                         private Listener<DocumentSettingMessage const&>,
                         private Listener<ChangeBrushColorMessage const&>,
                         private Listener<ChangeBrushParamsMessage const&>,
                         private Listener<DocumentMessage const&>,
                         private Listener<MeasurementSelectionMessage const&>,
                         private Listener<ChangeMeasurementMessage const&> {
 public:
  OptionsBar(Vantor::CView* parent, Vantor::CViewParams& params);
  ~OptionsBar() override;

  void FinishCreate() override;
  bool HandleValue(const Vantor::CValueMessage& message) override;
  bool HandleCommand(const Vantor::CCommandMessage& message) override;

 protected:
  void OnActivate() override;

 private:
  // A row of changes under way.
  struct Series {
    Vantor::CObjID option;
    double start;  // the engine's value before it
    double value;
    double beforeDrag;     // the value to which a drag can come back
    bool changed = false;  // the engine has heard of it
  };

  void SetUp();
  void SetUpCase(Vantor::CView& view);

  // Writes the engine's values into the controls of the current case; at the end of the edit that
  // is under way, if there is one.
  void Refresh();
  void RefreshControls(Vantor::CView& view);
  void RefreshMenu();
  void UpdateOKButton();

  // isInUse: the user hasn't left the control yet.
  bool Change(Vantor::CObjID option, double value, std::uint32_t code, bool isInUse);
  bool Choose(Vantor::CObjID option, double value);  // at once, with nothing to follow
  void ChangeSeries(double value);
  void EndSeriesAt(double value);
  void EndSeries();

  void Show(std::uint32_t id, const Parameters& parameters) override;

  void HandleMessage(ToolID const tool) override;
  void HandleMessage(PendingWorkMessage const&) override { EndSeries(); }
  void HandleMessage(SurfaceSelectionMessage const&) override { Refresh(); }
  void HandleMessage(MultiUndoer::UndoerNotifyState) override;
  void HandleMessage(DocumentSettingMessage const& message) override;
  void HandleMessage(ChangeBrushColorMessage const&) override { Refresh(); }
  void HandleMessage(ChangeBrushParamsMessage const&) override { Refresh(); }
  void HandleMessage(DocumentMessage const& message) override;
  void HandleMessage(MeasurementSelectionMessage const&) override { Refresh(); }
  void HandleMessage(ChangeMeasurementMessage const&) override { Refresh(); }

  Document& document_;
  Vantor::CMenu menu_;    // shared by the buttons of all cases
  bool updating_ = true;  // what the controls say now comes from here
  bool inTransaction_ = false;
  bool refreshPending_ = false;
  std::optional<Series> series_;
};

}  // namespace Calvora

namespace Vantor {

template <>
class CPaneBuilder<Calvora::OptionsBar> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
