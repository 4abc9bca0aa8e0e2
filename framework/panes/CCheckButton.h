// Check boxes and radio buttons. Their value lives in the native control.
#pragma once

#include "framework/panes/CSystemButton.h"

namespace Vantor {

class CStateButton : public CSystemButton {
 public:
  bool IsTriState() const override { return triState_; }
  EButtonValue GetValue() const override;
  void SetValue(EButtonValue value) override;

  static std::int32_t GetTextPadding() { return 21; }
  static std::int32_t GetHeight() { return 15; }
  CPoint GetNaturalSize() const override;

 protected:
  CStateButton(CView* parent, CViewParams& params, EButtonKind kind)
      : CSystemButton(parent, params, params.GetControlFont(), kind),
        triState_(params.GetTriState(false)) {}
  CStateButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
               CObjID id, const CFont& font, EButtonKind kind, bool triState)
      : CSystemButton(parent, frame, {}, options, binding, id, font, kind), triState_(triState) {}

  void Create(DWORD style, const CString& label, EButtonValue value);
  void Create(DWORD style, const CViewParams& params);

 private:
  bool triState_;
};

// A click toggles it and sends a CValMsg<EButtonValue>. The neutral state comes from the program
// only.
class CCheckButton : public CStateButton {
 public:
  CCheckButton(CView* parent, CViewParams& params);
  CCheckButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
               CObjID id, const CFont& font, const CString& label, EButtonValue value = kOff,
               bool triState = false);
  ~CCheckButton() override { Dispose(); }

 protected:
  void Click(CKeyModifiers modifiers, double time) override;
  LRESULT HandleKeyMessage(const NativeMessage& message) override;
};

// A click sends a command with its identifier; the group that it belongs to sets the values.
class CRadioButton : public CStateButton {
 public:
  CRadioButton(CView* parent, CViewParams& params);
  CRadioButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
               CObjID id, const CFont& font, const CString& label, EButtonValue value = kOff,
               bool triState = false);
  ~CRadioButton() override { Dispose(); }

  // The Tab key stops at the one that is on, and at a group in which none is.
  bool HasTabStop() const override;

 protected:
  void Click(CKeyModifiers modifiers, double time) override { SendClickCommand(modifiers, time); }
};

template <>
class CPaneBuilder<CStateButton> : public CPaneBuilder<CSystemButton> {
 public:
  using CPaneBuilder<CSystemButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
};

template <>
class CPaneBuilder<CCheckButton> : public CPaneBuilder<CStateButton> {
 public:
  using CPaneBuilder<CStateButton>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

template <>
class CPaneBuilder<CRadioButton> : public CPaneBuilder<CStateButton> {
 public:
  using CPaneBuilder<CStateButton>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
