// What a menu handle stands for.
#pragma once

#include <string>
#include <vector>

#include "platform/Menus.h"

struct MenuRecord {
  struct Entry {
    UINT type = MFT_STRING;
    UINT state = MFS_ENABLED;
    UINT command = 0;
    HMENU subMenu = nullptr;
    ULONG_PTR data = 0;
    std::u16string text;

    bool IsSeparator() const { return type & MFT_SEPARATOR; }
    bool IsEnabled() const { return !(state & MFS_DISABLED) && !IsSeparator(); }
    // The letter that chooses it, a capital; 0 when it has none.
    char16_t Mnemonic() const;
  };

  std::vector<Entry> entries;
};
