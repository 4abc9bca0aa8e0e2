// The items of menus. Each keeps its entry in the native menu up to date.
//
//   auto* menu = new CMenu(CMenuID("Project/Menu/Zoom"), kMenuItem_EnabledByDefault);
//   new CCommandItem(menu, "$$$/Zoom/In=Zoom &In", {EKeyCode::kPlus, command}, kZoomIn, 0);
//   new CSeparatorItem(menu);
//
// A group owns its items, and its items' entries stand where the group stands. Before a menu shows,
// and before shortcuts are tried, each item asks the menu's target for its status (CMenuMessage).
// What nobody answers falls back to the item's defaults.
#pragma once

#include <cstdint>
#include <vector>

#include "framework/menus/CKeyCommand.h"
#include "framework/menus/MenuMessages.h"

namespace Vantor {

class CGroupItem;

enum EMenuItemOption : std::uint32_t {
  kMenuItem_NoStatus = 0x1,   // never asks
  kMenuItem_KeepState = 0x2,  // keeps what was set last when nobody answers
  kMenuItem_Enabled = 0x4,
  kMenuItem_Checked = 0x8,
  kMenuItem_EnabledByDefault = 0x10,
  kMenuItem_CheckedByDefault = 0x20,
  kMenuItem_LiteralAmpersands = 0x40,  // '&' shows as itself and marks no mnemonic
};

class CMenuItem : public CMenuEntry {
 public:
  explicit CMenuItem(CCommandID id) : id_(id) {}
  CMenuItem(const CMenuItem&) = delete;
  CMenuItem& operator=(const CMenuItem&) = delete;

  // ---- Place ----

  CGroupItem* GetParent() const { return parent_; }
  std::uint32_t GetIndex() const;   // in the parent
  CMenu* GetMenu() override;        // null outside every menu
  virtual CMessenger* GetTarget();  // who is asked and gets the command
  virtual std::uint32_t GetItemCount() const { return 0; }
  virtual CMenuItem* GetItem(std::uint32_t) { return nullptr; }
  virtual void Detach();  // out of the parent; the caller owns the item now

  virtual CMenuItem* FindMenu(CMenuID) { return nullptr; }
  virtual CMenuItem* FindItem(CCommandID id) { return id == id_ ? this : nullptr; }

  // ---- State ----

  CCommandID GetCommandID() const override { return id_; }
  virtual bool IsEnabled() const { return true; }
  virtual bool IsChecked() const { return false; }
  virtual CString GetText() const { return {}; }
  void SetEnabled(bool enabled) { SetEnabled(enabled, nullptr, 0); }
  void SetChecked(bool checked) { SetChecked(checked, nullptr, 0); }
  void SetText(const CString& text) { SetText(text, nullptr, 0); }
  void SetEnabled(bool, CMenu*, std::uint32_t) override {}
  virtual void SetChecked(bool, CMenu*, std::uint32_t) {}
  void SetText(const CString&, CMenu*, std::uint32_t) override {}

  // Asks for the status of the item and of those in it. `keysOnly`: for shortcuts, which only some
  // items have. `skip`: leaves out those in it.
  void UpdateStatus(bool keysOnly, bool skip);
  void Refresh();  // to the defaults, without asking

  virtual bool HandleKey(const CKeyboardMessage&) { return false; }  // true: it was a shortcut
  virtual bool Invoke(const CCommandEvent&) { return false; }        // true: somebody handled it

  // ---- Entries in the native menu ----

  // The first of the item's own; those of a menu's items begin at 0.
  virtual std::uint32_t GetNativePosition() const;
  virtual std::uint32_t GetNativeCount() const { return 0; }
  virtual CMenuItem* FindByNativePosition(std::uint32_t position);

 protected:
  friend class CGroupItem;

  bool LocateNative(CMenu*& menu, std::uint32_t& position) const;
  void AttachNative();
  void DetachNative();

  // Each gets the place of its first entry and answers the place after its last one; RemoveNative
  // goes the other way.
  virtual std::uint32_t InsertNative(CMenu&, std::uint32_t position) { return position; }
  virtual std::uint32_t RemoveNative(CMenu&, std::uint32_t end) { return end; }
  virtual std::uint32_t ResetNative(CMenu*, std::uint32_t position) { return position; }
  virtual std::uint32_t SendStatus(CMessenger&, CMenu*, std::uint32_t position, bool /*keysOnly*/,
                                   bool /*skip*/) {
    return position;
  }
  virtual CMenuItem* FindFrom(std::uint32_t /*position*/, std::uint32_t& /*counter*/) {
    return nullptr;
  }

 private:
  CGroupItem* parent_ = nullptr;
  CCommandID id_;
};

// What menus and text items have set, as EMenuItemOption, and how they take the answers of a round.
class CItemState {
 public:
  bool WantsStatus() const { return !Has(kMenuItem_NoStatus); }
  bool ResetsUnanswered() const { return !Has(kMenuItem_KeepState); }
  bool IsEnabledByDefault() const { return Has(kMenuItem_EnabledByDefault); }
  void SetWantsStatus(bool on) { Set(kMenuItem_NoStatus, !on); }
  void SetResetsUnanswered(bool on) { Set(kMenuItem_KeepState, !on); }
  void SetEnabledByDefault(bool on) { Set(kMenuItem_EnabledByDefault, on); }

 protected:
  // Answers of the current round, beside the options.
  enum : std::uint32_t { kEnabledKnown = 0x100, kCheckedKnown = 0x200, kTextKnown = 0x400 };

  explicit CItemState(std::uint32_t options) : state_(options) {}
  ~CItemState() = default;

  bool Has(std::uint32_t bit) const { return state_ & bit; }
  void Set(std::uint32_t bit, bool on) { state_ = on ? state_ | bit : state_ & ~bit; }

 private:
  std::uint32_t state_;
};

class CGroupItem : public CMenuItem {
 public:
  using CMenuItem::CMenuItem;
  ~CGroupItem() override;

  // An index past the end appends. The group takes ownership.
  virtual void InsertItem(std::uint32_t index, CMenuItem* item);
  void AppendItem(CMenuItem* item) { InsertItem(GetItemCount(), item); }
  void PrependItem(CMenuItem* item) { InsertItem(0, item); }

  // The caller owns what these give back; null when there is none.
  CMenuItem* RemoveItem(CMenuItem* item) { return RemoveItemAt(IndexOf(item)); }
  CMenuItem* RemoveItemAt(std::uint32_t index);
  void DetachAllItems();  // who holds them owns them

  void DeleteItem(CMenuItem* item) { delete RemoveItem(item); }
  void DeleteItemAt(std::uint32_t index) { delete RemoveItemAt(index); }
  void DeleteAllItems();

  std::uint32_t IndexOf(const CMenuItem* item) const;  // the count for any other item
  std::uint32_t NativeCountBefore(const CMenuItem* item) const;
  std::uint32_t NativePositionOf(const CMenuItem* item) const {
    return GetNativePosition() + NativeCountBefore(item);
  }

  std::uint32_t GetItemCount() const override { return static_cast<std::uint32_t>(items_.size()); }
  CMenuItem* GetItem(std::uint32_t index) override { return items_[index]; }
  std::uint32_t GetNativeCount() const override { return NativeCountBefore(nullptr); }
  CMenuItem* FindMenu(CMenuID id) override;
  CMenuItem* FindItem(CCommandID id) override;
  bool HandleKey(const CKeyboardMessage& message) override;

 protected:
  std::uint32_t InsertNative(CMenu& menu, std::uint32_t position) override;
  std::uint32_t RemoveNative(CMenu& menu, std::uint32_t end) override;
  std::uint32_t ResetNative(CMenu* menu, std::uint32_t position) override;
  std::uint32_t SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position, bool keysOnly,
                           bool skip) override;
  CMenuItem* FindFrom(std::uint32_t position, std::uint32_t& counter) override;

 private:
  std::vector<CMenuItem*> items_;  // owned; their destructors take them out of here
};

// An item with one entry.
class CSoloItem : public CMenuItem {
 public:
  using CMenuItem::CMenuItem;
  ~CSoloItem() override { CMenuItem::Detach(); }

  std::uint32_t GetItemCount() const override { return 1; }
  CMenuItem* GetItem(std::uint32_t) override { return this; }
  std::uint32_t GetNativeCount() const override { return 1; }

 protected:
  std::uint32_t RemoveNative(CMenu& menu, std::uint32_t end) override;
  std::uint32_t ResetNative(CMenu*, std::uint32_t position) override { return position + 1; }
  std::uint32_t SendStatus(CMessenger&, CMenu*, std::uint32_t position, bool, bool) override {
    return position + 1;
  }
  CMenuItem* FindFrom(std::uint32_t position, std::uint32_t& counter) override {
    return counter++ == position ? this : nullptr;
  }
};

class CSeparatorItem : public CSoloItem {
 public:
  explicit CSeparatorItem(CGroupItem* group = nullptr);

  CMenuItem* FindItem(CCommandID) override { return nullptr; }
  bool IsEnabled() const override { return false; }

 protected:
  std::uint32_t InsertNative(CMenu& menu, std::uint32_t position) override;
};

class CTextItem : public CSoloItem, public CItemState {
 public:
  // The text may be localisable. With a group the item goes to its end.
  CTextItem(CGroupItem* group, const CString& text, CCommandID id, std::uint32_t options)
      : CTextItem(group, text, CKeyCommand(), id, options) {}
  CTextItem(CGroupItem* group, const CString& text, const CKeyCommand& keys, CCommandID id,
            std::uint32_t options);

  using CMenuItem::SetChecked;
  using CMenuItem::SetEnabled;
  using CMenuItem::SetText;
  bool IsEnabled() const override { return Has(kMenuItem_Enabled); }
  bool IsChecked() const override { return Has(kMenuItem_Checked); }
  CString GetText() const override { return text_; }
  void SetEnabled(bool enabled, CMenu* menu, std::uint32_t position) override;
  void SetChecked(bool checked, CMenu* menu, std::uint32_t position) override;
  void SetText(const CString& text, CMenu* menu, std::uint32_t position) override;

  CString GetBaseText() const { return baseText_; }
  void SetBaseText(CString text) { baseText_ = text.Localize(); }  // shows from the next round on
  CKeyCommand GetKeyCommand() const { return keys_; }
  void SetKeyCommand(const CKeyCommand& keys);

  bool IsCheckedByDefault() const { return Has(kMenuItem_CheckedByDefault); }
  void SetCheckedByDefault(bool on) { Set(kMenuItem_CheckedByDefault, on); }

  bool HandleKey(const CKeyboardMessage& message) override;

 protected:
  std::uint32_t InsertNative(CMenu& menu, std::uint32_t position) override;
  std::uint32_t ResetNative(CMenu* menu, std::uint32_t position) override;
  std::uint32_t SendStatus(CMessenger& target, CMenu* menu, std::uint32_t position, bool keysOnly,
                           bool skip) override;

 private:
  void ApplyDefaults(CMenu* menu, std::uint32_t position);
  void ShowLabel(CMenu* menu, std::uint32_t position);
  std::u16string GetLabel() const;  // the text with the shortcut, as the native menu wants it

  CString baseText_;
  CString text_;
  CKeyCommand keys_;
};

// Sends a CMenuCommand when it is chosen.
class CCommandItem : public CTextItem {
 public:
  using CTextItem::CTextItem;
  bool Invoke(const CCommandEvent& event) override;
};

// For items that are numbered on from one command.
inline bool InRange(std::uint32_t value, std::uint32_t low, std::uint32_t high) {
  return low <= value && value <= high;
}

}  // namespace Vantor
