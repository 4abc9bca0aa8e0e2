/*
 * Keeps the list of window classes and finds them by name or atom. A lookup by a non-null name
 * first has the built-in control classes registered, and RegisterClassW checks for duplicates
 * through that lookup, so a program cannot take a built-in name first. Classes are held by
 * pointer, so a found one keeps its address until it is unregistered or the list is reset.
 */
#include "platform/windows/WindowClasses.h"

#include <algorithm>
#include <utility>

#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

namespace Platform {
namespace {

struct Classes {
  std::vector<std::unique_ptr<WindowClass>> all;
  ATOM lastNumber = 0xC000;
  bool haveSystem = false;
};

Classes& TheClasses() {
  static Classes& classes = *new Classes;
  return classes;
}

void RegisterSystemClasses() {
  // The flag is set before the registrations run, so a nested lookup from one of them returns here
  // at once instead of recursing.
  if (std::exchange(TheClasses().haveSystem, true)) return;
  RegisterContainerClass();
  RegisterButtonClasses();
  RegisterScrollBarClass();
  RegisterEditClass();
  RegisterComboBoxClass();
  RegisterTipClass();
}

}  // namespace

WindowClass* FindClass(LPCWSTR name) {
  if (!name) return nullptr;
  RegisterSystemClasses();
  for (const auto& windowClass : TheClasses().all) {
    // An atom travels in the pointer value itself and must not be read as a string.
    const bool same = IS_INTRESOURCE(name)
                          ? windowClass->atom == reinterpret_cast<std::uintptr_t>(name)
                          : SameName(windowClass->name, name);
    if (same) return windowClass.get();
  }
  return nullptr;
}

void ResetClasses() { TheClasses() = {}; }

}  // namespace Platform

using namespace Platform;

ATOM RegisterClassW(const WNDCLASSW* info) {
  if (!info || !info->lpfnWndProc || !info->lpszClassName || IS_INTRESOURCE(info->lpszClassName)) {
    return Fail<ATOM>(ERROR_INVALID_PARAMETER);
  }
  if (FindClass(info->lpszClassName)) return Fail<ATOM>(ERROR_CLASS_ALREADY_EXISTS);
  Classes& classes = TheClasses();
  auto made = std::make_unique<WindowClass>();
  made->name = info->lpszClassName;
  made->info = *info;
  // The caller's string may not outlive the call, so the stored info points at the class's own
  // copy.
  made->info.lpszClassName = made->name.c_str();
  made->atom = ++classes.lastNumber;
  return classes.all.emplace_back(std::move(made))->atom;
}

BOOL UnregisterClassW(LPCWSTR name, HINSTANCE) {
  const WindowClass* found = FindClass(name);
  if (!found) return Fail(ERROR_CLASS_DOES_NOT_EXIST);
  // Windows keep a plain pointer to their class, so it has to outlive them.
  if (found->windows > 0) return Fail(ERROR_CLASS_HAS_WINDOWS);
  std::erase_if(TheClasses().all, [found](const auto& known) { return known.get() == found; });
  return TRUE;
}

int GetClassNameW(HWND handle, LPWSTR buffer, int capacity) {
  const Window* window = FindWindowOf(handle);
  if (!window || !window->windowClass || !buffer || capacity <= 0) return 0;
  // Cuts to capacity - 1 units: "BUTTON" with capacity 4 gives "BUT" and returns 3.
  const std::size_t length =
      window->windowClass->name.copy(buffer, static_cast<size_t>(capacity - 1));
  buffer[length] = 0;
  return static_cast<int>(length);
}

int GetClassNameA(HWND handle, LPSTR buffer, int capacity) {
  if (!buffer || capacity <= 0) return 0;
  std::u16string name(static_cast<std::size_t>(capacity), u'\0');
  const int length = GetClassNameW(handle, name.data(), capacity);
  std::ranges::transform(name.substr(0, static_cast<std::size_t>(length)), buffer,
                         [](char16_t unit) { return unit < 0x80 ? static_cast<char>(unit) : '?'; });
  buffer[length] = 0;
  return length;
}

BOOL InitCommonControlsEx(const INITCOMMONCONTROLSEX* which) {
  return which && which->dwSize == sizeof(INITCOMMONCONTROLSEX) ? TRUE
                                                                : Fail(ERROR_INVALID_PARAMETER);
}
