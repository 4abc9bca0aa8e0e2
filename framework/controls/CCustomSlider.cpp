/*
 * Places a thumb on a straight track and turns values into pixel positions and back.
 * ValueToPosition and PositionToValue apply a linear rule between the ends that GetTrackRange
 * gives, then let an optional mapping bend the result. Subclasses supply the geometry and the
 * painting, and Draw hands them clipped parts. The drag runs in CDragSlider, which reaches the
 * conversions and the moved region here through virtual methods. A double click on the thumb sets
 * a default value through ChangeValue instead.
 */
#include "framework/controls/CCustomSlider.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/Numeric.h"
#include "framework/window/CPortScope.h"

namespace Vantor {
namespace {

// How far the mouse may leave the slider during a drag.
constexpr std::int32_t kSlopAlong = 100;
constexpr std::int32_t kSlopAcross = 50;

const CPaneBuilder<CCustomSlider> builder("CCustomSlider");

}  // namespace

CCustomSlider::CCustomSlider(CView* parent, CViewParams& params)
    : CDragSlider(parent, params),
      controlSize_(static_cast<std::uint32_t>(params.GetControlSize(kControlSize_Normal))),
      orientation_(static_cast<std::uint32_t>(params.GetControlOrient(kControlOrient_Default))) {
  double value = 0;
  // Without this parameter default_ stays empty, and HandleMultiPrimary then turns down double
  // clicks.
  if (params.FindDouble("slider_default", value)) default_ = value;
  SetMultiOnMouseUp(true);
}

CCustomSlider::CCustomSlider(CView* parent, const CRect& frame, std::uint32_t options,
                             std::uint32_t binding, CObjID id, std::uint32_t controlSize,
                             std::uint32_t orientation, const CNumber& value,
                             const CNumber& minimum, const CNumber& maximum)
    : CDragSlider(parent, frame, options, binding, id, value, minimum, maximum),
      controlSize_(controlSize),
      orientation_(orientation) {
  SetMultiOnMouseUp(true);
}

void CCustomSlider::SetValueMapping(ValueMapping mapping) {
  mapping_ = std::move(mapping);
  // Outside a drag the thumb's position is worked out afresh from the value, so a new mapping
  // needs only a redraw.
  if (IsShown()) InvalidateAll();
}

// Between values and positions

std::int32_t CCustomSlider::ValueToPosition(const CNumber& value) const {
  const auto [first, last] = GetTrackRange();
  const CNumber range = GetMaximum() - GetMinimum();
  // An empty range would mean a division by zero below.
  if (range == 0) return first;
  const double length = last - first;
  // On a track from 10 to 110 with values from 0 to 50, the value 20 gives the offset 20 * 100 /
  // 50 = 40, so position 50.
  std::int32_t offset =
      RoundToInt(std::clamp((value - GetMinimum()) * length / range, 0.0, length));
  if (mapping_) {
    // The mapping may write to both arguments. Only the offset counts here, so the value goes in
    // as a copy, and the clamp below brings a stray offset back onto the track.
    CNumber mapped = value;
    mapping_(offset, mapped, false, *this, last - first);
  }
  return std::clamp(first + offset, first, last);
}

CNumber CCustomSlider::PositionToValue(std::int32_t position) const {
  const auto [first, last] = GetTrackRange();
  if (first == last) return GetMinimum();
  // The reverse: position 60 on a track from 10 to 110 with values from 0 to 50 gives 50 * 50 /
  // 100 = 25. The linear result is not pinned, so a position off the track gives a value out of
  // range.
  CNumber value =
      GetMinimum() + (GetMaximum() - GetMinimum()) * (position - first) / (last - first);
  if (!mapping_) return value;
  std::int32_t offset = position - first;
  mapping_(offset, value, true, *this, last - first);
  return PinValue(value);
}

double CCustomSlider::PinPlace(double place) const {
  const auto [first, last] = GetTrackRange();
  return std::clamp<double>(place, first, last);
}

void CCustomSlider::Draw(const CDrawRequest& request) {
  const CPortScope scope(*GetPort());
  const std::int32_t position = GetThumbPosition();
  const CRect thumb = GetThumbRect(position);
  const CRect track = GetTrackRect();
  CRegion left = request.GetRegion();
  const auto draw = [&](const CRegion& region, const auto& drawPart) {
    CRegion part;
    if (!left.Intersect(region, part)) return;
    // The part is a region of its own, so the last call can pass left itself while left is cut
    // down here.
    left.Subtract(part, left);
    GetPort()->SetClip(part);
    drawPart(CDrawRequest(request, part));
  };
  draw(thumb, [&](const CDrawRequest& part) { DrawThumb(part, thumb, position); });
  draw(track, [&](const CDrawRequest& part) { DrawTrack(part, track); });
  draw(left, [&](const CDrawRequest& part) { DrawBackground(part); });
}

// The mouse

bool CCustomSlider::HitThumb(const CPoint& p) const {
  return GetThumbRect(GetThumbPosition()).Contains(p);
}

bool CCustomSlider::WithinSlop(const CPoint& p) const {
  // The wide allowance lies along the track: a horizontal slider 200 wide and 20 high accepts x
  // from -100 and y from -50, relative to its top left corner.
  const std::int32_t x = IsVertical() ? kSlopAcross : kSlopAlong;
  const std::int32_t y = IsVertical() ? kSlopAlong : kSlopAcross;
  const CRect& b = GetBounds();
  return CRect{b.left - x, b.top - y, b.right + x, b.bottom + y}.Contains(p);
}

CRegion CCustomSlider::GetMovedRegion(double from, double to) const {
  // Covers just the two thumbs. A subclass whose track looks different on either side of the thumb
  // must return a larger region.
  CRegion region = GetThumbRect(static_cast<std::int32_t>(from));
  region.Union(GetThumbRect(static_cast<std::int32_t>(to)), region);
  return region;
}

// Only clicks on the thumb count as double ones.
void CCustomSlider::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!HitThumb(event.location)) ResetMouseState();
  CDragSlider::HandlePrimaryDown(event);
}

bool CCustomSlider::HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) {
  if (!default_ || count != 2 || !IsUsable() || !HitThumb(event.location)) return false;
  // Shift without a value of its own falls back to the plain default.
  const bool shifted = shiftDefault_ && event.modifiers.HasShift();
  ChangeValue(shifted ? *shiftDefault_ : *default_, kValueCommitted);
  return true;
}

void CPaneBuilder<CCustomSlider>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kControlSize_Normal), NAMED(kControlSize_Small),
                          NAMED(kControlSize_Large), NAMED(kControlOrient_Default),
                          NAMED(kControlOrient_Horizontal), NAMED(kControlOrient_Vertical),
                          NAMED(kControlOrient_Left), NAMED(kControlOrient_Right),
                          NAMED(kControlOrient_Up), NAMED(kControlOrient_Down)});
}

}  // namespace Vantor
