// A number field over the right end of a slider. Labels that a layout puts into it lie left of the
// field, or right of it, and serve it.
#pragma once

#include "framework/controls/CFieldSlider.h"
#include "framework/controls/CTarvexSlider.h"

namespace Vantor {

class CEditSlider : public CFieldSlider {
 public:
  CEditSlider(CView* parent, CViewParams& params);
  ~CEditSlider() override { Dispose(); }

  CTarvexSlider* GetSlider() const { return slider_; }  // its scale, ticks and default values
  void SetMinorIncrement(const CNumber& step);
  void SetMajorIncrement(const CNumber& step);

  // Around the field, for the layout. Those beside it are as high as the field, or, `Tall`, go down
  // to the slider.
  enum Interior : std::uint32_t { kLeftTall = 0, kLeft = 1, kRightTall = 2, kRight = 3 };
  CRect GetInterior(std::uint32_t interior) const override;

  CPoint GetNaturalSize() const override;
  CPoint GetPreferredSize() const override;
  void FinishCreate() override;
  void SetTrackIdle(bool on) override;

 protected:
  void Dispose() override;
  CSliderControl* GetSliderPart() const override { return slider_; }
  void StepBy(const CNumber& delta) override {
    if (slider_) slider_->Step(delta);
  }
  void SliderMoved() override;

 private:
  static CPoint GetSizeFor(const CPoint& field, const CPoint& slider);

  CTarvexSlider* slider_ = nullptr;  // a subview

  // All from the edges of the pane.
  std::int32_t sideAllowance_;
  std::int32_t fieldLeft_;
  std::int32_t fieldRight_;  // from the right one
  std::int32_t fieldBottom_;
  std::int32_t sliderTop_;
};

template <>
class CPaneBuilder<CEditSlider> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
