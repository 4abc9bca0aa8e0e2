#include "framework/foundation/StartFramework.h"

#include "framework/foundation/CActivationContext.h"
#include "framework/foundation/StandardIDs.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

template <typename... Named>
void Register(const Named&... names) {
  (names.Get(), ...);
}

// Everything that the framework makes known by name, in order. An identifier must get its kind and
// its range here, before a layout mentions it by its name alone.
void RegisterAll() {
  Register(kWindowCloseBox, kWindowSizeBox, kMessageWindowMove, kMessageWindowResize,
           kMessagePopupClosed);
  Register(kAlertOk, kAlertCancel, kAlertOther, kAlertOther2, kAlertPrompt, kAlertDontShowAgain);
  Register(kMenuSystem, kMenuFile, kMenuEdit, kMenuView, kMenuWindow, kMenuHelp);
  Register(kCommandSystemItems, kCommandAbout, kCommandHelp, kCommandNew, kCommandOpen,
           kCommandClose, kCommandSave, kCommandSaveAs, kCommandSaveCopyAs, kCommandRevert,
           kCommandPrint, kCommandPageSetup, kCommandQuit, kCommandUndo, kCommandRedo,
           kCommandUndoRedo, kCommandStepBackward, kCommandStepForward, kCommandCut, kCommandCopy,
           kCommandPaste, kCommandClear, kCommandSelectAll, kCommandSelectNone,
           kCommandPreferences);
  Register(kZoomComboZoom, kZoomComboProgress, kZoomPanelIncButton, kZoomPanelDecButton);
  Register(kMessageKeyDown, kMessageKeyUp, kMessageKeyChar, kMessageKeyDeadChar, kMessageSysKeyDown,
           kMessageSysKeyUp, kMessageSysKeyChar, kMessageSysKeyDeadChar, kMessageMouseDown,
           kMessageMouseUp, kMessageMouseMoved);
  Register(kMouseButtonPrimary, kMouseButtonContext, kMouseButtonTertiary, kMouseButtonBackward,
           kMouseButtonForward);
  Register(kToolSetDefault);
  Register(kMessageSizeBoxBegin, kMessageSizeBoxEnd, kMessageDisposePane, kMDIPane);
  Register(kTabPane);
  Register(kPopupSliderPopup, kEditSliderEdit, kEditSliderSlider, kEditPopupSliderEdit,
           kEditPopupSliderPopup);
  Register(kComboBoxEdit, kComboBoxPopdown, kComboPopdownScroller, kComboPopdownSheet,
           kSheetEditField, kScrollerHorizontalBar, kScrollerVerticalBar, kScrollerSizeBox);
  Register(kTabDock, kTabStack, kSliderPopupSlider, kDefaultOk, kDefaultCancel);
}

}  // namespace

void StartFramework() {
  [[maybe_unused]] static const bool registered = (RegisterAll(), true);

  constexpr DWORD kAllClasses = 0x7FF;
  const INITCOMMONCONTROLSEX controls{sizeof controls, kAllClasses};
  const CActivationContext context;
  if (context.IsReady()) InitCommonControlsEx(&controls);  // failing, it leaves plain controls
}

}  // namespace Vantor
