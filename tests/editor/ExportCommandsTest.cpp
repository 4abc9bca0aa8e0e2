// The exports as the user calls them, into real folders.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <set>

#include "EditorSession.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/tools/SurfacesModeManager.h"
#include "platform/Files.h"
#include "platform/Text.h"

namespace Project {
namespace {

// Each test gets one plane in the document and a folder that is made before it and removed after
// it, so a comparison with GetFiles covers whatever an export left behind. The host is declared
// before the session that is built on it, so it also outlives it.
class ExportCommands : public testing::Test {
 protected:
  ExportCommands() {
    std::filesystem::create_directories(folder_);
    // A double click on the tool makes the plane that the exports need. It is one step in the
    // history, which tests take back to get a document without it.
    host_.document.GetData().NotifyToolDoubleClick(Calvora::ToolID::kCreatePlane);
    session_.notices.clear();
  }
  ~ExportCommands() override { std::filesystem::remove_all(folder_); }

  // The path goes in front of the other answers because the file dialog takes the first one. Where
  // a notice comes before that dialog, call PressExport3DS with the whole row instead.
  void Export3DS(const std::string& path, std::deque<std::u16string> answers = {}) {
    answers.push_front(Platform::ToUtf16(path));
    PressExport3DS(std::move(answers));
  }
  // The answers have to be in place before the keys are pressed. Old notices are dropped, so Said
  // judges this export alone.
  void PressExport3DS(std::deque<std::u16string> answers) {
    session_.answers = std::move(answers);
    session_.notices.clear();
    session_.Hold(VK_CONTROL);
    session_.Hold(VK_SHIFT);
    session_.Key('E');
    session_.Let(VK_SHIFT);
    session_.Let(VK_CONTROL);
  }
  std::string At(const std::string& name) const { return folder_ / name; }
  std::set<std::string> GetFiles() const {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
      names.insert(entry.path().filename());
    }
    return names;
  }
  std::string Read(const std::string& name) const {
    std::ifstream file(At(name), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  // True for exactly one notice, so a message that is shown twice fails just like a wrong one.
  bool Said(const char* text) const {
    return session_.notices.size() == 1 &&
           Platform::ToUtf8(session_.notices.front()).find(text) != std::string::npos;
  }

  // The process number keeps test programs that run at the same time out of each other's folders.
  const std::filesystem::path folder_ =
      std::filesystem::temp_directory_path() / ("export-" + std::to_string(getpid()));
  TestHost host_{{200, 160}};
  EditorSession session_{host_};
};

TEST_F(ExportCommands, WriteAllFilesAndAskBeforeTheyReplaceOthers) {
  const std::set<std::string> all{"house.3ds", "house.qde", "house0.png"};
  Export3DS(At("house"));
  EXPECT_EQ(GetFiles(), all);
  EXPECT_TRUE(session_.notices.empty());

  // With the chosen file gone, a look at that path alone would find nothing to replace. The
  // question has to come from the files written beside it.
  std::filesystem::remove(At("house.3ds"));
  std::ofstream(At("house0.png")) << "my own";
  Export3DS(At("house.3ds"), {u"Cancel"});
  EXPECT_TRUE(Said("house0.png"));
  EXPECT_EQ(Read("house0.png"), "my own");
  EXPECT_FALSE(GetFiles().contains("house.3ds"));
  Export3DS(At("house.3ds"), {u"OK"});
  EXPECT_EQ(GetFiles(), all);
  // A PNG file starts with a byte that is no letter, followed by these three, so the user's text
  // has really been replaced.
  EXPECT_EQ(Read("house0.png").substr(1, 3), "PNG");
}

TEST_F(ExportCommands, NeedPlanes) {
  host_.document.GetData().GetUndoer().Undo();
  Export3DS(At("house"));
  EXPECT_EQ(GetFiles(), std::set<std::string>{});
}

TEST_F(ExportCommands, TellWhatHasNoPlaceInTheScene) {
  // No camera sees a wall like that.
  host_.document.GetData().GetSurfacesModeManager()->CreateSurface(
      Calvora::MakeSurfaceBoxFromCorners({-270, -205}, {290, -110}, {290, 175}, {-280, 270}));
  // The notice about the wall comes before the file dialog, so its OK stands ahead of the path.
  // The other plane is still exported.
  PressExport3DS({u"OK", Platform::ToUtf16(At("house"))});
  EXPECT_TRUE(Said("1 of 2"));
  EXPECT_EQ(GetFiles(), (std::set<std::string>{"house.3ds", "house.qde", "house0.png"}));

  // The first Undo takes back the wall and the second the constructor's plane. The wall made next
  // is then the only plane, hence "1 of 1" below.
  host_.document.GetData().GetUndoer().Undo();
  host_.document.GetData().GetUndoer().Undo();
  // Left over from the first export, this file would hide whether the second one wrote anything.
  std::filesystem::remove(At("house.3ds"));
  host_.document.GetData().GetSurfacesModeManager()->CreateSurface(
      Calvora::MakeSurfaceBoxFromCorners({-270, -205}, {290, -110}, {290, 175}, {-280, 270}));
  PressExport3DS({u"OK", Platform::ToUtf16(At("house"))});
  EXPECT_TRUE(Said("1 of 1"));
  EXPECT_FALSE(GetFiles().contains("house.3ds"));
}

TEST_F(ExportCommands, SayOnceWhatWentWrong) {
  // The first texture is small and can be written.
  host_.document.GetData().GetSurfacesModeManager()->CreateSurface(
      Calvora::MakeSurfaceBoxFromCorners({50, 50}, {70, 50}, {70, 70}, {50, 70}));
  std::filesystem::create_directory(At("house1.png"));  // where the second one shall go
  Export3DS(At("house"));
  EXPECT_TRUE(Said("denied")) << session_.notices.size();
  // Only the obstacle itself is removed here. An empty folder afterwards means that the export has
  // cleared away what it wrote before it failed.
  std::filesystem::remove(At("house1.png"));
  EXPECT_EQ(GetFiles(), std::set<std::string>{});

  // As on a disk without space, some way into it.
  std::signal(SIGXFSZ, SIG_IGN);
  // Writing past the limit normally ends the process with SIGXFSZ. With the signal ignored, the
  // write fails instead with the system's "File too large".
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  rlimit small = before;
  // Only the soft limit is lowered. The hard one stays, so the process may raise the soft one
  // again without special rights.
  small.rlim_cur = 10000;
  setrlimit(RLIMIT_FSIZE, &small);
  Export3DS(At("house"));
  // The limit holds for the whole process, so it is lifted before the checks and later tests write
  // files of their own.
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_TRUE(Said("too large")) << session_.notices.size();
  EXPECT_EQ(GetFiles(), std::set<std::string>{});
}

TEST(ExportCommand, CancellingTheDialogWritesNothing) {
  TestHost host;
  host.document.GetData().NotifyToolDoubleClick(Calvora::ToolID::kCreatePlane);
  // A folder's time changes when an entry is added or removed, so it would give away a file
  // written under a default name.
  const auto before = std::filesystem::last_write_time(std::filesystem::current_path());
  Script script;
  // Each shortcut is followed by an Escape for its dialog. The last Escape is for the editor's
  // window, so that Run comes to an end.
  script.Line("key Ctrl+E").Line("key Escape").Line("key Ctrl+Shift+E").Line("key Escape");
  script.Line("window \"Quadrane\"").Line("key Escape");
  EditorDesktop desktop(host, {1000, 800}, script.GetText());
  desktop.GetDialog().Run();
  EXPECT_EQ(std::filesystem::last_write_time(std::filesystem::current_path()), before);
}

}  // namespace
}  // namespace Project
