// The base of the native buttons. A click, by the user or by Press, ends in Click.
#pragma once

#include "framework/panes/CButtonControl.h"
#include "framework/panes/CSystemControl.h"

namespace Vantor {

// While the count is above 0 the space bar presses no native button: a view under the mouse wants
// it for itself.
void SuppressButtonSpaceKey();
void ReleaseButtonSpaceKey();

class CSystemButton : public CSystemControl, public CButtonControl {
 public:
  CSystemButton(CView* parent, CViewParams& params, const CFont& font, EButtonKind kind);
  CSystemButton(CView* parent, const CRect& frame, const CRect& insets, std::uint32_t options,
                std::uint32_t binding, CObjID id, const CFont& font, EButtonKind kind);

  void SetID(CObjID id) override { CSystemControl::SetID(id); }
  CObjID GetID() const override { return CSystemControl::GetID(); }
  bool Press() override;
  void SetText(const CString& text) override;  // "&" marks the letter that presses it
  bool HandleMnemonic(const CKeyboardMessage&) override { return Press(); }

 protected:
  virtual void Click(CKeyModifiers, double /*time*/) {}
  void SendClickCommand(CKeyModifiers modifiers, double time);  // its own identifier

  bool HandleNotification(std::uint16_t notification) override;
  LRESULT HandleLeftDoubleClick(const NativeMessage& message) override;  // as two clicks
  LRESULT HandleKeyMessage(const NativeMessage& message) override;

  // The native button's own size for its label.
  std::int32_t GetLabelWidth() const;

 private:
  void ClickNow();

  bool isPressing_ = false;  // the click that the focus may bring is the same
};

// Layouts make no buttons of this class itself.
template <>
class CPaneBuilder<CSystemButton> : public CPaneBuilder<CSystemControl> {
 public:
  using CPaneBuilder<CSystemControl>::CPaneBuilder;
  CView* Build(CView*, CViewParams&) override { return nullptr; }

 protected:
  // Where the layout leaves the size open, it is as wide as the label and `padding`.
  static void CompleteSize(CWindow& context, CViewParams& params, const CFont& font,
                           std::int32_t padding, std::int32_t height);
};

}  // namespace Vantor
