// The user's registry: keys with binary values, kept in one file of the user's data folder.
#pragma once

#include "platform/Types.h"

using HKEY = struct RegistryKeyRecord*;
using REGSAM = DWORD;

// The only root that is kept.
inline const HKEY HKEY_CURRENT_USER =
    reinterpret_cast<HKEY>(static_cast<ULONG_PTR>(static_cast<INT_PTR>(INT32_MIN + 1)));

inline constexpr REGSAM KEY_ALL_ACCESS = 0xF003F;
inline constexpr DWORD REG_OPTION_NON_VOLATILE = 0;
inline constexpr DWORD REG_BINARY = 3;

// These answer their error code and leave the last error alone. Keys and values are found whatever
// their case.
LONG RegOpenKeyExW(HKEY parent, LPCWSTR path, DWORD options, REGSAM access, HKEY* key);
LONG RegCreateKeyExW(HKEY parent, LPCWSTR path, DWORD reserved, LPWSTR className, DWORD options,
                     REGSAM access, void* security, HKEY* key, DWORD* disposition);
LONG RegCloseKey(HKEY key);

// Without data only the size is given; with too small a size ERROR_MORE_DATA and the true one.
LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type, BYTE* data,
                      DWORD* size);
LONG RegSetValueExW(HKEY key, LPCWSTR name, DWORD reserved, DWORD type, const BYTE* data,
                    DWORD size);
