// The modules that the library runs in, their resources, and what the system is.
#pragma once

#include <cstdint>

#include "framework/foundation/CBlock.h"
#include "platform/Types.h"

namespace Vantor {

HMODULE GetResourceModule();     // the library's own: all resources come from it
HMODULE GetApplicationModule();  // the host program's
HANDLE GetFrameworkHeap();       // the process heap

bool IsWindowsNT();
bool IsWindowsXPOrLater();
std::uint8_t GetDefaultCharSet();  // of the system's interface font

// Each copies a resource into the block and answers whether it was found; the block is emptied when
// it was not. Types and names are texts or MAKEINTRESOURCEA numbers. `free` gives the resource back
// to the system afterwards.
std::uint32_t CountResources(HMODULE module, const char* type);
bool LoadResourceById(HMODULE module, CBlock& out, const char* type, std::uint16_t id, bool free);
bool LoadResourceByName(HMODULE module, CBlock& out, const char* type, const char* name, bool free);
bool LoadResourceByIndex(HMODULE module, CBlock& out, const char* type, std::uint32_t index,
                         bool free);

}  // namespace Vantor
