// A push button. A click sends a command with the button's own identifier.
#pragma once

#include "framework/panes/CSystemButton.h"
#include "framework/window/CWindowButton.h"

namespace Vantor {

struct CFontInfo;

class CPushButton : public CSystemButton, public CWindowButton {
 public:
  CPushButton(CView* parent, CViewParams& params);
  CPushButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              CObjID id, const CFont& font, const CString& label, bool isDefault = false,
              bool isCancel = false);
  ~CPushButton() override { Dispose(); }

  // The one that Enter presses and the one that Escape presses. Each window has one of either.
  bool IsDefault() const override { return default_; }
  bool IsCancel() const override { return cancel_; }
  void MakeDefault();
  void MakeCancel();

  // What the window tells it.
  void SetDefault(bool on) override { default_ = on; }
  void SetCancel(bool on) override { cancel_ = on; }
  void ShowDefault(bool on) override;
  CView* GetButtonView() override { return this; }
  bool Press() override { return CSystemButton::Press(); }

  EButtonValue GetValue() const override { return kOff; }
  void SetValue(EButtonValue) override {}

  // What the size needs beside the label.
  static std::int32_t GetTextPadding() { return 26; }
  static std::int32_t GetHeightForFont(const CFontInfo& font);
  CPoint GetNaturalSize() const override;
  void SetParent(CView* parent) override;
  CPoint GetPreferredSize() const override;  // no narrower than buttons usually are

 protected:
  void Dispose() override;
  void Click(CKeyModifiers modifiers, double time) override { SendClickCommand(modifiers, time); }

 private:
  void Create(const CString& label);

  bool default_;
  bool cancel_;
  bool looksDefault_;
};

template <>
class CPaneBuilder<CPushButton> : public CPaneBuilder<CSystemButton> {
 public:
  using CPaneBuilder<CSystemButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
