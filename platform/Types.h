// The types and small helpers that every call of the platform shares.
//
// Sizes follow 64-bit Windows. "Wide" text is UTF-16 in char16_t. Handles are opaque: each is a
// pointer to a type that only the platform completes, so that one kind does not pass for another.
#pragma once

#include <cstddef>
#include <cstdint>

// Calling conventions mean nothing here; callbacks carry them as their readers expect.
#define CALLBACK
#define WINAPI

using BOOL = int;
using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using UINT = std::uint32_t;
using INT = std::int32_t;
using LONG = std::int32_t;
using ULONG = std::uint32_t;
using SHORT = std::int16_t;
using LONGLONG = std::int64_t;
using ULONGLONG = std::uint64_t;
using INT_PTR = std::intptr_t;
using UINT_PTR = std::uintptr_t;
using LONG_PTR = std::intptr_t;
using ULONG_PTR = std::uintptr_t;
using DWORD_PTR = std::uintptr_t;
using SIZE_T = std::size_t;
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;
using HRESULT = std::int32_t;
using ATOM = std::uint16_t;
using COLORREF = std::uint32_t;  // 0x00BBGGRR
using LANGID = std::uint16_t;
using LCID = std::uint32_t;

using WCHAR = char16_t;
using LPWSTR = char16_t*;
using LPCWSTR = const char16_t*;
using LPSTR = char*;
using LPCSTR = const char*;

inline constexpr BOOL TRUE = 1;
inline constexpr BOOL FALSE = 0;
inline constexpr int MAX_PATH = 260;

using HANDLE = void*;
using HMODULE = struct ModuleRecord*;
using HINSTANCE = HMODULE;
using HRSRC = const struct ResourceRecord*;
using HGLOBAL = void*;

using HWND = struct WindowRecord*;
using HMENU = struct MenuRecord*;
using HMONITOR = struct MonitorRecord*;
using HACCEL = struct AcceleratorRecord*;
using HDC = struct DeviceContextRecord*;

// Everything that a device context can select. Icons and cursors share one kind.
using HGDIOBJ = void*;
struct RegionObject;
struct PenObject;
struct BrushObject;
struct FontObject;
struct BitmapObject;
struct PaletteObject;
using HRGN = RegionObject*;
using HPEN = PenObject*;
using HBRUSH = BrushObject*;
using HFONT = FontObject*;
using HBITMAP = BitmapObject*;
using HPALETTE = PaletteObject*;
using HICON = struct IconRecord*;
using HCURSOR = HICON;

struct POINT {
  LONG x;
  LONG y;
};

struct SIZE {
  LONG cx;
  LONG cy;
};

// Right and bottom are exclusive.
struct RECT {
  LONG left;
  LONG top;
  LONG right;
  LONG bottom;
};

constexpr WORD LOWORD(ULONG_PTR value) { return static_cast<WORD>(value); }
constexpr WORD HIWORD(ULONG_PTR value) { return static_cast<WORD>(value >> 16); }
constexpr DWORD MAKELONG(WORD low, WORD high) { return low | static_cast<DWORD>(high) << 16; }
constexpr LPARAM MAKELPARAM(WORD low, WORD high) {
  return static_cast<LPARAM>(MAKELONG(low, high));
}
constexpr COLORREF RGB(int red, int green, int blue) {
  return static_cast<COLORREF>((red & 255) | (green & 255) << 8 | (blue & 255) << 16);
}

// A resource's, class's or cursor's number where a name is expected.
inline LPCWSTR MAKEINTRESOURCEW(WORD number) {
  return reinterpret_cast<LPCWSTR>(static_cast<ULONG_PTR>(number));
}
inline LPCSTR MAKEINTRESOURCEA(WORD number) {
  return reinterpret_cast<LPCSTR>(static_cast<ULONG_PTR>(number));
}
inline bool IS_INTRESOURCE(const void* name) { return reinterpret_cast<ULONG_PTR>(name) < 0x10000; }
