#include "framework/layout/LayoutConstants.h"

#include "framework/draw/CButtonGraphic.h"
#include "framework/draw/CFrameGraphic.h"
#include "framework/draw/TextStyle.h"
#include "framework/layout/CViewParams.h"
#include "framework/window/CTip.h"
#include "framework/window/ViewOptions.h"
#include "framework/window/WindowOptions.h"

namespace Vantor {
namespace {

struct NamedNumber {
  const char* name;
  std::int32_t number;
};

// A constant that layouts know by the name that it has here. Those of the panes and controls, which
// build on layouts, stand with their numbers.
#define SAME(name) \
  { #name, name }

constexpr NamedNumber kConstants[] = {
    // Views: options.
    SAME(kView_NoOptions),
    SAME(kView_Invisible),
    SAME(kView_Disabled),
    SAME(kView_Target),
    SAME(kView_Bullseye),
    SAME(kView_TabStop),
    SAME(kView_TargetRing),
    SAME(kView_ContextClick),
    SAME(kView_InvalidOnActivate),
    SAME(kView_DrawBuffer),
    SAME(kView_DrawParts),
    SAME(kView_ChunkyScroll),
    SAME(kView_EntireScroll),
    SAME(kView_BigCoordinates),
    SAME(kView_IgnoreMouseEvents),
    SAME(kView_MultiOnMouseUp),
    SAME(kView_NoFocusOnClick),
    SAME(kView_NoTabNavigate),
    SAME(kView_SupressSurrenders),

    // Views: how they follow their parent.
    SAME(kBind_XSizeable),
    SAME(kBind_YSizeable),
    SAME(kBind_XCenter),
    SAME(kBind_YCenter),
    SAME(kBind_Left),
    SAME(kBind_Top),
    SAME(kBind_Right),
    SAME(kBind_Bottom),
    SAME(kBind_XScrollable),
    SAME(kBind_YScrollable),
    SAME(kBind_PinLeft),
    SAME(kBind_PinTop),
    SAME(kBind_PinRight),
    SAME(kBind_PinBottom),
    SAME(kBind_LimitLeft),
    SAME(kBind_LimitTop),
    SAME(kBind_LimitRight),
    SAME(kBind_LimitBottom),
    SAME(kBind_PortCoordinates),
    SAME(kBind_Fixed),
    SAME(kBind_Sizeable),
    SAME(kBind_FixedLeft),
    SAME(kBind_FixedMidX),
    SAME(kBind_FixedRight),
    SAME(kBind_FixedTop),
    SAME(kBind_FixedMidY),
    SAME(kBind_FixedBottom),
    SAME(kBind_FixedCenterLeft),
    SAME(kBind_FixedCenterTop),
    SAME(kBind_FixedCenterRight),
    SAME(kBind_FixedCenterBottom),
    SAME(kBind_SizeLeft),
    SAME(kBind_SizeMidX),
    SAME(kBind_SizeRight),
    {"kBind_SizeTop", 0x22},
    SAME(kBind_SizeMidY),
    SAME(kBind_SizeBottom),
    SAME(kBind_SizeCenterLeft),
    SAME(kBind_SizeCenterTop),
    SAME(kBind_SizeCenterRight),
    SAME(kBind_SizeCenterBottom),
    SAME(kBind_FixedTopLeft),
    SAME(kBind_FixedTopMiddle),
    SAME(kBind_FixedTopRight),
    SAME(kBind_FixedMiddleLeft),
    SAME(kBind_FixedMiddle),
    SAME(kBind_FixedMiddleRight),
    SAME(kBind_FixedBottomLeft),
    SAME(kBind_FixedBottomMiddle),
    SAME(kBind_FixedBottomRight),
    SAME(kBind_Scrollable),
    SAME(kBind_XNoPin),
    SAME(kBind_YNoPin),
    SAME(kBind_NoPin),
    SAME(kBind_PinTopLeft),
    SAME(kBind_PinTopRight),
    SAME(kBind_PinBottomLeft),
    SAME(kBind_PinBottomRight),
    SAME(kBind_LimitTopLeft),
    SAME(kBind_LimitTopMiddle),
    SAME(kBind_LimitTopRight),
    SAME(kBind_LimitMiddleLeft),
    SAME(kBind_LimitMiddle),
    SAME(kBind_LimitMiddleRight),
    SAME(kBind_LimitBottomLeft),
    SAME(kBind_LimitBottomMiddle),
    SAME(kBind_LimitBottomRight),
    SAME(kBind_ScrollTopLeft),
    SAME(kBind_ScrollTopRight),
    SAME(kBind_ScrollBottomLeft),
    SAME(kBind_ScrollBottomRight),

    // Tips.
    SAME(kTip_PlaceDefault),
    SAME(kTip_PlaceAbsoluteCenter),
    SAME(kTip_PlaceAbove),
    SAME(kTip_PlaceBelow),
    SAME(kTip_PlaceLeft),
    SAME(kTip_PlaceRight),

    // Windows: kinds.
    SAME(kWin_Document),
    SAME(kWin_Alert),
    SAME(kWin_Dialog),
    SAME(kWin_Palette),
    SAME(kWin_Toolbar),
    SAME(kWin_Popup),
    SAME(kWin_MDIFrame),
    SAME(kWin_MDIDocument),

    // Windows: features.
    SAME(kWin_CanClose),
    SAME(kWin_CanMove),
    SAME(kWin_CanSize),
    SAME(kWin_HasSizeBox),
    SAME(kWin_LiveResize),
    SAME(kWin_CanZoom),
    SAME(kWin_CanCollapse),
    SAME(kWin_CanMaximize),
    SAME(kWin_CanMinimize),
    SAME(kWin_CanTarget),
    SAME(kWin_CanBullseye),
    SAME(kWin_CanTabStop),
    SAME(kWin_OpenHidden),
    SAME(kWin_AutoDelete),
    SAME(kWin_DisableOwner),
    SAME(kWin_DropFiles),
    SAME(kWin_NoFeatures),
    SAME(kWin_AllFeatures),
    SAME(kWin_AllTargeting),

    // Windows: how they open.
    SAME(kWinState_Default),
    SAME(kWinState_Normal),
    SAME(kWinState_Minimized),
    SAME(kWinState_Maximized),

    // Monitors.
    SAME(kMonitor_Main),
    SAME(kMonitor_Big),
    SAME(kMonitor_Small),
    SAME(kMonitor_Deep),
    SAME(kMonitor_Shallow),
    SAME(kMonitor_Tall),
    SAME(kMonitor_Short),
    SAME(kMonitor_Wide),
    SAME(kMonitor_Thin),

    // Interiors: of a scroller, of a framed pane.
    {"kInterior_ScrollerPane", 0},
    {"kInterior_ScrollerGapLeft", 5},
    {"kInterior_ScrollerGapTop", 6},
    {"kInterior_ScrollerGapRight", 7},
    {"kInterior_ScrollerGapBottom", 8},
    {"kInterior_FrameInterior", 0},
    {"kInterior_FrameInsertTop", 1},
    {"kInterior_FrameInsertLeft", 2},
    {"kInterior_FrameInsertBottom", 3},
    {"kInterior_FrameInsertRight", 4},

    // Frames and dividers.
    SAME(kFrameEmpty),
    SAME(kFramePrimaryGroup),
    SAME(kFrameSecondaryGroup),
    SAME(kFrameSolidDark),
    SAME(kFrameSolidGray),
    SAME(kFrameSolidLight),
    SAME(kFrameActiveBorder),
    SAME(kFrameDimBorder),
    SAME(kFrameOut3D),
    SAME(kFrameIn3D),
    SAME(kFrameScrollerWell),
    SAME(kFrameEtched),
    SAME(kFrameTargetRing),
    SAME(kFramePlacard),
    SAME(kDividerLeft),
    SAME(kDividerTop),
    SAME(kDividerRight),
    SAME(kDividerBottom),
    SAME(kDividerLeftRight),
    SAME(kDividerTopBottom),

    // Alignment of texts in their place. Not that of views, which has align_left and so on.
    SAME(kAlign_Default),
    SAME(kAlign_Left),
    SAME(kAlign_Top),
    SAME(kAlign_Center),
    SAME(kAlign_Right),
    SAME(kAlign_Bottom),
    SAME(kAlign_Full),

    // Shortening of texts.
    SAME(kTrim_None),
    SAME(kTrim_Start),
    SAME(kTrim_Middle),
    SAME(kTrim_End),

    // Fonts, in the order of CDrawTools.
    {"kFont_System", 0},
    {"kFont_Application", 1},
    {"kFont_UI", 2},
    {"kFont_UIBold", 3},
    {"kFont_UIItalic", 4},
    {"kFont_UIBoldItalic", 5},
    {"kFont_UILarge", 6},
    {"kFont_UILargeBold", 7},
    {"kFont_UILargeItalic", 8},
    {"kFont_UILargeBoldItalic", 9},
    {"kFont_UIMedium", 10},
    {"kFont_UIMediumBold", 11},
    {"kFont_UIMediumItalic", 12},
    {"kFont_UIMediumBoldItalic", 13},
    {"kFont_UISmall", 14},
    {"kFont_UISmallBold", 15},
    {"kFont_UISmallItalic", 16},
    {"kFont_UISmallBoldItalic", 17},
    {"kFont_UIMicro", 18},
    {"kFont_UIMicroBold", 19},
    {"kFont_UIMicroItalic", 20},
    {"kFont_UIMicroBoldItalic", 21},

    // Number fields.
    {"kNumber_Default", 0},
    {"kNumber_Integer", 0},
    {"kNumber_Decimal", 0x1},
    {"kNumber_FixedDecimal", 0x2},
    {"kNumber_PadInteger", 0x4},
    {"kNumber_ShowPlus", 0x8},
    {"kNumber_WrapAround", 0x10},

    // Scrollers.
    {"kScroller_XBar", 0x1},
    {"kScroller_YBar", 0x2},
    {"kScroller_SizeBox", 0x4},
    {"kScroller_WellFrame", 0x8},
    {"kScroller_AutoHideScrollBars", 0x10},
    {"kScroller_NoControls", 0},
    {"kScroller_AllControls", 0x7},

    // Sizes and directions of controls.
    {"kControlSize_Normal", 0},
    {"kControlSize_Small", 1},
    {"kControlSize_Large", 2},
    {"kControlOrient_Default", 0},
    {"kControlOrient_Horizontal", 1},
    {"kControlOrient_Vertical", 2},
    {"kControlOrient_Left", 3},
    {"kControlOrient_Right", 4},
    {"kControlOrient_Up", 5},
    {"kControlOrient_Down", 6},

    // Buttons: kinds, values, styles.
    {"kPushButton", 0},
    {"kCheckButton", 1},
    {"kRadioButton", 2},
    SAME(kOff),
    SAME(kOn),
    SAME(kNeutral),
    SAME(kButtonStyle_Default),
    SAME(kButtonStyle_Bevel),
    SAME(kButtonStyle_Push),
    SAME(kButtonStyle_Check),
    SAME(kButtonStyle_Radio),
    SAME(kButtonStyle_Round),
    SAME(kButtonStyle_SmallCheck),
    SAME(kButtonStyle_SmallRadio),
    SAME(kButtonStyle_SmallRound),
    SAME(kButtonStyle_Disclosure),
    SAME(kButtonStyle_Tool),
    SAME(kButtonStyle_None),

    // Text fields.
    {"kEdit_NoOptions", 0},
    {"kEdit_MultiLine", 0x1},
    {"kEdit_AutoGrow", 0x2},
    {"kEdit_NoFrame", 0x4},
    {"kEdit_ReadOnly", 0x8},
    {"kEdit_Password", 0x10},
    {"kEdit_CanScroll", 0x20},
    {"kEdit_ReturnIsEnter", 0x40},
    {"kEdit_IgnoreFKeys", 0x80},
    {"kEdit_NoRangeAlert", 0x100},

    // Labels.
    {"kStatic_NoOptions", 0},
    {"kStatic_Wrap", 0x1},
    {"kStatic_GroupTitle", 0x2},

    // Sliders: styles, directions, ticks, fills, angles.
    {"kSlider_Standard", 0},
    {"kSlider_Block", 1},
    {"kSlider_Lumbrel", 2},
    {"kSlider_AutoOrient", 0},
    {"kSlider_Horizontal", 1},
    {"kSlider_Vertical", 2},
    {"kTicks_None", 0},
    {"kTicks_OneLoc", 1},
    {"kSliderFill_None", 0},
    {"kSliderFill_Custom", 1},
    {"kSliderFill_SolidRGB", 2},
    {"kSliderFill_SolidCMY", 3},
    {"kSliderFill_SolidHSV", 4},
    {"kSliderFill_GradientRGB", 5},
    {"kSliderFill_GradientCMY", 6},
    {"kSliderFill_GradientHSV", 7},
    {"kAngleSlider_Default", 0},
    {"kAngleSlider_CCW", 0},
    {"kAngleSlider_CW", 0x1},
    {"kAngleSlider_BiDirectional", 0x2},
    {"kAngleSlider_PinValue", 0x4},

    // Scroll bars and tabs.
    {"kScrollbarStyle_Default", 0},
    {"kScrollbarStyle_Outline", 1},
    {"kScrollbarStyle_Trestle", 2},
    {"kScrollbarStyle_TrestleMini", 3},
    {"kTabStyle_Default", 0},
    {"kTabStyle_IconBar", 1},

    // Cell sheets.
    {"kCellSheet_NoOptions", 0},
    {"kCellSheet_FlowRight", 0x1},
    {"kCellSheet_OneDimension", 0x2},
    {"kCellSheet_SizeVariable", 0x4},
    {"kCellSheet_VariableResizes", 0x8},
    {"kCellSheet_FillEmpty", 0x10},
    {"kCellSheet_MultiSelect", 0x20},
    {"kCellSheet_ContiguousSelect", 0x40},
    {"kCellSheet_TrackSelect", 0x80},
    {"kCellSheet_TrackRange", 0x100},
    {"kCellSheet_DeselectOutside", 0x200},

    // Pop-up menus, combo boxes, list boxes.
    {"kRadio_NoOptions", 0},
    {"kRadio_CustomItems", 0x1},
    {"kRadio_ReportAll", 0x2},
    {"kCombo_NoOptions", 0},
    {"kCombo_Editable", 0x1},
    {"kCombo_CustomItems", 0x2},
    {"kListBox_NoOptions", 0},
    {"kListBox_MultiSelect", 0x1},
    {"kListBox_ContiguousSelect", 0x2},
    {"kListBox_TrackSelect", 0x4},
    {"kListBox_TrackRange", 0x8},
    {"kListBox_DeselectOutside", 0x10},

    // Places in a grid of three by three.
    {"kPos_TopLeft", 0},
    {"kPos_TopMiddle", 1},
    {"kPos_TopRight", 2},
    {"kPos_MiddleLeft", 3},
    {"kPos_Center", 4},
    {"kPos_MiddleRight", 5},
    {"kPos_BottomLeft", 6},
    {"kPos_BottomMiddle", 7},
    {"kPos_BottomRight", 8},
};
#undef SAME

}  // namespace

void DefineFrameworkConstants(CViewParams& params) {
  for (const auto& [name, number] : kConstants) params.DefineConstant(name, number);
}

}  // namespace Vantor
