// What the controls have in common that join a number field with a slider: one number that can be
// typed, stepped, scrubbed and dragged.
//
// The parts report to the control, which passes their messages on as its own. To the rest of the
// program it is one control with one identifier.
#pragma once

#include "framework/controls/CEditNumber.h"

namespace Vantor {

class CFieldSlider : public CPane, public CSliderControl {
 public:
  ~CFieldSlider() override { Dispose(); }

  CEditNumber* GetField() const { return field_; }
  virtual bool IsBlank() const { return field_ && field_->IsBlank(); }
  virtual void SetBlank(bool blank);

  // What the arrow keys do, with Shift by the major increment.
  virtual void StepUp(bool major) { StepBy(major ? majorIncrement_ : minorIncrement_); }
  virtual void StepDown(bool major) { StepBy(major ? -majorIncrement_ : -minorIncrement_); }

  void SetID(CObjID id) override { CPane::SetID(id); }
  CObjID GetID() const override { return CPane::GetID(); }
  void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) override;

  // Labels address the control, and mean its field.
  bool CanScrub() const override { return field_ && IsUsable(); }
  void Scrub(const CMouseButtonEvent& event, std::int32_t steps, std::uint32_t phase) override;
  bool HandleMnemonic(const CKeyboardMessage& message) override;

  bool HandleValue(const CValueMessage& message) override;
  bool HandleKey(const CKeyboardMessage& message) override;

 protected:
  CFieldSlider(CView* parent, CViewParams& params, CObjID fieldID, CObjID sliderID);

  void MakeField(const CViewParams& params, const CRect& frame, const CRect& whiteSpace,
                 std::uint32_t binding, std::uint32_t textOptions);
  void Dispose() override;

  virtual CSliderControl* GetSliderPart() const = 0;  // null while there is none
  virtual void StepBy(const CNumber& delta) = 0;
  virtual void SliderMoved() {}  // by the user

  CNumber minorIncrement_;
  CNumber majorIncrement_;

 private:
  CObjID fieldID_;
  CObjID sliderID_;
  CEditNumber* field_ = nullptr;  // a subview
};

}  // namespace Vantor
