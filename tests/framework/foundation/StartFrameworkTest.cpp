#include <dlfcn.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <filesystem>

#include "framework/foundation/StandardIDs.h"
#include "framework/foundation/StartFramework.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

// The sanitizer counts no bytes here; it looks for leaks when the program ends.
std::size_t GetBytesInUse() {
  const auto info = mallinfo2();
  return info.uordblks + info.hblkhd;
}

TEST(StartFramework, GivesNamesTheirKindAndRange) {
  StartFramework();
  StartFramework();
  // By their names alone, as a layout mentions them.
  EXPECT_EQ(CObjID("vantor/command/undo").GetValue(), kCommandUndo.GetValue());
  EXPECT_GE(kCommandUndo.GetValue(), 32768u);
  EXPECT_LT(kCommandUndo.GetValue(), 65536u);
  EXPECT_GE(CObjID("next").GetValue(), kTabPane.GetValue() + 100);
  EXPECT_EQ(kAlertSave, kAlertOk);
}

TEST(StartFramework, ALibraryComesAndGoesWithoutATrace) {
  const std::u16string path = Platform::FromLinuxPath(FOUNDATION_LIBRARY);
  const std::filesystem::path temporary =
      Platform::ToLinuxPath(u"C:\\Users\\User\\AppData\\Local\\Temp\\");
  std::size_t bytes = 0;
  for (int i = 0; i < 100; ++i) {
    const HMODULE library = LoadLibraryW(path.c_str());
    ASSERT_NE(library, nullptr);
    const auto run = reinterpret_cast<bool (*)()>(GetProcAddress(library, "RunFoundation"));
    ASSERT_TRUE(run);
    if (i % 2) {
      ASSERT_TRUE(run() && run());
    }
    ASSERT_TRUE(FreeLibrary(library));
    ASSERT_EQ(dlopen(FOUNDATION_LIBRARY, RTLD_NOW | RTLD_NOLOAD), nullptr);
    if (i == 9) bytes = GetBytesInUse();  // the system's own caches are full by now
  }
  // Reused blocks can be a little larger than before; the smallest takes 32 bytes.
  EXPECT_LT(GetBytesInUse(), bytes + 90 * 32);
  EXPECT_TRUE(std::filesystem::is_empty(temporary));
}

}  // namespace
}  // namespace Vantor
