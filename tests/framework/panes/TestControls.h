// Simple controls for windows in tests, which write down what happens to them.
#pragma once

#include <functional>
#include <string>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CPane.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "framework/window/CWindowButton.h"

namespace Vantor {

using Journal = std::function<void(const std::string&)>;

// Takes the keyboard and whatever is typed.
class TestField : public CPane {
 public:
  TestField(CView* parent, const CRect& frame, std::string name, Journal journal)
      : CPane(parent, frame, kView_TabStop | kView_InvalidOnActivate, kBind_Fixed, CObjID()),
        name_(std::move(name)),
        journal_(std::move(journal)) {}
  // Dispose is called here because calls it makes still reach the overrides and members of this
  // class, which they no longer would from the destructor of the base. The journal entry follows
  // while name_ is still alive.
  ~TestField() override {
    Dispose();
    journal_("~" + name_);
  }

  // The colour of the border depends on IsTarget, so both target handlers below must invalidate
  // the field.
  void Draw(const CDrawRequest&) override {
    GetPort()->FillRect(GetBounds(), *CDrawTools::Get()->GetWhiteBrush());
    GetPort()->FrameRect(GetBounds(), CPen(CColor(IsTarget() ? 0x2060FF : 0x808080)));
    GetPort()->SetPen(CPen(CColor(0)));
    GetPort()->DrawString(text_, {GetBounds().left + 4, GetBounds().top + 3}, *GetFont(), 0, 0);
  }
  bool HandleKey(const CKeyboardMessage& message) override {
    const std::uint32_t character = message.GetStroke().character;
    // Takes printable character messages and leaves the rest, such as Enter or Tab, to CPane, so
    // that they can still move the target or reach the window.
    if (message.GetID() != kMessageKeyChar || !message.GetStroke().IsPrintable()) {
      return CPane::HandleKey(message);
    }
    text_.AppendChar(character);
    Refresh(true);
    return true;
  }

  const CString& GetText() const { return text_; }

 protected:
  void OnTargetGained() override {
    journal_(name_ + " has keys");
    InvalidateAll();
  }
  void OnTargetLost() override { InvalidateAll(); }

 private:
  std::string name_;
  Journal journal_;
  CString text_;
};

class TestButton : public CPane, public CWindowButton {
 public:
  // The parent must already belong to a window, since the button registers there, and the name
  // must not be empty. It is read from name_, as the parameter has been moved from; "Pick" gives
  // the mnemonic P.
  TestButton(CView* parent, const CRect& frame, std::string name, Journal journal,
             std::function<void()> action)
      : CPane(parent, frame, kView_TabStop | kView_InvalidOnActivate, kBind_Right | kBind_Bottom,
              CObjID()),
        name_(std::move(name)),
        journal_(std::move(journal)),
        action_(std::move(action)) {
    SetMnemonic(static_cast<std::uint8_t>(name_.front()));
    GetWindow()->AddButton(this);
  }
  ~TestButton() override {
    // Signs off before Dispose, while the window can still be found. A button that has lost its
    // window skips this.
    if (CWindow* window = GetWindow()) window->RemoveButton(this);
    Dispose();
  }

  CView* GetButtonView() override { return this; }
  // Writes the entry first, so anything the action logs comes after it. The action must be
  // callable, since an empty std::function throws; pass an empty lambda for none.
  bool Press() override {
    journal_("[" + name_ + "]");
    action_();
    return true;
  }
  bool IsDefault() const override { return default_; }
  bool IsCancel() const override { return cancel_; }
  void SetDefault(bool on) override { default_ = on; }
  void SetCancel(bool on) override { cancel_ = on; }
  // How the button looks is kept apart from whether it is the default: Draw goes by looksDefault
  // alone, and a call that changes nothing causes no redraw.
  void ShowDefault(bool on) override {
    if (looksDefault == on) return;
    looksDefault = on;
    InvalidateAll();
  }

  void Draw(const CDrawRequest&) override {
    GetPort()->FillRect(GetBounds(), CBrush(CColor(IsActive() ? 0xE8E8E8 : 0xC8C8C8)));
    GetPort()->FrameRect(GetBounds(), CPen(CColor(looksDefault ? 0x2060FF : 0x808080)));
    GetPort()->SetPen(CPen(CColor(0)));
    const CRect& b = GetBounds();
    GetPort()->DrawString(CString(name_.c_str()), {(b.left + b.right) / 2, (b.top + b.bottom) / 2},
                          *GetFont(), 2, 2);
  }
  void HandlePrimaryDown(const CMouseButtonEvent& event) override {
    CViewTracker tracker(this);
    tracker.Track(event);
    // The place where tracking ended decides. Pressing inside and letting go outside does nothing.
    if (GetBounds().Contains(tracker.GetEvent().location)) Press();
  }
  bool HandleMnemonic(const CKeyboardMessage& message) override {
    // Press runs after the base class has accepted the letter; a refused one leaves no entry in
    // the journal.
    return CPane::HandleMnemonic(message) && Press();
  }

  bool looksDefault = false;

 private:
  std::string name_;
  Journal journal_;
  std::function<void()> action_;
  bool default_ = false;
  bool cancel_ = false;
};

}  // namespace Vantor
