// Programs and libraries, and the resources that they carry.
//
// embed_resources() of cmake/Resources.cmake puts a folder's files into a library or program; they
// are here from before its static objects are made until after they are gone.
#pragma once

#include <span>

#include "platform/Types.h"

using FARPROC = void (*)();

// ---- Modules ------------------------------------------------------------------------------------

// Null is the program itself. Names of other modules are compared without their folder.
HMODULE GetModuleHandleW(LPCWSTR name);

// Answers the length; a buffer that is too small is filled and ended, and its size is the answer.
DWORD GetModuleFileNameW(HMODULE module, LPWSTR path, DWORD size);
DWORD GetModuleFileNameA(HMODULE module, LPSTR path, DWORD size);

// A library by its full path, or one of the system's own by its name. Each success wants its
// FreeLibrary; the last one really unloads.
HMODULE LoadLibraryW(LPCWSTR path);
BOOL FreeLibrary(HMODULE module);
FARPROC GetProcAddress(HMODULE module, LPCSTR name);

// ---- Resources ----------------------------------------------------------------------------------

// Types and names are texts in any case, or numbers made by MAKEINTRESOURCE. Enumeration gives the
// texts first, in order, then the numbers; the callback ends it by answering FALSE.
HRSRC FindResourceW(HMODULE module, LPCWSTR name, LPCWSTR type);
HRSRC FindResourceA(HMODULE module, LPCSTR name, LPCSTR type);
DWORD SizeofResource(HMODULE module, HRSRC resource);
HGLOBAL LoadResource(HMODULE module, HRSRC resource);
void* LockResource(HGLOBAL data);  // read-only memory
BOOL FreeResource(HGLOBAL data);   // FALSE is success: nothing was left to free

using ENUMRESNAMEPROCA = BOOL (*)(HMODULE module, LPCSTR type, LPSTR name, LONG_PTR parameter);
BOOL EnumResourceNamesA(HMODULE module, LPCSTR type, ENUMRESNAMEPROCA callback, LONG_PTR parameter);

// Types with a number of their own, as resource folders name them.
inline constexpr WORD kCursorResource = 1;
inline constexpr WORD kBitmapResource = 2;
inline constexpr WORD kIconResource = 3;
inline constexpr WORD kCursorGroupResource = 12;
inline constexpr WORD kIconGroupResource = 14;
inline constexpr WORD kManifestResource = 24;

// ---- Activation contexts ------------------------------------------------------------------------

inline constexpr DWORD ACTCTX_FLAG_RESOURCE_NAME_VALID = 0x08;
inline constexpr DWORD ACTCTX_FLAG_HMODULE_VALID = 0x80;

struct ACTCTXW {
  ULONG cbSize;
  DWORD dwFlags;
  LPCWSTR lpSource;
  WORD wProcessorArchitecture;
  LANGID wLangId;
  LPCWSTR lpAssemblyDirectory;
  LPCWSTR lpResourceName;  // of the manifest
  LPCWSTR lpApplicationName;
  HMODULE hModule;
};

// Made from a manifest in a module's resources; INVALID_HANDLE_VALUE when that has none. There is
// one set of controls here, so an active context changes nothing: its order is kept, no more.
HANDLE CreateActCtxW(const ACTCTXW* description);
BOOL ActivateActCtx(HANDLE context, ULONG_PTR* cookie);
BOOL DeactivateActCtx(DWORD flags, ULONG_PTR cookie);  // the one activated last
void ReleaseActCtx(HANDLE context);

namespace Platform {

// The module that holds a function or static object: a library finds itself by one of its own.
HMODULE ModuleOf(const void* address);

// Functions that a library of the system offers to LoadLibraryW and GetProcAddress. Static objects
// register them; both texts and the table stay in place.
struct SystemFunction {
  const char* name;
  FARPROC address;
};
struct SystemLibrary {
  SystemLibrary(LPCWSTR name, std::span<const SystemFunction> functions);
};

// Written by embed_resources().
struct EmbeddedResource {
  const char* type;
  const char* name;
  const unsigned char* begin;
  const unsigned char* end;
};
void AddResources(const EmbeddedResource* resources, std::size_t count);
void RemoveResources(const EmbeddedResource* resources);

}  // namespace Platform
