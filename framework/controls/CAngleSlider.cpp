#include "framework/controls/CAngleSlider.h"

#include <algorithm>
#include <cmath>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

constexpr double kFullTurn = 360;

const CPaneBuilder<CAngleSlider> builder("CAngleSlider");

}  // namespace

CAngleSlider::CAngleSlider(CView* parent, CViewParams& params)
    : CDragSlider(parent, params),
      options_(params.GetAngleSliderOptions(kAngleSlider_Default)),
      offset_(Wrap(params.GetAngleOffset(0), kFullTurn)),
      range_(std::clamp(params.GetAngleRange(kFullTurn), 0.0, kFullTurn)) {
  SetInvalidOnActivate(true);
  SetDrawBuffer(true);
  ClampValue();
}

// Values and angles. The range may be given either way round.

CNumber CAngleSlider::PinValue(const CNumber& value) const {
  const auto [low, high] = std::minmax({GetMinimum(), GetMaximum()});
  if (low == high) return low;
  if (value >= low && value <= high) return value;
  if (options_ & kAngleSlider_PinValue) return value > high ? high : low;
  return std::isfinite(value) ? low + Wrap(value - low, high - low) : low;
}

void CAngleSlider::ClampValue() { PutValue(PinValue(GetValue())); }

double CAngleSlider::ValueToPlace(const CNumber& value) const {
  const CNumber range = GetMaximum() - GetMinimum();
  return range == 0 ? 0 : (value - GetMinimum()) * range_ / range;
}

CNumber CAngleSlider::PlaceToValue(double angle) const {
  if (range_ == 0) return GetMinimum();
  return GetMinimum() + (GetMaximum() - GetMinimum()) * angle / range_;
}

// Beside the arc it goes to the nearer end.
double CAngleSlider::PinPlace(double angle) const {
  const double wrapped = Wrap(angle, kFullTurn);
  if (wrapped <= range_) return wrapped;
  return wrapped - range_ > (kFullTurn - range_) / 2 ? 0 : range_;
}

double CAngleSlider::PointToPlace(const CPoint& p) const {
  const CPoint d = p - GetMiddle(GetBounds());
  const double angle = d == CPoint{} ? 0 : RadiansToDegrees(std::atan2(-d.y, d.x));
  return PinPlace((options_ & kAngleSlider_CW ? -angle : angle) - offset_);
}

// Drawing

void CAngleSlider::Draw(const CDrawRequest& request) {
  DrawBackdrop(request);
  CDrawTools& tools = *CDrawTools::Get();
  CSystemPort& port = *GetPort();
  const auto picture = [this](const CIcon& icon) {
    return icon.GetStateImage(IsEnabledNow(), IsActive(), IsPressed(), IsRollover());
  };
  const CPoint center = GetMiddle(GetBounds());
  port.DrawPicture(picture(*tools.GetDialIcon()), GetBounds());
  port.DrawPicture(picture(*tools.GetDialHubIcon()),
                   {center.x - 1, center.y - 1, center.x + 2, center.y + 2});

  const double angle = offset_ + GetThumbPlace();
  const double radians = DegreesToRadians(options_ & kAngleSlider_CW ? -angle : angle);
  const double radius = GetBounds().GetWidth() / 2 - 1;
  const CPoint reach{RoundToInt(std::cos(radians) * radius),
                     RoundToInt(-std::sin(radians) * radius)};
  const bool isLit = CanAct();
  const CPen pen(isLit ? CColor(85, 85, 85) : CColor(187, 187, 187));
  port.DrawLine(options_ & kAngleSlider_BiDirectional ? center - reach : center, center + reach,
                pen);
}

void CPaneBuilder<CAngleSlider>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kAngleSlider_Default), NAMED(kAngleSlider_CCW),
                          NAMED(kAngleSlider_CW), NAMED(kAngleSlider_BiDirectional),
                          NAMED(kAngleSlider_PinValue)});
}

void CPaneBuilder<CAngleSlider>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(CAngleSlider::kSize.x, CAngleSlider::kSize.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CAngleSlider>::Build(CView* parent, CViewParams& params) {
  return new CAngleSlider(parent, params);
}

}  // namespace Vantor
