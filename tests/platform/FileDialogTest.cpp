#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

#include "platform/FileDialog.h"
#include "platform/Files.h"
#include "platform/Text.h"
#include "platform/Windows.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

class FileDialogTest : public testing::Test {
 protected:
  FileDialogTest() {
    std::filesystem::create_directories(folder_ / "models");
    for (const char* name : {"house.3ds", "notes.txt"}) std::ofstream(folder_ / name) << name;
  }
  ~FileDialogTest() override { std::filesystem::remove_all(folder_); }

  // The chosen path from the folder on; empty when there is none.
  std::string Ask(const std::string& script, DWORD size = 4096) {
    const ScriptedDesktop desktop(script);
    const std::u16string start = Platform::FromLinuxPath(folder_.string());
    std::u16string path = u"untitled";
    path.resize(4096);
    OPENFILENAMEW dialog{};
    dialog.lStructSize = sizeof dialog;
    dialog.lpstrFilter = u"3ds (.3ds)\0*.3ds\0";
    dialog.lpstrFile = path.data();
    dialog.nMaxFile = size;
    dialog.lpstrInitialDir = start.c_str();
    dialog.lpstrTitle = u"Export";
    dialog.Flags = OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST;
    dialog.lpstrDefExt = u"3ds";
    if (!GetSaveFileNameW(&dialog)) return {};
    path = path.c_str();
    EXPECT_EQ(path[dialog.nFileOffset - 1u], u'\\');
    EXPECT_EQ(path[dialog.nFileExtension - 1u], u'.');
    return Platform::ToUtf8(path.substr(start.size() + 1));
  }

  const std::filesystem::path folder_ =
      std::filesystem::temp_directory_path() / ("dialog-" + std::to_string(getpid()));
};

TEST_F(FileDialogTest, GivesTheNameThatWasChosen) {
  const std::string folder = folder_.string();
  const struct {
    std::string script;
    std::string path;
  } cases[] = {
      {"key Enter", "untitled.3ds"},
      {"type new\nkey Enter", "new.3ds"},
      {"key Home\ntype my-\nkey End\nkey Backspace\nkey Enter", "my-untitle.3ds"},
      // The name is edited like every text.
      {"key End\nkey Ctrl+A\ntype new\nkey Enter", "new.3ds"},
      {"key End\nkey Shift+Home\ntype new\nkey Enter", "new.3ds"},
      {"key Ctrl+C\nkey End\nkey Ctrl+V\nkey Enter", "untitleduntitled.3ds"},
      {"key Ctrl+Backspace\ntype new\nkey Enter", "new.3ds"},
      {"key Tab\nkey Tab\nkey Enter", ""},
      {"key Tab\nkey Space", "untitled.3ds"},
      {"key Tab\nkey Shift+Tab\ntype new\nkey Enter", "new.3ds"},
      {"type plan.v2\nkey Enter", "plan.v2.3ds"},
      {"type PLAN.3DS\nkey Enter", "PLAN.3DS"},
      {"key Escape", ""},
      {"wait 1", ""},  // closed at the end of the script
      // Into the folder and out again by typing, then in by the list
      {"type models\nkey Enter\ntype a\nkey Enter", "models\\a.3ds"},
      {"type models\nkey Enter\nkey End\ntype a\nkey Enter", "models\\untitleda.3ds"},
      {"type models\nkey Enter\ntype ..\nkey Enter\ntype a\nkey Enter", "a.3ds"},
      {"key Down\nkey Down\nkey Enter\ntype a\nkey Enter", "models\\a.3ds"},
      // An existing file is replaced only after a yes, and with its extension in place
      {"type house\nkey Enter\nanswer Yes", "house.3ds"},
      {"type house\nkey Enter\nkey Enter\ntype shed\nkey Enter", "shed.3ds"},
      {"type house\nkey Enter\nkey Escape\ntype shed\nkey Enter", "shed.3ds"},
      {"answer " + folder + "/house\nanswer No\nanswer " + folder + "/models/shed",
       "models\\shed.3ds"},
      {"answer " + folder + "/notes.txt", "notes.txt.3ds"},
      // What cannot be is said, and the dialog stays
      {"type no\\such\nkey Enter\nanswer OK\ntype a\nkey Enter", "a.3ds"},
  };
  for (const auto& [script, path] : cases) EXPECT_EQ(Ask(script), path) << script;
  EXPECT_EQ(Ask("key Enter", 10), "");  // no room for the path
}

TEST_F(FileDialogTest, ListensToTheMouse) {
  EXPECT_EQ(Ask("key Right" + DesktopShot("platform/save-dialog") +
                "window \"Export\"\ndoubleclick 60 65\ntype a\n"
                "click 300 295"),
            "models\\a.3ds");
  EXPECT_EQ(Ask("window \"Export\"\ndoubleclick 100 240\ntype new\nclick 300 295"), "new.3ds");
  EXPECT_EQ(Ask("window \"Export\"\nclick 390 295"), "");
  // The name goes along into other folders; the path that was typed with it does not.
  const std::string open = "\nwindow \"Export\"\ndoubleclick 60 65\nclick 300 295";
  EXPECT_EQ(Ask(open.substr(1)), "models\\untitled.3ds");
  EXPECT_EQ(Ask("type " + folder_.string() + "/new" + open), "models\\new.3ds");
}

TEST_F(FileDialogTest, ScrollsThroughALongList) {
  for (int i = 10; i < 45; ++i) std::ofstream(folder_ / ("part" + std::to_string(i) + ".3ds"));
  // A click below the bar's thumb goes a page further, past "..", "models" and "house.3ds".
  EXPECT_EQ(Ask("window \"Export\"\nclick 416 180\nclick 60 45" +
                DesktopShot("platform/save-dialog-long") + "key Enter\nanswer Yes"),
            "part17.3ds");
  // A folder with few entries has none: the click chooses the entry in its place.
  EXPECT_EQ(Ask("window \"Export\"\ntype models\nkey Enter\ndoubleclick 416 45\ntype a\nkey Enter"),
            "a.3ds");
}

TEST(FileDialogDeathTest, RefusesAnswersThatItCannotUse) {
  const auto ask = [] {
    const ScriptedDesktop desktop("answer /no/such/folder/file");
    char16_t path[99] = u"";
    OPENFILENAMEW dialog{};
    dialog.lStructSize = sizeof dialog;
    dialog.lpstrFile = path;
    dialog.nMaxFile = 99;
    dialog.Flags = OFN_PATHMUSTEXIST;
    GetSaveFileNameW(&dialog);
  };
  EXPECT_EXIT(ask(), testing::ExitedWithCode(2),
              ":1: the file dialog \"Save As\" refuses .*: The folder does not exist.");
}

TEST(FileDialog, GoesWhenTheProgramFailsMeanwhile) {
  const ScriptedDesktop desktop("wait 100");
  char16_t path[99] = u"";
  OPENFILENAMEW dialog{};
  dialog.lStructSize = sizeof dialog;
  dialog.lpstrFile = path;
  dialog.nMaxFile = 99;
  SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR timer, DWORD) {
    KillTimer(nullptr, timer);
    throw std::runtime_error("failed");
  });
  EXPECT_THROW(GetSaveFileNameW(&dialog), std::runtime_error);
  EXPECT_TRUE(Platform::VisibleWindows().empty());
}

}  // namespace
