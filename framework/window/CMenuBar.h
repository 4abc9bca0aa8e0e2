// The menu bar of a window: menus that stand side by side and open from their titles. A
// CMenuBarPane shows it in the window.
//
//   CMenuBar bar;
//   bar.AddMenu(fileMenu);
//   window.SetMenuBar(&bar);
//   pane->SetBarMenu(&bar.GetMenu());
//
// Shortcuts and choices that reach the window as commands go to the items of its bar.
#pragma once

#include "framework/menus/CMenu.h"

namespace Vantor {

class CWindow;

class CMenuBar final : private CMenuOwner {
 public:
  // The target gets the commands; without one the current target does.
  explicit CMenuBar(CMessenger* target = nullptr);
  CMenuBar(const CMenuBar&) = delete;
  CMenuBar& operator=(const CMenuBar&) = delete;
  ~CMenuBar();

  void AddMenu(CMenu* menu);  // takes ownership
  CMenu& GetMenu() { return menu_; }
  HMENU GetHandle() const { return menu_.GetHandle(); }
  CWindow* GetWindow() const { return window_; }  // null while it is attached to none

  void UpdateStatus() { menu_.UpdateStatus(false, false); }
  bool Invoke(CCommandID command);  // false when no item has it

 private:
  friend class CWindow;
  void SetWindow(CWindow* window) { window_ = window; }

  void MenuEnabledChanged(CMenu&) override { Redraw(); }
  void MenuTitleChanged(CMenu&) override { Redraw(); }
  void MenuDetached(CMenu&) override { Redraw(); }
  void Redraw();

  CWindow* window_ = nullptr;
  CMenu menu_;
};

}  // namespace Vantor
