// The numbers with which layouts describe a window: its kind, its features and where it opens.
#pragma once

#include <cstdint>

namespace Vantor {

enum EWindowKind : std::uint32_t {
  kWin_Document = 1,
  kWin_Alert = 2,    // modal
  kWin_Dialog = 3,   // modal
  kWin_Palette = 4,  // floats over its owner
  kWin_Toolbar = 5,  // floats, without caption
  kWin_Popup = 6,
  kWin_MDIFrame = 7,
  kWin_MDIDocument = 8,  // lies in the client window of an MDI frame

  // Tool windows without a name in layouts.
  kWin_Layered = 9,
  kWin_PlainTool = 10,
  kWin_TopmostTool = 11,
};

enum EWindowOption : std::uint32_t {
  kWin_NoFeatures = 0,
  kWin_CanClose = 0x1,
  kWin_CanMove = 0x2,  // has a caption
  kWin_CanSize = 0x4,
  kWin_HasSizeBox = 0x8,
  kWin_LiveResize = 0x10,
  kWin_CanZoom = 0x20,
  kWin_CanMaximize = 0x20,
  kWin_CanCollapse = 0x40,
  kWin_CanMinimize = 0x40,
  kWin_AllFeatures = 0x7F,

  // What the window itself can do with the keyboard, as for any view. Each implies those before.
  kWin_CanTarget = 0x80,
  kWin_CanBullseye = 0x100,
  kWin_CanTabStop = 0x200,
  kWin_AllTargeting = 0x380,

  kWin_OpenHidden = 0x400,
  kWin_AutoDelete = 0x800,     // when it closes
  kWin_DisableOwner = 0x1000,  // while it shows
  kWin_DropFiles = 0x2000,
};

enum EWindowStateKind : std::uint32_t {
  kWinState_Default = 0,
  kWinState_Normal = 1,
  kWinState_Minimized = 2,
  kWinState_Maximized = 3,
  kWinState_ScreenZoomed = 4,
};

enum EMonitorChoice : std::uint32_t {
  kMonitor_Main = 0,
  kMonitor_Big = 1,
  kMonitor_Small = 2,
  kMonitor_Deep = 3,
  kMonitor_Shallow = 4,
  kMonitor_Tall = 5,
  kMonitor_Short = 6,
  kMonitor_Wide = 7,
  kMonitor_Thin = 8,
};

}  // namespace Vantor
