// A scroll bar over the system's own. While the user moves it, it sends its value up the messenger
// chain as a CValMsg<CNumber>: the beginning, each change, and the end with the committed value.
//
// The system's bar counts in whole steps, at most 32767 of them over the range.
#pragma once

#include <optional>

#include "framework/panes/CSliderControl.h"
#include "framework/panes/CSystemControl.h"

namespace Vantor {

class CScrollBar : public CSystemControl, public CScrollbarControl {
 public:
  CScrollBar(CView* parent, CViewParams& params);
  CScrollBar(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
             CObjID id, std::int32_t orientation, const CNumber& value, const CNumber& minimum,
             const CNumber& maximum, const CNumber& pageSize);
  ~CScrollBar() override { Dispose(); }

  void SetID(CObjID id) override { CSystemControl::SetID(id); }
  CObjID GetID() const override { return CSystemControl::GetID(); }
  void SetValues4(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                  const CNumber& pageSize) override;

  CPoint GetNaturalSize() const override;
  bool HandleScroll(std::uint16_t code, std::int16_t position) override;

 protected:
  bool CanBeEnabled() const override { return GetMaximum() > GetMinimum(); }

 private:
  void Create(std::int32_t orientation);
  std::int32_t GetSteps() const;
  std::int32_t ToPosition(const CNumber& value) const;
  CNumber ToValue(std::int32_t position) const;
  void ShowValues();
  void Send(std::uint32_t code, const CNumber& oldValue, const CNumber& startValue);

  bool vertical_ = false;
  std::optional<CNumber> gestureStart_;  // the value before the user began to move the bar
};

template <>
class CPaneBuilder<CScrollBar> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
