/*
 * Tests cutting Windows paths into parts and climbing from a path to its root. Both work on the
 * text alone, so none of these paths has to exist.
 */
#include <gtest/gtest.h>

#include "framework/foundation/Path.h"

namespace Vantor {
namespace {

TEST(Path, IsCutIntoFourParts) {
  // The extension starts at the last dot of the name, but not at a leading one, so ".profile" has
  // none. A share counts as a volume only with a backslash after it.
  const struct {
    std::u16string path, volume, directory, name, extension;
  } cases[] = {
      {u"E:\\dir\\file.txt", u"E:\\", u"dir\\", u"file", u".txt"},
      {u"\\\\srv\\share\\a\\b.c", u"\\\\srv\\share\\", u"a\\", u"b", u".c"},
      {u"\\\\srv\\share", u"", u"\\\\srv\\", u"share", u""},
      {u"E:file", u"E:", u"", u"file", u""},
      {u"dir.d\\file", u"", u"dir.d\\", u"file", u""},
      {u"\\a\\archive.tar.gz", u"", u"\\a\\", u"archive.tar", u".gz"},
      {u".profile", u"", u"", u".profile", u""},
      {u"E:\\", u"E:\\", u"", u"", u""},
      {u"", u"", u"", u"", u""},
  };
  for (const auto& [path, volume, directory, name, extension] : cases) {
    const PathParts parts = SplitPath(path);
    EXPECT_EQ(parts.volume, volume);
    EXPECT_EQ(parts.directory, directory);
    EXPECT_EQ(parts.name, name);
    EXPECT_EQ(parts.extension, extension);
    EXPECT_EQ(parts.GetFullName(), name + extension);
  }
}

TEST(Path, ParentsLeadToTheRoot) {
  const struct {
    std::u16string path, parent;
    std::uint32_t depth;
  } cases[] = {
      {u"E:\\a", u"E:\\", 1},
      {u"E:\\a\\b\\", u"E:\\a\\", 2},
      {u"E:\\a\\b\\file.txt", u"E:\\a\\b\\", 3},
      {u"\\\\srv\\share\\a", u"\\\\srv\\share\\", 1},
      {u"a\\b", u"a\\", 2},
      {u"file", u"", 1},
  };
  for (const auto& [path, parent, depth] : cases) {
    std::u16string found;
    EXPECT_TRUE(GetParentPath(path, &found));
    EXPECT_EQ(found, parent);
    // Asked for 99 levels, it stops at the root and returns the steps taken: 3 for
    // "E:\a\b\file.txt". It leaves the root in found.
    EXPECT_EQ(GetAncestorPath(path, 99, found), depth);
    // A root has no parent, and the result may be null when only the answer matters.
    EXPECT_FALSE(GetParentPath(found, nullptr));
  }
}

}  // namespace
}  // namespace Vantor
