/*
 * Checks how the platform layer serves resources, shared libraries and activation contexts through
 * the Windows calls. The resource tests look into the running program itself, by handle or by
 * null, and turn what they find into strings that can be compared. The library test loads a real
 * shared object through LoadLibraryW and asks dlopen, as an independent witness, whether it is
 * there. Libraries of the platform's own are known by name once a table of functions has been
 * registered for them.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "platform/Kernel.h"

namespace {

// The length comes from SizeofResource and not from a terminator, so a resource may hold zero
// bytes and need not end in one.
std::string Read(HMODULE module, HRSRC resource) {
  const HGLOBAL data = LoadResource(module, resource);
  return {static_cast<const char*>(LockResource(data)), SizeofResource(module, resource)};
}

TEST(Modules, ResourcesAreFoundByTypeAndNameOrNumber) {
  const HMODULE program = GetModuleHandleW(nullptr);
  // Case doesn't matter for types and names: "ixaf" finds here what "IXAf" finds below.
  EXPECT_EQ(Read(program, FindResourceA(program, "MAIN", "ixaf")), "view main { }\n");
  EXPECT_EQ(Read(program, FindResourceW(program, MAKEINTRESOURCEW(10), u"IXAf")), "ten");
  // A resource without content still differs from a missing one: it has a handle and data, and
  // only its size is 0.
  const HRSRC empty = FindResourceW(nullptr, u"Empty", u"IXAf");
  ASSERT_NE(empty, nullptr);
  EXPECT_EQ(SizeofResource(nullptr, empty), 0u);
  EXPECT_NE(LoadResource(nullptr, empty), nullptr);

  EXPECT_EQ(FindResourceA(program, "other", "IXAf"), nullptr);
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_NAME_NOT_FOUND);
  EXPECT_EQ(FindResourceA(program, "main", "none"), nullptr);
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_TYPE_NOT_FOUND);
}

// The vector travels through the LONG_PTR. Returning false on the fifth name stops the
// enumeration.
BOOL Collect(HMODULE, LPCSTR, LPSTR name, LONG_PTR result) {
  auto& names = *reinterpret_cast<std::vector<std::string>*>(result);
  // A numbered resource arrives as a small integer in place of a pointer, so 9 has to become "9"
  // and must not be read as an address.
  names.push_back(IS_INTRESOURCE(name) ? std::to_string(reinterpret_cast<ULONG_PTR>(name)) : name);
  return names.size() < 5;
}

TEST(Modules, EnumerationIsInOrderAndCanBeStopped) {
  std::vector<std::string> names;
  EXPECT_TRUE(EnumResourceNamesA(nullptr, "IXAf", Collect, reinterpret_cast<LONG_PTR>(&names)) ==
              FALSE);
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_ENUM_USER_STOP);
  // Named resources come first, in alphabetical order, then the numbered ones by value: as text,
  // "10" would stand before "9".
  EXPECT_EQ(names, (std::vector<std::string>{"EMPTY", "MAIN", "ZEBRA", "9", "10"}));

  // Collect counts what is already in the vector. With five old names left in it, it would stop at
  // the first new one.
  names.clear();
  EXPECT_TRUE(EnumResourceNamesA(nullptr, "YStr", Collect, reinterpret_cast<LONG_PTR>(&names)));
  EXPECT_EQ(names, std::vector<std::string>{"1"});
  EXPECT_FALSE(EnumResourceNamesA(nullptr, "none", Collect, reinterpret_cast<LONG_PTR>(&names)));
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_TYPE_NOT_FOUND);
}

bool IsLoaded() {
  // RTLD_NOLOAD only gives a handle if the library is already there, but that handle counts as a
  // reference. Without the dlclose, asking would keep the library loaded.
  void* library = dlopen(SAMPLE_MODULE, RTLD_NOW | RTLD_NOLOAD);
  return library && dlclose(library) == 0;
}

TEST(Modules, ALibraryReallyComesAndGoes) {
  const std::u16string path = Platform::FromLinuxPath(SAMPLE_MODULE);
  int farewells = 0;
  for (int i = 0; i < 100; ++i) {
    const HMODULE library = LoadLibraryW(path.c_str());
    ASSERT_NE(library, nullptr);
    EXPECT_NE(library, GetModuleHandleW(nullptr));
    // Loading again gives the same handle and one more reference, which is why two calls of
    // FreeLibrary follow below.
    EXPECT_EQ(LoadLibraryW(path.c_str()), library);
    EXPECT_EQ(Read(library, FindResourceA(library, MAKEINTRESOURCEA(1), "YStr")), "text");

    const auto entry = reinterpret_cast<int (*)(int*)>(GetProcAddress(library, "SampleEntry"));
    const auto own = reinterpret_cast<HMODULE (*)()>(GetProcAddress(library, "SampleModule"));
    ASSERT_TRUE(entry && own);
    // Only through this pointer can farewells change, and the check below wants one more for each
    // round: 1 after the first, 100 after the last.
    EXPECT_EQ(entry(&farewells), 1);
    EXPECT_EQ(own(), library);
    EXPECT_EQ(GetProcAddress(library, "Remove"), nullptr);
    char16_t name[MAX_PATH];
    EXPECT_EQ(GetModuleFileNameW(library, name, MAX_PATH), path.size());
    char start[4];  // room for the drive alone
    // Three characters and the terminator fill the buffer. A path that was cut short is reported
    // by returning the full size of 4, not the length 3.
    EXPECT_EQ(GetModuleFileNameA(library, start, 4), 4u);
    EXPECT_EQ(std::string(start), Platform::ToUtf8(path.substr(0, 3)));
    EXPECT_EQ(name, path);

    EXPECT_TRUE(FreeLibrary(library));
    EXPECT_TRUE(IsLoaded());
    EXPECT_TRUE(FreeLibrary(library));
    ASSERT_FALSE(IsLoaded());
    ASSERT_EQ(farewells, i + 1);
    EXPECT_FALSE(FreeLibrary(library));
  }
}

TEST(Modules, OnlyTheSystemsOwnLibrariesLoadByName) {
  EXPECT_EQ(LoadLibraryW(u"UxTheme.dll"), nullptr);
  EXPECT_EQ(GetLastError(), ERROR_MOD_NOT_FOUND);

  static const Platform::SystemFunction functions[] = {
      {"Answer", reinterpret_cast<FARPROC>(&GetTickCount)}};
  // Constructing the object makes the name known to LoadLibraryW, in either case of letters. Both
  // statics live until the program ends, so neither the table nor the library goes away under a
  // module handle.
  static const Platform::SystemLibrary library(u"test32.dll", functions);
  const HMODULE module = LoadLibraryW(u"TEST32.dll");
  ASSERT_NE(module, nullptr);
  EXPECT_EQ(GetProcAddress(module, "Answer"), functions[0].address);
  EXPECT_EQ(GetProcAddress(module, "Question"), nullptr);
  EXPECT_EQ(GetLastError(), ERROR_PROC_NOT_FOUND);
  EXPECT_TRUE(FreeLibrary(module));
}

TEST(Modules, ActivationContextsNeedAManifestAndKeepTheirOrder) {
  ACTCTXW description{.cbSize = sizeof(ACTCTXW),
                      .dwFlags = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID,
                      .lpSource = nullptr,
                      .wProcessorArchitecture = 0,
                      .wLangId = 0,
                      .lpAssemblyDirectory = nullptr,
                      .lpResourceName = MAKEINTRESOURCEW(3),
                      .lpApplicationName = nullptr,
                      .hModule = GetModuleHandleW(nullptr)};
  EXPECT_EQ(CreateActCtxW(&description), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_RESOURCE_NAME_NOT_FOUND);
  // Nothing but the number changes, from 3 to 2, so the failure above was due to the resource and
  // not to the flags or the module.
  description.lpResourceName = MAKEINTRESOURCEW(2);
  const HANDLE context = CreateActCtxW(&description);
  ASSERT_NE(context, INVALID_HANDLE_VALUE);
  ULONG_PTR outer, inner;
  ASSERT_TRUE(ActivateActCtx(context, &outer) && ActivateActCtx(context, &inner));
  // Activations end in the reverse order of their start. The refused call must leave both in
  // place, or the next line could not end them.
  EXPECT_FALSE(DeactivateActCtx(0, outer));
  EXPECT_TRUE(DeactivateActCtx(0, inner) && DeactivateActCtx(0, outer));
  ReleaseActCtx(context);
  EXPECT_FALSE(ActivateActCtx(context, &outer));
}

}  // namespace
