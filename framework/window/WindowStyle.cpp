#include "framework/window/WindowStyle.h"

#include "platform/Windows.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kFrameFeatures = kWin_CanClose | kWin_CanSize | kWin_HasSizeBox |
                                         kWin_LiveResize | kWin_CanMaximize | kWin_CanMinimize;
constexpr std::uint32_t kBoxes = kWin_CanMaximize | kWin_CanMinimize;

struct KindRow {
  EWindowKind kind;
  std::uint32_t needs;  // options without which the next row of the kind holds
  DWORD style;
  DWORD exStyle;
  std::uint32_t shown;  // features that show in the frame
  DWORD fixedStyle;     // when the window can't be sized
  DWORD fixedExStyle;
  std::uint32_t on;  // features whatever the options say
  std::uint32_t off;
};

constexpr DWORD kTitled = WS_CAPTION | WS_SYSMENU;
constexpr DWORD kPlain = WS_POPUP | WS_DLGFRAME;

constexpr KindRow kKinds[] = {
    {kWin_Document, 0, kTitled, 0, kBoxes | kWin_CanSize, 0, WS_EX_WINDOWEDGE,
     kWin_CanClose | kWin_CanMove, 0},
    {kWin_Alert, kWin_CanMove, WS_CAPTION, WS_EX_DLGMODALFRAME, 0, 0, 0, kWin_DisableOwner,
     kFrameFeatures},
    {kWin_Alert, 0, kPlain, 0, 0, 0, 0, kWin_DisableOwner, kFrameFeatures},
    {kWin_Dialog, kWin_CanMove, WS_CAPTION, 0, kBoxes | kWin_CanSize | kWin_CanClose, 0,
     WS_EX_DLGMODALFRAME, kWin_DisableOwner, 0},
    {kWin_Dialog, 0, kPlain, 0, 0, 0, 0, kWin_DisableOwner, kFrameFeatures},
    {kWin_Palette, 0, WS_CAPTION, WS_EX_TOOLWINDOW, kBoxes | kWin_CanSize | kWin_CanClose,
     WS_BORDER, 0, kWin_CanMove, 0},
    {kWin_Toolbar, 0, WS_POPUP | WS_BORDER, 0, 0, 0, 0, 0, kFrameFeatures | kWin_CanMove},
    {kWin_Popup, 0, kPlain, WS_EX_TOPMOST, 0, 0, 0, 0,
     kFrameFeatures | kWin_CanMove | kWin_DisableOwner},
    {kWin_MDIFrame, 0, kTitled, 0, kBoxes | kWin_CanSize, 0, WS_EX_WINDOWEDGE,
     kWin_CanClose | kWin_CanMove, 0},
    {kWin_MDIDocument, 0, WS_CHILD | WS_CLIPSIBLINGS | kTitled, WS_EX_MDICHILD,
     kBoxes | kWin_CanSize, 0, WS_EX_WINDOWEDGE, kWin_CanClose | kWin_CanMove, 0},
    {kWin_Layered, 0, WS_POPUP, WS_EX_LAYERED | WS_EX_TOOLWINDOW, 0, 0, 0, 0, 0},
    {kWin_PlainTool, 0, WS_POPUP, WS_EX_TOOLWINDOW, 0, 0, 0, 0, 0},
    {kWin_TopmostTool, 0, WS_CAPTION, WS_EX_TOOLWINDOW | WS_EX_TOPMOST,
     kBoxes | kWin_CanSize | kWin_CanClose, WS_BORDER, 0, kWin_CanMove, 0},
};

struct FeatureStyle {
  std::uint32_t feature;
  DWORD style;
};
constexpr FeatureStyle kFeatureStyles[] = {{kWin_CanClose, WS_SYSMENU},
                                           {kWin_CanSize, WS_THICKFRAME},
                                           {kWin_CanMaximize, WS_MAXIMIZEBOX},
                                           {kWin_CanMinimize, WS_MINIMIZEBOX}};

}  // namespace

WindowStyle ChooseWindowStyle(EWindowKind kind, std::uint32_t options) {
  for (const KindRow& row : kKinds) {
    if (row.kind != kind || (options & row.needs) != row.needs) continue;
    WindowStyle result{row.style, row.exStyle, (options | row.on) & ~row.off};
    for (const FeatureStyle& entry : kFeatureStyles) {
      if (options & row.shown & entry.feature) result.style |= entry.style;
    }
    if (!(options & kWin_CanSize)) {
      result.style |= row.fixedStyle;
      result.exStyle |= row.fixedExStyle;
    }
    if (!(result.features & kWin_CanSize)) result.features &= ~(kWin_HasSizeBox | kWin_LiveResize);
    return result;
  }
  return {0, 0, options};
}

}  // namespace Vantor
