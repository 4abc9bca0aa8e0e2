// The base of the straight sliders: a thumb that goes along a track. One pixel is one place.
//
// A double click on the thumb brings back the default value, if there is one.
#pragma once

#include <functional>
#include <optional>

#include "framework/controls/CDragSlider.h"

namespace Vantor {

enum EControlSize : std::uint32_t {
  kControlSize_Normal = 0,
  kControlSize_Small = 1,
  kControlSize_Large = 2
};

// The last four say where the thumb points; it lies at the opposite edge.
enum EControlOrient : std::uint32_t {
  kControlOrient_Default = 0,
  kControlOrient_Horizontal = 1,
  kControlOrient_Vertical = 2,
  kControlOrient_Left = 3,
  kControlOrient_Right = 4,
  kControlOrient_Up = 5,
  kControlOrient_Down = 6
};
constexpr bool IsVerticalOrient(std::uint32_t orientation) {
  return orientation >= kControlOrient_Vertical && orientation <= kControlOrient_Right;
}
constexpr bool IsRightOrDownOrient(std::uint32_t orientation) {
  return orientation == kControlOrient_Right || orientation == kControlOrient_Down;
}

class CCustomSlider : public CDragSlider {
 public:
  CCustomSlider(CView* parent, CViewParams& params);
  CCustomSlider(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                CObjID id, std::uint32_t controlSize, std::uint32_t orientation,
                const CNumber& value, const CNumber& minimum, const CNumber& maximum);

  // Bends the scale: it may change what the linear rule gives for a value (toValue is false) or for
  // a position. Positions are pixels from the first one; there are `length` after it.
  using ValueMapping = std::function<void(std::int32_t& position, CNumber& value, bool toValue,
                                          const CSliderControl& slider, std::int32_t length)>;
  void SetValueMapping(ValueMapping mapping);  // null: linear

  void SetDefaultValue(const CNumber& value) { default_ = value; }
  void ClearDefaultValue() { default_.reset(); }
  void SetShiftDefaultValue(const CNumber& value) { shiftDefault_ = value; }  // with Shift held
  void ClearShiftDefaultValue() { shiftDefault_.reset(); }

  bool IsVertical() const { return IsVerticalOrient(orientation_); }
  bool IsHorizontal() const { return !IsVertical(); }
  bool PointsRightOrDown() const { return IsRightOrDownOrient(orientation_); }
  std::uint32_t GetControlSize() const { return controlSize_; }

  std::int32_t GetThumbPosition() const { return static_cast<std::int32_t>(GetThumbPlace()); }
  std::int32_t ValueToPosition(const CNumber& value) const;
  CNumber PositionToValue(std::int32_t position) const;

  struct Range {
    std::int32_t first;
    std::int32_t last;
  };
  virtual Range GetTrackRange() const = 0;  // of the thumb's positions
  virtual CRect GetTrackRect() const = 0;
  virtual CRect GetThumbRect(std::int32_t position) const = 0;

  bool HitThumb(const CPoint& p) const override;
  bool HitTrack(const CPoint& p) const override { return GetTrackRect().Contains(p); }
  bool WithinSlop(const CPoint& p) const override;
  double PointToPlace(const CPoint& p) const override { return IsVertical() ? p.y : p.x; }
  double PinPlace(double place) const override;
  double ValueToPlace(const CNumber& value) const override { return ValueToPosition(value); }
  CNumber PlaceToValue(double place) const override {
    return PositionToValue(static_cast<std::int32_t>(place));
  }

  // First the thumb, then what it leaves of the track, then the rest: no pixel twice.
  void Draw(const CDrawRequest& request) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleMultiPrimary(const CMouseButtonEvent& event, std::uint32_t count) override;

 protected:
  // The requests tell which part to draw.
  virtual void DrawThumb(const CDrawRequest& request, const CRect& thumb,
                         std::int32_t position) = 0;
  virtual void DrawTrack(const CDrawRequest& request, const CRect& track) = 0;
  virtual void DrawBackground(const CDrawRequest& request) { DrawBackdrop(request); }

  CRegion GetMovedRegion(double from, double to) const override;

 private:
  std::uint32_t controlSize_;
  std::uint32_t orientation_;
  ValueMapping mapping_;
  std::optional<CNumber> default_;
  std::optional<CNumber> shiftDefault_;
};

// Layouts make nothing of the base itself.
template <>
class CPaneBuilder<CCustomSlider> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  CView* Build(CView*, CViewParams&) override { return nullptr; }
};

}  // namespace Vantor
