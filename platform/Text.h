// Text in code pages, its order and case, and the user's locale.
#pragma once

#include <string>
#include <string_view>

#include "platform/Types.h"

// ---- Code pages ---------------------------------------------------------------------------------

inline constexpr UINT CP_ACP = 0;  // the ANSI page, which is 1252
inline constexpr UINT CP_UTF8 = 65001;

inline constexpr DWORD MB_PRECOMPOSED = 1;
inline constexpr DWORD MB_ERR_INVALID_CHARS = 8;
inline constexpr DWORD WC_ERR_INVALID_CHARS = 0x80;
inline constexpr DWORD WC_NO_BEST_FIT_CHARS = 0x400;

// Both answer the number of units written, or needed when the output's size is 0; 0 is a failure. A
// count of -1 is text up to and including its end mark; with any other none is added. UTF-8 takes
// neither a default character nor a place for its use.
int MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int count, LPWSTR wide, int size);
int WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR wide, int count, LPSTR text, int size,
                        LPCSTR defaultChar, BOOL* usedDefault);
UINT GetACP();

// ---- Order and case -----------------------------------------------------------------------------

inline constexpr LCID LOCALE_INVARIANT = 0x007F;
inline constexpr LCID LOCALE_USER_DEFAULT = 0x0400;
inline constexpr LCID LOCALE_SYSTEM_DEFAULT = 0x0800;

inline constexpr DWORD NORM_IGNORECASE = 0x1;
inline constexpr DWORD NORM_IGNORENONSPACE = 0x2;  // accents
inline constexpr DWORD NORM_IGNOREWIDTH = 0x20000;

inline constexpr int CSTR_LESS_THAN = 1;
inline constexpr int CSTR_EQUAL = 2;
inline constexpr int CSTR_GREATER_THAN = 3;

// The order of a dictionary; a count of -1 is text up to its end mark. 0 is a failure.
int CompareStringW(LCID locale, DWORD flags, LPCWSTR a, int aCount, LPCWSTR b, int bCount);
int CompareStringA(LCID locale, DWORD flags, LPCSTR a, int aCount, LPCSTR b, int bCount);

// Changes a text in place, or answers one character that is given in place of a pointer.
LPSTR CharUpperA(LPSTR text);

// ---- The user's locale --------------------------------------------------------------------------

inline constexpr DWORD LOCALE_SDECIMAL = 14;

// The answer counts the end mark; a size of 0 only asks for it.
int GetLocaleInfoW(LCID locale, DWORD what, LPWSTR buffer, int size);
int GetLocaleInfoA(LCID locale, DWORD what, LPSTR buffer, int size);
LANGID GetUserDefaultUILanguage();

namespace Platform {

// Between UTF-8 and UTF-16; what is broken in either becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// The user's locale from now on, such as "de_DE"; until then the environment's.
void SetUserLocale(const char* name);

// Upper case unit by unit, as names of files, resources and classes are compared.
char16_t ToUpper(char16_t unit);

}  // namespace Platform
