// A menu: its items, mirrored in a native pop-up menu.
//
//   menu.PopUp(target, press, 0, 0);
//
// A menu inside another one is a sub-menu, with its title as the entry.
#pragma once

#include <optional>

#include "framework/foundation/Events.h"
#include "framework/menus/CMenuItem.h"
#include "platform/Types.h"

namespace Vantor {

// What a menu bar does for the menus in it.
class CMenuOwner {
 public:
  virtual CMessenger* GetMenuTarget() { return nullptr; }
  virtual void MenuEnabledChanged(CMenu&) {}
  virtual void MenuTitleChanged(CMenu&) {}
  virtual void MenuDetached(CMenu&) {}

 protected:
  ~CMenuOwner() = default;
};

class CMenu : public CGroupItem, public CItemState {
 public:
  CMenu(CMenuID id, std::uint32_t options) : CMenu(nullptr, id, options) {}
  CMenu(CMessenger* target, CMenuID id, std::uint32_t options);
  ~CMenu() override;

  // Shows the menu at the event's point on the screen until the user has chosen, and has the chosen
  // item send its command. An alignment of 0 puts the menu's left (or top) side there, 0.5 its
  // middle, 1 the other side. Without a target: the current one.
  void PopUp(CMessenger* target, const CMouseButtonEvent& event, double alignX, double alignY);

  // Whether it was still open at that time. The click that closed a menu doesn't open it again.
  bool ClosedSince(double time) const;
  static bool AnyClosedSince(double time);

  CMenuID GetMenuID() const { return CMenuID(GetCommandID().GetValue()); }
  HMENU GetHandle() const { return handle_; }
  CMessenger* SwapTarget(CMessenger* target);  // the former one
  void SetOwner(CMenuOwner* owner) { owner_ = owner; }
  void RemoveAllItems();  // and leaves the parent

  using CMenuItem::SetEnabled;
  using CMenuItem::SetText;
  bool IsEnabled() const override { return Has(kMenuItem_Enabled); }
  CString GetText() const override { return title_; }
  void SetEnabled(bool enabled, CMenu*, std::uint32_t) override;
  void SetText(const CString& text, CMenu*, std::uint32_t) override;

  // All changes of native entries go through these.
  void InsertNativeItem(std::uint32_t position, UINT type, UINT state, std::uint32_t command,
                        const std::u16string& text, HMENU subMenu = nullptr);
  void RemoveNativeItem(std::uint32_t position);
  void SetNativeItemEnabled(std::uint32_t position, bool enabled);
  void SetNativeItemChecked(std::uint32_t position, bool checked);
  void SetNativeItemText(std::uint32_t position, const std::u16string& text);

  // As an item
  CMenu* GetMenu() override { return this; }
  CMessenger* GetTarget() override;
  void Detach() override;
  CMenuItem* FindMenu(CMenuID id) override;
  std::uint32_t GetNativePosition() const override { return 0; }
  std::uint32_t GetNativeCount() const override { return 1; }
  CMenuItem* FindByNativePosition(std::uint32_t position) override;

 protected:
  std::uint32_t InsertNative(CMenu& menu, std::uint32_t position) override;
  std::uint32_t RemoveNative(CMenu& menu, std::uint32_t end) override;
  std::uint32_t ResetNative(CMenu* menu, std::uint32_t position) override;
  std::uint32_t SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position, bool keysOnly,
                           bool skip) override;
  CMenuItem* FindFrom(std::uint32_t position, std::uint32_t& counter) override;

 private:
  class Showing;

  void ChangeNativeState(std::uint32_t position, UINT bits, bool on);

  HMENU handle_;
  CMenuOwner* owner_ = nullptr;
  CMessenger* target_;
  CString title_;
  std::optional<double> closedAt_;
  static inline std::optional<double> lastClosedAt_;  // any of them
  Showing* showing_ = nullptr;                        // while PopUp runs
};

}  // namespace Vantor
