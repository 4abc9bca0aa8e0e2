// A small button that stands for a number: pressing it opens a slider right there, and the same
// press drags it. After a quick click the slider stays open until the next click elsewhere or on
// the button.
//
// What the slider tells goes up from here under the button's own identifier.
#pragma once

#include <memory>

#include "framework/controls/CSliderPopup.h"
#include "framework/controls/PopUpMenu.h"
#include "framework/draw/CButtonGraphic.h"

namespace Vantor {

class CPopupSlider : public CPane, public CSliderControl {
 public:
  enum Flag : std::uint32_t { kPressed = 2, kRollover = 4 };

  CPopupSlider(CView* parent, CViewParams& params);
  ~CPopupSlider() override { Dispose(); }

  void SetPlacement(const CMenuPlacement& placement) { placement_ = placement; }
  CSliderPopup* GetPopup() const { return popup_.get(); }  // null before the first press

  virtual std::uint32_t GetState() const { return flags_; }
  virtual void SetState(std::uint32_t flags, bool redrawNow);

  void SetID(CObjID id) override { CPane::SetID(id); }
  CObjID GetID() const override { return CPane::GetID(); }
  void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) override;

  CPoint GetNaturalSize() const override;
  void Draw(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo&) override { SetState(flags_ | kRollover, true); }
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override { SetState(flags_ & ~kRollover, true); }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleValue(const CValueMessage& message) override;

 protected:
  void Dispose() override;

  virtual void DrawIcon(const CDrawRequest& request, const CRect& content);

 private:
  std::unique_ptr<CButtonGraphic> graphic_;
  CSliderPopup::Look look_;
  CIcon icon_;
  CPoint iconOffset_;
  CMenuPlacement placement_;
  std::uint32_t flags_ = 0;
  std::unique_ptr<CSliderPopup> popup_;
};

template <>
class CPaneBuilder<CPopupSlider> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
