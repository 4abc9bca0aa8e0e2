// The base of the buttons that draw themselves. A press runs a CButtonTracker; a completed click
// ends in Click: push and radio buttons send their identifier as a command, check buttons toggle
// and send a CValMsg<EButtonValue>.
#pragma once

#include "framework/panes/CButtonControl.h"
#include "framework/panes/CPane.h"

namespace Vantor {

class CCustomButton : public CPane, public CButtonControl {
 public:
  enum Flag : std::uint32_t {
    kTracking = 1,  // the mouse button is down
    kPressed = 2,   // and the mouse is inside
    kRollover = 4,
  };

  CCustomButton(CView* parent, CViewParams& params);
  CCustomButton(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
                std::uint32_t binding, CObjID id, EButtonKind kind, EButtonValue value);
  CCustomButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                CObjID id, EButtonKind kind, EButtonValue value);

  void SetID(CObjID id) override { CPane::SetID(id); }
  CObjID GetID() const override { return CPane::GetID(); }
  bool Press() override;
  EButtonValue GetValue() const override { return value_; }
  void SetValue(EButtonValue value) override;

  virtual bool ContainsPoint(const CPoint& point) const;
  virtual void Click(CKeyModifiers modifiers, double time);
  virtual EIconState GetStateIndex() const;
  virtual void GetState(EButtonValue& value, std::uint32_t& flags) const;
  virtual void SetState(EButtonValue value, std::uint32_t flags, bool redrawNow);
  virtual CRegion GetStateRegion() const;  // what looks different in another state

  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void HandleContextDown(const CMouseButtonEvent& event) override { HandlePrimaryDown(event); }

 protected:
  void SetFlags(std::uint32_t clear, std::uint32_t set, bool redrawNow);

 private:
  EButtonValue value_;
  std::uint32_t flags_ = 0;
};

template <>
class CPaneBuilder<CCustomButton> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
