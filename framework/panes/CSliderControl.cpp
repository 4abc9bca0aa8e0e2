#include "framework/panes/CSliderControl.h"

#include "framework/panes/CPane.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {

void PinNumber(CNumber& value, const CNumber& low, const CNumber& high) {
  if (low > value) {
    value = low;
  } else if (value > high) {
    value = high;
  }
}

// A control that is no pane has nobody above it to tell.
void CSliderControl::SetValue(const CNumber& value, bool force) {
  const CNumber former = GetValue();
  SetValues(value, GetMinimum(), GetMaximum());
  const CNumber stored = GetValue();
  auto* pane = dynamic_cast<CPane*>(this);
  if (!pane || (stored == former && !force)) return;
  pane->PassUpValue(CValMsg<CNumber>(pane, GetID(), kValueCommitted, stored, former, former));
}

// What is not a number counts as too small.
void CSliderControl::ClampValue() {
  if (!(maximum_ >= minimum_)) maximum_ = minimum_;
  if (!(value_ >= minimum_)) {
    value_ = minimum_;
  } else if (value_ > maximum_) {
    value_ = maximum_;
  }
}

CScrollbarControl::CScrollbarControl(const CNumber& value, const CNumber& minimum,
                                     const CNumber& maximum, const CNumber& pageSize,
                                     const CNumber& arrowStep, const CNumber& pageStep)
    : CSliderControl(value, minimum, maximum),
      pageSize_(pageSize),
      arrowStep_(arrowStep),
      pageStep_(pageStep) {
  CSliderControl::ClampValue();
}

}  // namespace Vantor
