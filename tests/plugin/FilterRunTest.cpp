// Whole runs of the filter: what it finds from earlier ones, and what it leaves behind.
#include <filesystem>
#include <fstream>

#include "engine/document/PseudoClipboard.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "host/FilterLibrary.h"
#include "platform/Files.h"
#include "plugin/HostDocument.h"
#include "tests/engine/geometry/RoomPicture.h"
#include "tests/plugin/HostedFilter.h"
#include "tests/support/ScriptedDesktop.h"

namespace Project {
namespace {

using Calvora::PseudoClipboard;
using Calvora::XYRect;

std::string GetPlanes(const Document& document) {
  const Canvara::Handle planes = document.GetResource(Calvora::kPlanesResource, 1);
  return planes ? Memory::GetBytes(planes) : "none";
}

class FilterRunTest : public HostedFilter {
 protected:
  // Renders a room in 600 by 480 pixels. Dividing by 0.6 stretches them over a scene about 1000 by
  // 800: i = 601 is column 1, row 1 and looks at (1.67, 1.67). The planes are red, green and blue,
  // in that order.
  static Photograph TakePhotograph(int depth) {
    const Calvora::PinholeScene scene;
    Photograph photograph{.width = 600, .height = 480, .depth = depth, .isColor = true};
    for (int plane = 0; plane < 3; ++plane) {
      std::vector<std::uint8_t>& bytes = photograph.planes.emplace_back(600 * 480 * depth / 8);
      for (int i = 0; i < 600 * 480; ++i) {
        const auto seen = Calvora::LookIntoRoom(scene, {i % 600 / 0.6, i / 600 / 0.6});
        const double level = plane == 0 ? seen.red : plane == 1 ? seen.green : seen.blue;
        if (depth == 8) bytes[i] = static_cast<std::uint8_t>(level);
        // 257 * 255 is 65535, so the levels fill all 16 bits.
        if (depth == 16) reinterpret_cast<std::uint16_t*>(bytes.data())[i] = 257 * level;
      }
    }
    return photograph;
  }
};

// At the editor's own window, in the library as the host loads it.
TEST_F(FilterRunTest, TheEditorStoresItsPlanesInThePicture) {
  const std::string path = std::filesystem::temp_directory_path() / "filter-run.png";
  Photograph photograph = TakePhotograph(16);
  photograph.Write(path);
  const FilterLibrary filter(FILTER_LIBRARY);
  // Each run reads the file that the last accepted one wrote, so the expectations below build on
  // each other and depend on their order. A cancelled run must leave the planes alone, and no run
  // may touch the pixels, since planes are all that is drawn.
  const auto run = [&](const std::string& script) {
    Document document(Photograph::Read(path));
    const std::string before = GetPlanes(document);
    ScriptedDesktop desktop(script);
    Platform::SetMonitorSize(1280, 800);
    FilterSession session(filter.GetEntryPoint(), document, nullptr);
    const Canvara::Result result = session.Run();
    if (result == 0) document.Save(path);
    EXPECT_TRUE(result == 0 || GetPlanes(document) == before);
    EXPECT_EQ(document.GetPhotograph().planes, photograph.planes);
    // Six characters are just enough for a first line "203" and a second line of one digit, each
    // with its line break.
    return std::pair(result, GetPlanes(document).substr(0, 6));
  };
  // Clicks the four corners of a slightly skewed quadrilateral: for (400, 300) they are (400,
  // 300), (490, 310), (500, 390) and (400, 400).
  const auto plane = [](int x, int y) {
    std::ostringstream script;
    script << "window \"Quadrane\"\nkey C\n";
    for (const auto& [dx, dy] : {std::pair(0, 0), {90, 10}, {100, 90}, {0, 100}}) {
      script << "move " << x + dx << ' ' << y + dy << "\nclick " << x + dx << ' ' << y + dy << '\n';
    }
    return script.str();
  };
  using Outcome = std::pair<Canvara::Result, std::string>;
  const auto shot = [](const std::string& name) { return "move 5 5" + DesktopShot("run-" + name); };
  EXPECT_EQ(run("key Enter\nkey Escape\n"), Outcome(1, "none"));  // there is nothing to accept
  // The plane that is drawn here is dropped with the run; the next one starts from none and ends
  // with 1, and the one after that adds to it.
  EXPECT_EQ(run(plane(400, 300) + "key Escape\n"), Outcome(1, "none"));
  EXPECT_EQ(run(plane(400, 300) + shot("first") + "key Enter\n"), Outcome(0, "203\n1\n"));
  EXPECT_EQ(run(plane(700, 350) + shot("second") + "key Enter\n"), Outcome(0, "203\n2\n"));
  std::filesystem::remove(path);
}

// Draws a picture next to what has changed in it, on black.
void SaveDifference(const std::string& name, const Photograph& before, const Photograph& after) {
  // Both pictures must have the same size, as the old one is read with the width of the new.
  const std::vector<std::uint32_t> old = before.MakePreview(before.width, before.height);
  const std::vector<std::uint32_t> now = after.MakePreview(after.width, after.height);
  std::vector<std::uint32_t> sheet;
  for (int y = 0; y < after.height; ++y) {
    const auto row = std::ptrdiff_t{y} * after.width;
    sheet.insert(sheet.end(), now.begin() + row, now.begin() + row + after.width);
    for (int x = 0; x < after.width; ++x) {
      // The distance of each colour stays in its own byte, so (200, 50, 10) against (190, 60, 10)
      // gives (10, 10, 0).
      std::uint32_t change = 0;
      for (const int shift : {0, 8, 16}) {
        change |= std::abs(int(old[row + x] >> shift & 255) - int(now[row + x] >> shift & 255))
                  << shift;
      }
      sheet.push_back(change);
    }
  }
  SavePicture(name, 2 * after.width, after.height, sheet.data(), 8 * after.width);
}

TEST_F(FilterRunTest, AnEditComesOutWhereItWasMade) {
  Document document(TakePhotograph(8));
  const Photograph before = document.GetPhotograph();
  steps = {[](ScriptedDialog& dialog) {
             auto& image =
                 *dialog.filter.GetDocument().GetData().GetSourceImage()->GetWorkImage()->Get8();
             for (int y = -100; y < 100; ++y) {
               for (int x = -100; x < 100; ++x) {
                 // The paint is opaque in the middle and fades to nothing at a radius of 100: at a
                 // squared distance of 5000 alpha is 255 - 127 = 128, at 9000 it is 26, and at
                 // 10000 it is 0 and the pixel is skipped.
                 const int alpha = 255 - 255 * (x * x + y * y) / 10000;
                 if (alpha <= 0) continue;
                 const Calvora::ImagePixel was = image.GetPixel(300 + x, 250 + y);
                 const auto mix = [&](int color, int below) {
                   return static_cast<std::uint8_t>((color * alpha + below * (255 - alpha)) / 255);
                 };
                 // The order is blue, green, red and alpha, unlike the planes of a photograph.
                 image.SetPixel(300 + x, 250 + y,
                                {mix(40, was.blue), mix(60, was.green), mix(230, was.red),
                                 static_cast<std::uint8_t>(alpha)});
               }
             }
           },
           Accept};
  FilterSession session(Entry, document, nullptr);
  ASSERT_EQ(session.Run(), 0);
  const Photograph& after = document.GetPhotograph();
  SaveDifference("run-difference", before, after);
  int missed = 0;
  for (int y = 0; y < 480; ++y) {
    for (int x = 0; x < 600; ++x) {
      // The rim between 9000 and 10000 isn't judged: there alpha is 26 or less and the change may
      // be lost in rounding.
      const bool isEdited = (x - 300) * (x - 300) + (y - 250) * (y - 250) < 9000;
      const std::size_t at = std::size_t(y) * 600 + x;
      const bool hasChanged = before.planes[2][at] != after.planes[2][at];
      const bool isOutside = (x - 300) * (x - 300) + (y - 250) * (y - 250) > 10000;
      missed += (isEdited && !hasChanged) || (isOutside && hasChanged);
    }
  }
  EXPECT_EQ(missed, 0);
}

// What the user has copied

TEST_F(FilterRunTest, TheNewestCopyIsKept) {
  Document document(TakePhotograph(8));
  Document copiedInHost(MakeNoise(80, 50, 8, true));
  Document copiedLater(MakeNoise(30, 20, 16, false));
  std::string kept;
  std::string journal;
  // Runs first in each dialog and notes what the run has found, before any step changes it. A copy
  // from the host has a pixel rectangle; one made by `copy` below hasn't.
  const auto look = [&](ScriptedDialog& dialog) {
    const auto& clipboard = dialog.filter.GetDocument().GetData().pseudoClipboard;
    if (!clipboard) {
      journal += "nothing ";
      return;
    }
    const Calvora::IntSize size = clipboard->GetImage()->GetSize();
    journal += clipboard->HasPixelRect() ? "host's " : "editor's ";
    journal += std::to_string(size.width) + " ";
    if (!clipboard->HasPixelRect()) return;
    const XYRect area = clipboard->GetArea();  // all of the picture, in the units of its plane
    Calvora::Segment diagonal;
    // The area's corners, taken through the surface into the image, must span the whole picture.
    TransformSegment({{0, 0}, {area.width, area.height}}, diagonal,
                     clipboard->GetSurface()->GetSurfaceToImageMatrix(nullptr));
    EXPECT_NEAR(std::fabs(diagonal.first.x - diagonal.second.x), size.width, 1e-6);
    EXPECT_NEAR(std::fabs(diagonal.first.y - diagonal.second.y), size.height, 1e-6);
  };
  const auto copy = [](ScriptedDialog& dialog) {
    auto& clipboard = dialog.filter.GetDocument().GetData().pseudoClipboard;
    // Needs a clipboard to start from, so it works only in a run that has found one. Without the
    // pixel rectangle the same picture then counts as the editor's.
    clipboard = std::make_shared<PseudoClipboard>(clipboard->GetImage(), *clipboard->GetSurface(),
                                                  XYRect{0, 0, 1, 1});
  };
  // What a run leaves is handed to the next one in `kept`; only the first starts with nothing. The
  // offer is made anew for each run, in both the pointer and the flag.
  const auto run = [&](Document* offered, const std::vector<ScriptedDialog::Step>& work) {
    steps = {look};
    steps.insert(steps.end(), work.begin(), work.end());
    document.GetInformation()->furtherImage = offered ? offered->GetInformation() : nullptr;
    FilterSession session(Entry, document, nullptr);
    session.GetRecord().hasFurtherImage = offered != nullptr;
    if (!kept.empty()) session.SetKeptData(kept);
    EXPECT_EQ(session.Run(), 0);
    kept = session.GetKeptData();
  };
  run(nullptr, {Accept});
  EXPECT_EQ(kept, "0\n0\n");
  run(&copiedInHost, {Accept});
  EXPECT_TRUE(kept.ends_with("\n0\n"));  // the host has the rest
  run(&copiedInHost, {copy, Accept});
  // It stays the newest, however many runs go by.
  run(&copiedInHost, {Accept});
  run(nullptr, {Accept});
  run(&copiedInHost, {Accept});
  run(&copiedLater, {Accept});
  run(nullptr, {Accept});
  // Eight runs. The editor's copy is preferred while the host offers the same picture as before or
  // none at all. A different picture is newer and replaces it for good: without an offer the last
  // run finds nothing.
  EXPECT_EQ(journal,
            "nothing host's 80 host's 80 editor's 80 editor's 80 editor's 80 host's 30 nothing ");
}

// The host gives no room for what is to be kept: the picture isn't touched, and a second try works.
TEST_F(FilterRunTest, AcceptsOnlyWhatCanBeKept) {
  Document document(TakePhotograph(8));
  const auto before = document.GetPhotograph().planes;
  Canvara::HandleProcs procs = Memory::kHandleProcs;
  static bool isFull;
  isFull = true;
  procs.setSize = [](Canvara::Handle handle, std::int32_t size) {
    return isFull ? Canvara::kMemoryFull : Memory::kHandleProcs.setSize(handle, size);
  };
  // The first Accept fails and the dialog goes on, so the third step can check that neither pixels
  // nor planes were written before it makes room for the second Accept.
  steps = {
      [](ScriptedDialog& dialog) {
        auto& data = dialog.filter.GetDocument().GetData();
        const Calvora::Point<double> centre;
        const auto network =
            std::make_shared<Calvora::SurfaceRelations>(nullptr, nullptr, 10, 10, true, &centre);
        const Calvora::Surface surface(
            Calvora::MakeSurfaceBoxFromCorners({0, 0}, {99, 0}, {99, 99}, {0, 99}), network,
            nullptr, true);
        auto image = std::make_shared<Calvora::SourceImage>(
            Calvora::ImageVariant::Clone(*data.GetSourceImage()->GetWorkImage(), true), u"clip");
        data.pseudoClipboard =
            std::make_shared<PseudoClipboard>(std::move(image), surface, XYRect{0, 0, 1, 1});
        data.GetSourceImage()->GetWorkImage()->Get8()->SetPixel(5, 5, {1, 2, 3, 255});
      },
      Accept,
      [&](ScriptedDialog&) {
        EXPECT_EQ(document.GetPhotograph().planes, before);
        EXPECT_EQ(GetPlanes(document), "none");
        isFull = false;
      },
      Accept};
  FilterSession session(Entry, document, nullptr);
  session.GetRecord().handleProcs = &procs;
  EXPECT_EQ(session.Run(), 0);
  EXPECT_EQ(notices.size(), 1u);
  // The kept clip is a copy of the whole picture at 4 bytes a pixel, 1152000 in all, plus what
  // describes it.
  EXPECT_GT(session.GetKeptData().size(), 600u * 480 * 4);
  EXPECT_NE(document.GetPhotograph().planes, before);
}

// Preferences

class PreferencesTest : public HostedFilter {
 protected:
  static std::filesystem::path GetFile() {
    char16_t folder[MAX_PATH] = u"";
    SHGetSpecialFolderPathW(nullptr, folder, CSIDL_APPDATA, TRUE);
    return std::filesystem::path(Platform::ToLinuxPath(folder)) /
           "Tarvex/Plugins/Tarvex Quadrane QZ4/Canvara/Tarvex Quadrane QZ4 Prefs";
  }
  static std::string ReadFile() {
    std::ifstream file(GetFile(), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  // The stream is a temporary, so the file is complete and closed before the next run reads it.
  static void WriteFile(const std::string& bytes) {
    std::ofstream(GetFile(), std::ios::binary) << bytes;
  }

  static void SetCloneDiameter(ScriptedDialog& dialog) {
    dialog.filter.GetDocument().GetData().GetCloneBrushModeManager()->SetDiameter(77);
  }

  // The settings that a run starts with, after which `change` does something with the filter.
  FilterSettings Run(const std::function<void(ScriptedDialog&)>& change = {}) {
    FilterSettings seen;
    // `seen` is filled before `change` can alter anything. The step refers to variables of this
    // call and mustn't be used after it.
    steps = {[&](ScriptedDialog& dialog) {
      seen = dialog.filter.GetSettings();
      if (change) change(dialog);
    }};
    Document document(MakeNoise(4, 4, 8, false));
    FilterSession session(Entry, document, nullptr);
    // No step accepts, so the run ends with 1; the preferences are stored all the same.
    EXPECT_EQ(session.Run(), 1);
    return seen;
  }
};

TEST_F(PreferencesTest, OutliveTheRun) {
  std::filesystem::remove(GetFile());
  const Vantor::CRect place{30, 40, 330, 240};
  const FilterSettings first = Run([&](ScriptedDialog& dialog) {
    dialog.filter.ResetSettings();  // and the run goes on with the same record
    SetCloneDiameter(dialog);
    dialog.filter.GetDocument().GetData().GetSurfacesModeManager()->SetGridSize(12.5);
    dialog.SetClientRect(place);
  });
  EXPECT_EQ(first.gridSize, 100);
  EXPECT_EQ(first.cloneDiameter, 100);
  const FilterSettings second = Run();
  EXPECT_EQ(second.gridSize, 12.5);
  EXPECT_EQ(second.cloneDiameter, 77);
  EXPECT_EQ(second.windowState.last, place);
  EXPECT_EQ(second.blockWindowState, first.blockWindowState);

  // With Control, Alt and Shift a run starts afresh.
  for (const int key : {VK_CONTROL, VK_MENU, VK_SHIFT}) user.Key(key, true);
  Platform::SetUser(&user);
  Settle();
  EXPECT_EQ(Run().gridSize, 100);
  for (const int key : {VK_CONTROL, VK_MENU, VK_SHIFT}) user.Key(key, false);
  Settle();
}

TEST_F(PreferencesTest, SurviveDamage) {
  Run(SetCloneDiameter);
  const std::string sound = ReadFile();
  // Header, the window's chunk, and the other's header with its window state and flag.
  constexpr std::size_t kChunk = 20 + 20 + 68;
  // That is 108 bytes up to the second chunk and 197 up to the diameter; the check for 77 makes
  // sure that the layout hasn't shifted.
  constexpr std::size_t kDiameter = kChunk + 20 + 68 + 1;
  ASSERT_EQ(sound[kDiameter], 77);

  // Starts from the sound bytes each time, so the damages don't add up. With empty bytes nothing
  // is replaced, which makes the first call the control.
  const auto diameterAfter = [&](std::size_t at, const std::string& bytes) {
    WriteFile(std::string(sound).replace(at, bytes.size(), bytes));
    const FilterSettings settings = Run();
    return settings.cloneDiameter;
  };
  const std::string ones(4, '\xFF');
  EXPECT_EQ(diameterAfter(0, ""), 77);
  EXPECT_EQ(diameterAfter(0, "x"), 100);             // not ours
  EXPECT_EQ(diameterAfter(kChunk + 16, ones), 100);  // longer than the file
  EXPECT_EQ(diameterAfter(kChunk + 12, ones), 100);  // a kind of chunk that we don't know
  // All ones read as -1, which is raised to 1.
  EXPECT_EQ(diameterAfter(kDiameter, ones), 1);
  // As the highest byte, 0x7F makes the number 0x7F00004D, which is cut to 500.
  EXPECT_EQ(diameterAfter(kDiameter + 3, "\x7F"), 500);

  // A header of 20 bytes with the length 3 in its last four, then 3 bytes of content. The 23 is
  // needed because the literal would otherwise end at its first zero.
  WriteFile(
      std::string(sound).insert(kChunk, std::string("dooFrehT\0\0\0\0\0\0\0\0\3\0\0\0abc", 23)));
  EXPECT_EQ(Run().cloneDiameter, 77);  // somebody else's chunk between ours
  // Every seventh cut, from an empty file on, must give the default diameter and not half-read
  // settings.
  for (std::size_t length = 0; length < sound.size(); length += 7) {
    WriteFile(sound.substr(0, length));
    EXPECT_EQ(Run().cloneDiameter, 100) << length;
  }
}

}  // namespace
}  // namespace Project
