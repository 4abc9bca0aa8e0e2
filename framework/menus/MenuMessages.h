// The messages between menus and those who answer for their items and commands.
#pragma once

#include <cstdint>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/CString.h"

namespace Vantor {

class CMenu;

// What messages need of a menu item. Every item is one.
class CMenuEntry {
 public:
  virtual ~CMenuEntry() = default;

  virtual CMenu* GetMenu() = 0;  // the menu that it stands in, or null
  virtual CCommandID GetCommandID() const = 0;

  // The menu and the place in it spare the item from looking for itself.
  virtual void SetEnabled(bool enabled, CMenu* menu, std::uint32_t position) = 0;
  virtual void SetText(const CString& text, CMenu* menu, std::uint32_t position) = 0;
};

// Asks for one item's status before its menu shows or a key shortcut is tried. Handlers answer
// through the message. Its identifier is the item's own: a command's or a menu's.
class CMenuMessage : public CMessage {
 public:
  CMenuMessage(CObjID id, CMenuEntry* item, CMenu* menu, std::uint32_t position, bool keysOnly)
      : CMessage(id), item_(item), menu_(menu), position_(position), keysOnly_(keysOnly) {}

  std::unique_ptr<CMessage> Clone() const override;
  bool RouteTo(CMessenger& messenger) const override;

  CCommandID GetCommand() const { return CCommandID(GetID().GetValue()); }
  CMenuEntry* GetItem() const { return item_; }
  CMenu* GetMenu() const { return menu_; }
  std::uint32_t GetPosition() const { return position_; }
  bool IsKeysOnly() const { return keysOnly_; }  // only the enabled state matters

  void Enable(bool enabled) const;
  void SetText(const CString& text) const;

 private:
  CMenuEntry* item_;  // may be null
  CMenu* menu_;
  std::uint32_t position_;
  bool keysOnly_;
};

// A command that a menu item issues.
class CMenuCommand : public CCommandMessage {
 public:
  explicit CMenuCommand(CMenuEntry* item) : CCommandMessage(item->GetCommandID()), item_(item) {}

  std::unique_ptr<CMessage> Clone() const override;
  CMenuEntry* GetItem() const { return item_; }

 private:
  CMenuEntry* item_;
};

// How a command item was invoked.
struct CCommandEvent {
  CCommandEvent(CMenuEntry* item, CKeyModifiers modifiers, double time, bool fromKey, bool repeated)
      : item(item),
        menu(item->GetMenu()),
        modifiers(modifiers),
        time(time),
        fromKey(fromKey),
        repeated(repeated) {}

  CMenuEntry* item;
  CMenu* menu;
  CKeyModifiers modifiers;
  double time;
  bool fromKey;   // by its shortcut
  bool repeated;  // by a key held down
};

}  // namespace Vantor
