// The pop-up window with a slider in it that a control opens for its number:
//
//   popup->SetValues(GetValue(), GetMinimum(), GetMaximum());
//   popup->OpenFor(*this, press, anchor, 0, 0, Floor);
//
// The slider's messages reach the opener as
// CValMsg<CNumber> under the pop-up's own identifier. Arrow keys step the value.
#pragma once

#include "framework/controls/CTarvexSlider.h"
#include "framework/window/CPopup.h"

namespace Vantor {

class CSliderPopup : public CPopup, public CSliderControl {
 public:
  struct Look {
    Look() = default;
    explicit Look(const CViewParams& params);

    std::uint32_t controlSize = kControlSize_Normal;
    std::uint32_t orientation = kControlOrient_Default;
    std::uint32_t ticks = kTicks_None;
    CNumber tickLocation = 0;
    std::int32_t positions = 101;
    CNumber minorStep = 1;   // of an arrow key
    CNumber majorStep = 10;  // and with Shift
  };

  CSliderPopup(CView* opener, CObjID id, const Look& look);
  ~CSliderPopup() override { Dispose(); }

  // The press that opens it drags the slider, and closes it with its release. After a quick click
  // it stays open. Places are those of the opener; for the others see CPopup.
  void OpenFor(const CView& opener, CMouseButtonEvent press, const CPoint& anchor, double fractionX,
               double fractionY, Rounding round);

  CTarvexSlider* GetSlider() const { return slider_; }  // null while there is no native window

  void SetID(CObjID id) override { CPopup::SetID(id); }
  CObjID GetID() const override { return CPopup::GetID(); }
  void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) override;

  CPoint GetPopupSize() const override;
  CView* FindClickView(const CMouseButtonEvent&) override { return slider_; }
  bool HandleValue(const CValueMessage& message) override;
  bool HandleKey(const CKeyboardMessage& message) override;

 protected:
  void CreateContent() override;
  void DestroyContent() override;

 private:
  Look look_;
  CTarvexSlider* slider_ = nullptr;
};

}  // namespace Vantor
