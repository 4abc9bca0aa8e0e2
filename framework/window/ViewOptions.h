// The numbers with which layouts describe a view: its options and how it follows its parent.
#pragma once

#include <cstdint>

namespace Vantor {

// Scroll bars, in pixels.
constexpr std::int32_t GetScrollbarThickness() { return 16; }
constexpr std::int32_t GetScrollbarMinLength() { return 64; }

enum EViewOption : std::uint32_t {
  kView_NoOptions = 0,
  kView_Invisible = 0x1,
  kView_Disabled = 0x2,
  kView_Target = 0x4,    // may hold the keyboard
  kView_Bullseye = 0x8,  // and get it directly, as by a click
  kView_TabStop = 0x10,  // and by the Tab key
  kView_TargetRing = 0x20,
  kView_ContextClick = 0x40,
  kView_InvalidOnActivate = 0x80,
  kView_DrawBuffer = 0x100,
  kView_DrawParts = 0x200,  // draws its content and the rest in separate steps
  kView_ChunkyScroll = 0x400,
  kView_EntireScroll = 0x800,
  kView_BigCoordinates = 0x1000,  // scrolls by moving its image, so that points stay small
  kView_IgnoreMouseEvents = 0x2000,
  kView_MultiOnMouseUp = 0x4000,  // counts a multiple click when the button is released
  kView_NoFocusOnClick = 0x8000,
  kView_NoTabNavigate = 0x10000,
  kView_SupressSurrenders = 0x20000,  // a click never asks the current target whether it may go
};

// One axis at a time: a side that is bound follows the parent's side of that name. Sizeable views
// move only the bound sides, others move whole.
enum EViewBinding : std::uint32_t {
  kBind_Fixed = 0x0,
  kBind_XSizeable = 0x1,
  kBind_YSizeable = 0x2,
  kBind_Sizeable = 0x3,
  kBind_XCenter = 0x4,
  kBind_YCenter = 0x8,
  kBind_Left = 0x10,
  kBind_Top = 0x20,
  kBind_Right = 0x40,
  kBind_Bottom = 0x80,

  // What the content does when the bounds change.
  kBind_XScrollable = 0x100,
  kBind_YScrollable = 0x200,
  kBind_Scrollable = 0x300,
  kBind_PinLeft = 0x400,  // the side keeps its place over the content
  kBind_PinTop = 0x800,
  kBind_PinRight = 0x1000,
  kBind_PinBottom = 0x2000,
  kBind_LimitLeft = 0x4000,  // where content narrower than the bounds lies; else in the middle
  kBind_LimitTop = 0x8000,
  kBind_LimitRight = 0x10000,
  kBind_LimitBottom = 0x20000,

  kBind_PortCoordinates = 0x40000,  // the view's coordinates are those of the window

  kBind_FixedMidX = 0x4,
  kBind_FixedMidY = 0x8,
  kBind_FixedLeft = 0x10,
  kBind_FixedTop = 0x20,
  kBind_FixedRight = 0x40,
  kBind_FixedBottom = 0x80,
  kBind_FixedCenterLeft = 0x14,
  kBind_FixedCenterTop = 0x28,
  kBind_FixedCenterRight = 0x44,
  kBind_FixedCenterBottom = 0x88,
  kBind_FixedTopLeft = 0x30,
  kBind_FixedTopMiddle = 0x24,
  kBind_FixedTopRight = 0x60,
  kBind_FixedMiddleLeft = 0x18,
  kBind_FixedMiddle = 0xC,
  kBind_FixedMiddleRight = 0x48,
  kBind_FixedBottomLeft = 0x90,
  kBind_FixedBottomMiddle = 0x84,
  kBind_FixedBottomRight = 0xC0,

  kBind_SizeLeft = 0x11,
  kBind_SizeMidX = 0x5,
  kBind_SizeRight = 0x41,
  kBind_SizeMidY = 0xA,
  kBind_SizeBottom = 0x82,
  kBind_SizeCenterLeft = 0x15,
  kBind_SizeCenterTop = 0x2A,
  kBind_SizeCenterRight = 0x45,
  kBind_SizeCenterBottom = 0x8A,

  kBind_XNoPin = 0x1400,
  kBind_YNoPin = 0x2800,
  kBind_NoPin = 0x3C00,
  kBind_PinTopLeft = 0xC00,
  kBind_PinTopRight = 0x1800,
  kBind_PinBottomLeft = 0x2400,
  kBind_PinBottomRight = 0x3000,

  kBind_LimitTopLeft = 0xC000,
  kBind_LimitTopMiddle = 0x8000,
  kBind_LimitTopRight = 0x18000,
  kBind_LimitMiddleLeft = 0x4000,
  kBind_LimitMiddle = 0x0,
  kBind_LimitMiddleRight = 0x10000,
  kBind_LimitBottomLeft = 0x24000,
  kBind_LimitBottomMiddle = 0x20000,
  kBind_LimitBottomRight = 0x30000,

  kBind_ScrollTopLeft = 0xF00,
  kBind_ScrollTopRight = 0x1B00,
  kBind_ScrollBottomLeft = 0x2700,
  kBind_ScrollBottomRight = 0x3300,
};

}  // namespace Vantor
