/*
 * Puts one slider into a pop-up window and relays its number to the opener. The number lives in
 * the pop-up itself: CreateContent builds the slider from it, so it can be set while there is no
 * window. The slider's messages come to HandleValue, which stores the number and passes it up
 * under the pop-up's identifier. Arrow keys go the other way, into the slider's Step.
 */
#include "framework/controls/CSliderPopup.h"

#include <algorithm>

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {
namespace {

// Which way an arrow key goes on a horizontal and on a vertical slider, whose minimum is at the
// top.
struct Arrow {
  EKeyCode key;
  int horizontal;
  int vertical;
};
constexpr Arrow kArrows[] = {{EKeyCode::kLeft, -1, -1},
                             {EKeyCode::kRight, 1, 1},
                             {EKeyCode::kUp, 1, -1},
                             {EKeyCode::kDown, -1, 1}};

}  // namespace

CSliderPopup::Look::Look(const CViewParams& params)
    : controlSize(static_cast<std::uint32_t>(params.GetControlSize(kControlSize_Normal))),
      orientation(static_cast<std::uint32_t>(params.GetControlOrient(kControlOrient_Default))),
      ticks(static_cast<std::uint32_t>(params.GetSliderTicks(kTicks_None))),
      tickLocation(params.GetSliderTickLoc(0)),
      positions(params.GetSliderPositions(101)),
      minorStep(params.GetIncrement(1)),
      majorStep(params.GetMajorIncrement()) {}

CSliderPopup::CSliderPopup(CView* opener, CObjID id, const Look& look)
    : CPopup(opener, kWin_CanBullseye, {}, id), CSliderControl(0, 0, 0), look_(look) {}

void CSliderPopup::SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) {
  StoreValues(value, minimum, maximum);
  // Reads back what was stored, so that the slider and the pop-up hold the same numbers.
  if (slider_) slider_->SetValues(GetValue(), GetMinimum(), GetMaximum());
}

// The window

CPoint CSliderPopup::GetPopupSize() const {
  // CreateContent takes 3 off both ends, so the slider is the allowance plus positions - 1 long.
  // With 101 positions that leaves 100 pixels, the way between 101 places.
  const std::int32_t length = CTarvexSlider::GetEndAllowance(kSlider_Standard, look_.controlSize) +
                              std::max(look_.positions, 1) + 5;
  // The 9 are the margins of 3 and 6 on the two sides of the thumb.
  const std::int32_t depth = CTarvexSlider::GetThumbDepth(kSlider_Standard, look_.controlSize) + 9;
  return IsVerticalOrient(look_.orientation) ? CPoint{depth, length} : CPoint{length, depth};
}

void CSliderPopup::CreateContent() {
  const std::int32_t depth = CTarvexSlider::GetThumbDepth(kSlider_Standard, look_.controlSize);
  // Right and down orientations have the narrow margin at the left or top, the others the wide
  // one.
  const std::int32_t near = IsRightOrDownOrient(look_.orientation) ? 3 : 6;
  const CRect& b = GetBounds();
  const CRect place = IsVerticalOrient(look_.orientation)
                          ? CRect{b.left + near, b.top + 3, b.left + near + depth, b.bottom - 3}
                          : CRect{b.left + 3, b.top + near, b.right - 3, b.top + near + depth};
  slider_ =
      new CTarvexSlider(this, place, kView_Bullseye, kBind_FixedTop | kBind_XSizeable,
                        kSliderPopupSlider, kSlider_Standard, look_.controlSize, look_.orientation,
                        look_.ticks, look_.tickLocation, GetValue(), GetMinimum(), GetMaximum());
}

void CSliderPopup::DestroyContent() {
  delete slider_;
  slider_ = nullptr;
}

void CSliderPopup::OpenFor(const CView& opener, CMouseButtonEvent press, const CPoint& anchor,
                           double fractionX, double fractionY, Rounding round) {
  press.location = opener.LocalToScreen(press.location);
  // The pop-up may be gone when PopUp returns, so the watch is asked before this object is used
  // again.
  const CViewWatch watch(this);
  const bool hasChosen = PopUp(press, opener.LocalToScreen(anchor), fractionX, fractionY, round);
  if (hasChosen && watch.IsAlive()) CloseThrough(this, false);
}

// Messages

bool CSliderPopup::HandleValue(const CValueMessage& message) {
  const auto* change = dynamic_cast<const CValMsg<CNumber>*>(&message);
  if (!change || message.GetID() != kSliderPopupSlider) return false;
  // Stored first, so that an opener asking the pop-up while it handles the message gets the new
  // number.
  StoreValues(change->GetValue(), GetMinimum(), GetMaximum());
  PassUpValue(CValMsg<CNumber>(this, GetID(), *change));
  return true;
}

bool CSliderPopup::HandleKey(const CKeyboardMessage& message) {
  if (!IsUsable() || !slider_) return CPopup::HandleKey(message);
  for (const auto& [key, horizontal, vertical] : kArrows) {
    if (!message.IsKeyDown(key)) continue;
    const double direction = slider_->IsVertical() ? vertical : horizontal;
    // With the default steps, Shift and Up on a vertical slider give -1 * 10 = -10, towards the
    // minimum at the top; on a horizontal one they give +10.
    slider_->Step(direction *
                  (message.GetModifiers().HasShift() ? look_.majorStep : look_.minorStep));
    return true;
  }
  return CPopup::HandleKey(message);
}

}  // namespace Vantor
