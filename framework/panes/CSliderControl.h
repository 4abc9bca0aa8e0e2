// The numbers of controls that show a value inside a range. The control itself implements SetValues
// and SetValues4: it stores the numbers by the base's StoreValues, and shows them.
//
// Minimum <= maximum and minimum <= value <= maximum hold at any time. The messages of a change are
// CValMsg<CNumber>, with the codes of CValueMessage; see CValMsg.h.
#pragma once

#include <array>
#include <utility>

#include "framework/foundation/Geometry.h"
#include "framework/foundation/Identifiers.h"

namespace Vantor {

using CNumber = double;

// An inverted range leaves a value below `low` at `low`.
void PinNumber(CNumber& value, const CNumber& low, const CNumber& high);

class CSliderControl {
 public:
  CSliderControl(const CNumber& value, const CNumber& minimum, const CNumber& maximum)
      : value_(value), minimum_(minimum), maximum_(maximum) {}
  virtual ~CSliderControl() = default;

  virtual void SetID(CObjID id) = 0;
  virtual CObjID GetID() const = 0;

  virtual CNumber GetValue() const { return value_; }
  virtual CNumber GetMinimum() const { return minimum_; }
  virtual CNumber GetMaximum() const { return maximum_; }

  // These tell nobody.
  virtual void AssignValue(const CNumber& value) { SetValues(value, GetMinimum(), GetMaximum()); }
  virtual void SetMinimum(const CNumber& minimum) { SetValues(GetValue(), minimum, GetMaximum()); }
  virtual void SetMaximum(const CNumber& maximum) { SetValues(GetValue(), GetMinimum(), maximum); }
  virtual void SetRange(const CNumber& minimum, const CNumber& maximum) {
    SetValues(GetValue(), minimum, maximum);
  }
  virtual void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) = 0;

  // Sends the change up the messenger chain as a committed one; with `force` also when there is
  // none.
  virtual void SetValue(const CNumber& value, bool force);

  virtual void ClampValue();

 protected:
  // Answers whether that has changed any of them.
  bool StoreValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) {
    const std::array former{value_, minimum_, maximum_};
    value_ = value;
    minimum_ = minimum;
    maximum_ = maximum;
    ClampValue();
    return former != std::array{value_, minimum_, maximum_};
  }
  void PutValue(const CNumber& value) { value_ = value; }  // for a ClampValue with another rule

 private:
  CNumber value_;
  CNumber minimum_;
  CNumber maximum_;
};

// The layout's "slider_orientation" of scroll bars; any other number means by shape too.
enum EScrollbarOrientation : std::int32_t {
  kScrollbar_ByShape = 0,
  kScrollbar_Horizontal = 1,
  kScrollbar_Vertical = 2,
};
inline bool IsVerticalScrollbar(std::int32_t orientation, const CRect& frame) {
  if (orientation == kScrollbar_Horizontal) return false;
  return orientation == kScrollbar_Vertical || frame.GetHeight() > frame.GetWidth();
}

// With the sizes that a scroll bar needs, in units of the value: what is seen at a time, and how
// far a click on an arrow or on the track goes.
class CScrollbarControl : public CSliderControl {
 public:
  CScrollbarControl(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                    const CNumber& pageSize, const CNumber& arrowStep, const CNumber& pageStep);

  virtual CNumber GetPageSize() const { return pageSize_; }
  virtual CNumber GetArrowStep() const { return arrowStep_; }
  virtual CNumber GetPageStep() const { return pageStep_; }
  virtual void SetPageSize(const CNumber& pageSize) {
    SetValues4(GetValue(), GetMinimum(), GetMaximum(), pageSize);
  }
  virtual void SetArrowStep(const CNumber& step) { arrowStep_ = step; }
  virtual void SetPageStep(const CNumber& step) { pageStep_ = step; }

  virtual void SetValues4(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                          const CNumber& pageSize) = 0;
  void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) override {
    SetValues4(value, minimum, maximum, GetPageSize());
  }

 protected:
  bool StoreValues4(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                    const CNumber& pageSize) {
    const bool changesPage = std::exchange(pageSize_, pageSize) != pageSize;
    return StoreValues(value, minimum, maximum) || changesPage;
  }

 private:
  CNumber pageSize_;
  CNumber arrowStep_;
  CNumber pageStep_;
};

}  // namespace Vantor
