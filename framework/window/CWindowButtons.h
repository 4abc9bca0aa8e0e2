// What the keyboard presses in a window: the push buttons, for Enter and Escape, and the views with
// a mnemonic. A window has one of these; CWindow.h tells the rules.
#pragma once

#include <vector>

namespace Vantor {

class CKeyboardMessage;
class CView;
class CWindowButton;

class CWindowButtons {
 public:
  void Add(CWindowButton* button);
  void Remove(CWindowButton* button) { std::erase(buttons_, button); }
  void AddMnemonicView(CView* view);
  void RemoveMnemonicView(CView* view) { std::erase(mnemonicViews_, view); }
  void Clear();

  void SetDefault(CWindowButton* button);
  void SetCancel(CWindowButton* button);
  void SwapDefaultAndCancel();

  // Null for none that can be pressed now.
  CWindowButton* GetDefault() const;
  CWindowButton* GetCancel() const;
  CWindowButton* FindAction(bool usableOnly) const;

  void UpdateHighlight();
  bool HandleMnemonic(const CKeyboardMessage& message);  // true: a view has taken it

 private:
  std::vector<CWindowButton*> buttons_;
  std::vector<CView*> mnemonicViews_;
};

}  // namespace Vantor
