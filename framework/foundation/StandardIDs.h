// The identifiers that the framework itself knows by name. Each is registered on first use.
#pragma once

#include "framework/foundation/Identifiers.h"

namespace Vantor {

// Messages.
inline constinit const CNamedObjID kMessageKeyDown{"Vantor/Message/KeyDown"};
inline constinit const CNamedObjID kMessageKeyUp{"Vantor/Message/KeyUp"};
inline constinit const CNamedObjID kMessageKeyChar{"Vantor/Message/KeyChar"};
inline constinit const CNamedObjID kMessageKeyDeadChar{"Vantor/Message/KeyDeadChar"};
inline constinit const CNamedObjID kMessageSysKeyDown{"Vantor/Message/SysKeyDown"};
inline constinit const CNamedObjID kMessageSysKeyUp{"Vantor/Message/SysKeyUp"};
inline constinit const CNamedObjID kMessageSysKeyChar{"Vantor/Message/SysKeyChar"};
inline constinit const CNamedObjID kMessageSysKeyDeadChar{"Vantor/Message/SysKeyDeadChar"};
inline constinit const CNamedObjID kMessageMouseDown{"Vantor/Message/MouseDown"};
inline constinit const CNamedObjID kMessageMouseUp{"Vantor/Message/MouseUp"};
inline constinit const CNamedObjID kMessageMouseMoved{"Vantor/Message/MouseMoved"};
inline constinit const CNamedObjID kMessageWindowMove{"Vantor/Message/WindowMove"};
inline constinit const CNamedObjID kMessageWindowResize{"Vantor/Message/WindowResize"};
inline constinit const CNamedObjID kMessagePopupClosed{"Vantor/Message/PopupClosed"};
inline constinit const CNamedObjID kMessageDisposePane{"Vantor/Message/DisposePane"};
inline constinit const CNamedObjID kMessageSizeBoxBegin{"vantor/message/sizeBoxBegin"};
inline constinit const CNamedObjID kMessageSizeBoxEnd{"vantor/message/sizeBoxEnd"};

// Mouse buttons.
inline constinit const CNamedObjID kMouseButtonPrimary{"Vantor/MouseButton/Primary"};
inline constinit const CNamedObjID kMouseButtonContext{"Vantor/MouseButton/Context"};
inline constinit const CNamedObjID kMouseButtonTertiary{"Vantor/MouseButton/Tertiary"};
inline constinit const CNamedObjID kMouseButtonBackward{"Vantor/MouseButton/Backward"};
inline constinit const CNamedObjID kMouseButtonForward{"Vantor/MouseButton/Forward"};

// Answers and parts of alerts.
inline constinit const CNamedObjID kAlertOk{"Vantor/Alert/Ok"};
inline constinit const CNamedObjID kAlertCancel{"Vantor/Alert/Cancel"};
inline constinit const CNamedObjID kAlertOther{"Vantor/Alert/Other"};
inline constinit const CNamedObjID kAlertOther2{"Vantor/Alert/Other2"};
inline constinit const CNamedObjID kAlertPrompt{"Vantor/Alert/Prompt"};
inline constinit const CNamedObjID kAlertDontShowAgain{"Vantor/Alert/DNSA"};

// The other buttons answer with one of these.
inline constinit const CNamedObjID& kAlertYes = kAlertOk;
inline constinit const CNamedObjID& kAlertRetry = kAlertOk;
inline constinit const CNamedObjID& kAlertSave = kAlertOk;
inline constinit const CNamedObjID& kAlertApply = kAlertOk;
inline constinit const CNamedObjID& kAlertAbort = kAlertCancel;
inline constinit const CNamedObjID& kAlertNo = kAlertOther;
inline constinit const CNamedObjID& kAlertIgnore = kAlertOther;
inline constinit const CNamedObjID& kAlertDontSave = kAlertOther;
inline constinit const CNamedObjID& kAlertDontApply = kAlertOther;
inline constinit const CNamedObjID& kAlertYesToAll = kAlertOther2;

// Parts of windows and controls.
inline constinit const CNamedObjID kWindowCloseBox{"Vantor/Window/CloseBox"};
inline constinit const CNamedObjID kWindowSizeBox{"Vantor/Window/SizeBox"};
inline constinit const CNamedObjID kMDIPane{"Vantor/MDIFrame/MDIPane"};
inline constinit const CNamedObjID kZoomComboZoom{"Vantor/ZoomProgressCombo/Zoom"};
inline constinit const CNamedObjID kZoomComboProgress{"Vantor/ZoomProgressCombo/Progress"};
inline constinit const CNamedObjID kZoomPanelIncButton{"Vantor/ZoomPanel/IncButton"};
inline constinit const CNamedObjID kZoomPanelDecButton{"Vantor/ZoomPanel/DecButton"};
inline constinit const CNamedObjID kComboBoxEdit{"Vantor/ComboBox/Edit"};
inline constinit const CNamedObjID kComboBoxPopdown{"Vantor/ComboBox/Popdown"};
inline constinit const CNamedObjID kComboPopdownScroller{"Vantor/ComboPopdown/Scroller"};
inline constinit const CNamedObjID kComboPopdownSheet{"Vantor/ComboPopdown/Sheet"};
inline constinit const CNamedObjID kSheetEditField{"Vantor/Sheet/EditField"};
inline constinit const CNamedObjID kScrollerHorizontalBar{"Vantor/Scroller/HorizontalBar"};
inline constinit const CNamedObjID kScrollerVerticalBar{"Vantor/Scroller/VerticalBar"};
inline constinit const CNamedObjID kScrollerSizeBox{"Vantor/Scroller/SizeBox"};
inline constinit const CNamedObjID kPopupSliderPopup{"vantor/popupSlider/popup"};
inline constinit const CNamedObjID kEditSliderEdit{"vantor/editSlider/edit"};
inline constinit const CNamedObjID kEditSliderSlider{"vantor/editSlider/slider"};
inline constinit const CNamedObjID kEditPopupSliderEdit{"vantor/editPopupSlider/edit"};
inline constinit const CNamedObjID kEditPopupSliderPopup{"vantor/editPopupSlider/popup"};
inline constinit const CNamedObjID kSliderPopupSlider{"vantor/sliderPopup/slider"};
inline constinit const CNamedObjID kDefaultOk{"vantor/default/ok"};
inline constinit const CNamedObjID kDefaultCancel{"vantor/default/cancel"};
inline constinit const CNamedObjID kToolSetDefault{"vantor/tool/set/default"};

// Blocks of 100 identifiers: use Get().GetValue() + k.
inline constinit const CNamedObjID kTabPane{"vantor/tab/pane", 100};
inline constinit const CNamedObjID kTabDock{"vantor/tab/dock", 100};
inline constinit const CNamedObjID kTabStack{"vantor/tab/stack", 100};

// Menus.
inline constinit const CNamedMenuID kMenuSystem{"vantor/menu/system"};
inline constinit const CNamedMenuID kMenuFile{"vantor/menu/file"};
inline constinit const CNamedMenuID kMenuEdit{"vantor/menu/edit"};
inline constinit const CNamedMenuID kMenuView{"vantor/menu/view"};
inline constinit const CNamedMenuID kMenuWindow{"vantor/menu/window"};
inline constinit const CNamedMenuID kMenuHelp{"vantor/menu/help"};

// Commands.
inline constinit const CNamedCommandID kCommandSystemItems{"vantor/item/systemItems"};
inline constinit const CNamedCommandID kCommandAbout{"vantor/command/about"};
inline constinit const CNamedCommandID kCommandHelp{"vantor/command/help"};
inline constinit const CNamedCommandID kCommandNew{"vantor/command/new"};
inline constinit const CNamedCommandID kCommandOpen{"vantor/command/open"};
inline constinit const CNamedCommandID kCommandClose{"vantor/command/close"};
inline constinit const CNamedCommandID kCommandSave{"vantor/command/save"};
inline constinit const CNamedCommandID kCommandSaveAs{"vantor/command/saveAs"};
inline constinit const CNamedCommandID kCommandSaveCopyAs{"vantor/command/saveCopyAs"};
inline constinit const CNamedCommandID kCommandRevert{"vantor/command/revert"};
inline constinit const CNamedCommandID kCommandPrint{"vantor/command/print"};
inline constinit const CNamedCommandID kCommandPageSetup{"vantor/command/pageSetup"};
inline constinit const CNamedCommandID kCommandQuit{"vantor/command/quit"};
inline constinit const CNamedCommandID kCommandUndo{"vantor/command/undo"};
inline constinit const CNamedCommandID kCommandRedo{"vantor/command/redo"};
inline constinit const CNamedCommandID kCommandUndoRedo{"vantor/command/undoRedo"};
inline constinit const CNamedCommandID kCommandStepBackward{"vantor/command/stepBackward"};
inline constinit const CNamedCommandID kCommandStepForward{"vantor/command/stepForward"};
inline constinit const CNamedCommandID kCommandCut{"vantor/command/cut"};
inline constinit const CNamedCommandID kCommandCopy{"vantor/command/copy"};
inline constinit const CNamedCommandID kCommandPaste{"vantor/command/paste"};
inline constinit const CNamedCommandID kCommandClear{"vantor/command/clear"};
inline constinit const CNamedCommandID kCommandSelectAll{"vantor/command/selectAll"};
inline constinit const CNamedCommandID kCommandSelectNone{"vantor/command/selectNone"};
inline constinit const CNamedCommandID kCommandPreferences{"vantor/command/preferences"};

}  // namespace Vantor
