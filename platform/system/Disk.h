// What files, folders and drives share inside the platform.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/Files.h"

namespace Platform {

// The folder of everything that the platform keeps for the user. Made on demand, private; a
// temporary one when the user's can't be written to.
const std::string& DataFolder();

// Makes a folder of the platform with all above it, for the user alone.
bool MakeFolders(std::u16string_view path);

// Null, with the last error, when there is no such drive.
const Drive* FindDrive(char letter);
DWORD DriveBits();
std::u16string CurrentFolder();

FILETIME FileTimeOf(std::int64_t since1970);  // both in steps of 100 nanoseconds

// Gives a text to a caller's buffer in the way of the Get...Directory functions.
DWORD GiveText(std::u16string_view text, LPWSTR buffer, DWORD size);

}  // namespace Platform
