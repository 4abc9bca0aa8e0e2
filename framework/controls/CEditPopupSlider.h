// A number field with a button that drops a slider down. The press that opens the slider drags it;
// after a quick click it stays open until the next click elsewhere or on the button.
#pragma once

#include <memory>

#include "framework/controls/CFieldSlider.h"
#include "framework/controls/CSliderPopup.h"

namespace Vantor {

class CEditPopupSlider : public CFieldSlider {
 public:
  CEditPopupSlider(CView* parent, CViewParams& params);
  ~CEditPopupSlider() override { Dispose(); }

  CSliderPopup* GetPopup() const { return popup_.get(); }  // null before the first press

  virtual CRect GetContentRect() const;  // without the button
  virtual CRect GetFieldRect() const;    // inside its frame
  virtual CRect GetButtonRect() const;

  CPoint GetNaturalSize() const override;
  CPoint GetPreferredSize() const override { return GetNaturalSize(); }
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override { UpdateHover(event.location); }
  void MouseWithin(const CEventInfo& event) override { UpdateHover(event.location); }
  void MouseLeave() override { SetLook(pressed_, false); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleCommand(const CCommandMessage& message) override;

  // The keyboard goes to the field.
  CMessenger* FindReadyTarget() override;
  CMessenger* FindReadyAncestor() override;

 protected:
  void Dispose() override;
  CSliderControl* GetSliderPart() const override { return popup_.get(); }
  void StepBy(const CNumber& delta) override;
  void OnDutyBegin() override;
  void OnDutyEnd() override;

 private:
  void UpdateHover(const CPoint& point);
  void SetLook(bool pressed, bool hover);

  CSliderPopup::Look look_;
  std::unique_ptr<CSliderPopup> popup_;
  bool pressed_ = false;  // the pop-up is open
  bool hover_ = false;    // the mouse is over the button
};

template <>
class CPaneBuilder<CEditPopupSlider> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
