// A dial: a number that is set by pointing. The range of the number lies on an arc of the dial. The
// value goes round, or stops at the ends of its range.
//
// The thumb's place is an angle in degrees from the start of the arc; by default that is at three
// o'clock, and angles grow counter-clockwise.
#pragma once

#include "framework/controls/CDragSlider.h"

namespace Vantor {

enum EAngleSliderOption : std::uint32_t {
  kAngleSlider_Default = 0,
  kAngleSlider_CCW = 0,
  kAngleSlider_CW = 1,
  kAngleSlider_BiDirectional = 2,  // the pointer goes from rim to rim
  kAngleSlider_PinValue = 4,       // the value stops
};

class CAngleSlider : public CDragSlider {
 public:
  CAngleSlider(CView* parent, CViewParams& params);
  static constexpr CPoint kSize = {36, 36};

  bool HitTrack(const CPoint& p) const override { return GetBounds().Contains(p); }
  double PointToPlace(const CPoint& p) const override;
  double PinPlace(double angle) const override;
  double ValueToPlace(const CNumber& value) const override;
  CNumber PlaceToValue(double angle) const override;
  CNumber PinValue(const CNumber& value) const override;
  void ClampValue() override;

  CPoint GetNaturalSize() const override { return kSize; }
  void Draw(const CDrawRequest& request) override;

 private:
  std::uint32_t options_;
  double offset_;  // of the arc's start, from 0 up to 360
  double range_;   // of the arc
};

template <>
class CPaneBuilder<CAngleSlider> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
