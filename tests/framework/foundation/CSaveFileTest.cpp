/*
 * Checks the filter text that the save dialog builds from its file kinds, and the folder and name
 * that Ask returns. A kind pairs a display name with type codes, which turn into extension
 * patterns. ScriptedDesktop plays the user with key presses or a typed path, so the dialog runs
 * unattended.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CFile.h"
#include "framework/foundation/CSaveFile.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/NumberText.h"
#include "tests/framework/foundation/TestFolder.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

constexpr std::uint32_t k3ds = 0x33647320;  // "3ds "

TEST(CSaveFile, DescribesItsKindsToTheSystem) {
  CSaveFile dialog(nullptr);
  EXPECT_EQ(dialog.BuildFilter(), std::u16string(2, u'\0'));
  // Kinds without a type code or without a name are left out, so the filter stays that of an empty
  // list.
  dialog.AddFileKind(FileKind::Create("Nothing", 0));
  dialog.AddFileKind(FileKind::Create("", k3ds));
  EXPECT_EQ(dialog.BuildFilter(), std::u16string(2, u'\0'));
  dialog.AddFileKind(FileKind::Create("$$$/Test/3ds=3ds (.3ds)", k3ds));
  // The zero byte that fills up the first code is left out of the pattern, just like the space in
  // k3ds: the result is "*.png".
  FileKind pictures{"Pictures", {0x706E6700, 0x6A706567}};
  dialog.AddFileKind(std::make_shared<FileKind>(pictures));
  constexpr char16_t kFilter[] = u"3ds (.3ds)\0*.3ds\0Pictures\0*.png;*.jpeg\0";
  // The size includes the literal's own terminator. Together with the written one it makes the two
  // NULs that end the list.
  EXPECT_EQ(dialog.BuildFilter(), std::u16string(kFilter, std::size(kFilter)));
  const FileKind named{"Caf\u00E9", {k3ds}};
  dialog.ClearFileKinds();
  dialog.AddFileKind(std::make_shared<FileKind>(named));
  std::string expected;
  CString("Caf\u00E9").GetMultiByte(expected, GetSystemCodePage());
  // The length is given because the text holds NULs: one before the pattern, six characters of
  // which come next to last, then two at the end.
  EXPECT_EQ(dialog.BuildFilterA(), expected + std::string("\0*.3ds\0\0", 8));
  CService::DestroyAll();
}

TEST(CSaveFile, AnswersWithFolderAndName) {
  const TestFolder folder;
  const auto ask = [&](const std::string& script, CDirectory& chosen, CString& name) {
    const ScriptedDesktop desktop(script);
    CSaveFile dialog(nullptr);
    dialog.AddFileKind(FileKind::Create("3ds (.3ds)", k3ds));
    dialog.SetTitle("Export 3ds");
    dialog.SetFolder(folder.Get());
    return dialog.Ask(chosen, name);
  };
  CDirectory chosen;
  CString name = "Untitled.3ds";
  // Cancelling leaves both the folder and the proposed name untouched.
  EXPECT_FALSE(ask("key Escape", chosen, name));
  EXPECT_EQ(name, CString("Untitled.3ds"));
  EXPECT_TRUE(chosen.GetWidePath().empty());

  EXPECT_TRUE(ask("key Enter", chosen, name));
  EXPECT_EQ(name, CString("Untitled.3ds"));
  EXPECT_EQ(chosen.GetWidePath(), folder.Get().GetWidePath());

  const CDirectory sub(folder.Get(), "sub", true);
  EXPECT_TRUE(ask("answer " + (folder.GetLinuxPath() / "sub/house").string(), chosen, name));
  // The typed name has no extension and gets that of the file kind. The folder comes from the
  // typed path, not from SetFolder.
  EXPECT_EQ(name, CString("house.3ds"));
  EXPECT_EQ(chosen.GetWidePath(), sub.GetWidePath());
  CService::DestroyAll();
}

}  // namespace
}  // namespace Vantor
