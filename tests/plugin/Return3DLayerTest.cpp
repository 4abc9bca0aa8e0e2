// The planes as the host gets them for a 3D layer.
#include <filesystem>
#include <fstream>

#include "engine/geometry/BoxConstruction.h"
#include "engine/tools/SurfacesModeManager.h"
#include "host/Layer3D.h"
#include "tests/framework/foundation/TestFolder.h"
#include "tests/plugin/HostedFilter.h"

namespace Project {
namespace {

namespace fs = std::filesystem;

// Runs the filter in a scripted session and checks both the 3D layer file it hands back and what
// Layer3D::Keep makes of that file. The constructor prepares a script that creates one box of
// surfaces, asks for the layer and accepts. Tests may change the script or the offered suites
// first, because Run() plays them. The temporary folder lasts for one test.
class Return3DLayerTest : public HostedFilter {
 protected:
  Return3DLayerTest() {
    fs::create_directories(folder_);
    steps = {[](ScriptedDialog& dialog) {
               auto& data = dialog.filter.GetDocument().GetData();
               data.GetSurfacesModeManager()->CreateSurface(
                   Calvora::MakeSurfaceBoxFromCorners({50, 5}, {190, 28}, {192, 130}, {48, 143}));
               data.SetReturn3DLayer(true);
             },
             Accept};
  }
  ~Return3DLayerTest() override { fs::remove_all(folder_); }

  Document document_{MakeNoise(300, 200, 8, false)};
  // Takes document_, so it has to be declared after it.
  FilterSession session_{Entry, document_, nullptr};
  const fs::path folder_ = fs::temp_directory_path() / ("layer-" + std::to_string(getpid()));
};

TEST_F(Return3DLayerTest, LiesBesideTheResult) {
  ASSERT_EQ(session_.Run(), 0);
  Layer3D::Keep(session_.GetLayerFile(), folder_ / "room.png");
  for (const char* name : {"temp.3ds", "temp0.png"}) {
    EXPECT_TRUE(fs::exists(folder_ / "room-3d" / name)) << name;
  }

  // The next run's layer has no texture. What the user has put there isn't the host's.
  std::ofstream(folder_ / "room-3d" / "house.txt") << "my own";
  // The temporary stream closes at the end of the statement, so the empty file is on disk before
  // Keep reads it.
  std::ofstream(folder_ / "empty.3ds") << "";
  Layer3D::Keep(folder_ / "empty.3ds", folder_ / "room.png");
  EXPECT_FALSE(fs::exists(folder_ / "room-3d" / "temp0.png"));
  EXPECT_EQ(fs::file_size(folder_ / "room-3d" / "temp.3ds"), 0u);
  // Without a layer file, Keep still clears the earlier model, but the folder stays for the user's
  // file.
  Layer3D::Keep("", folder_ / "room.png");
  EXPECT_FALSE(fs::exists(folder_ / "room-3d" / "temp.3ds"));
  EXPECT_TRUE(fs::exists(folder_ / "room-3d" / "house.txt"));
}

TEST_F(Return3DLayerTest, TellsWhyItIsNotKept) {
  ASSERT_EQ(session_.Run(), 0);
  std::string said;
  {
    // The limit ends with this block, before the checks below.
    const Vantor::FileSizeLimit limit(10000);  // as on a full disk, some way into the texture
    try {
      Layer3D::Keep(session_.GetLayerFile(), folder_ / "room.png");
    } catch (const std::runtime_error& error) {
      said = error.what();
    }
  }
  EXPECT_NE(said.find("File too large"), std::string::npos) << said;
  // A failure partway leaves no folder behind.
  EXPECT_FALSE(fs::exists(folder_ / "room-3d"));
}

TEST_F(Return3DLayerTest, IsTakenBackWhenTheDocumentCannotBeStored) {
  const void* resources = nullptr;
  using Canvara::ResourceSuite;
  Suites::kBasicSuite.acquire(ResourceSuite::kName, ResourceSuite::kVersion, &resources);
  Suites::kBasicSuite.release(ResourceSuite::kName, ResourceSuite::kVersion);
  const auto offer = [&](const void* suite) {
    // Copies the suite pointer, since the step runs after offer has returned.
    return [=, this](ScriptedDialog&) {
      EXPECT_TRUE(session_.GetLayerFile().empty());
      Suites::Offer(ResourceSuite::kName, ResourceSuite::kVersion, suite);
    };
  };
  // The first Accept meets no resource suite and gives the one notice; the second finds it again
  // and succeeds. Both offers check that no layer file is there yet.
  steps = {steps[0], offer(nullptr), Accept, offer(resources), Accept};
  EXPECT_EQ(session_.Run(), 0);
  EXPECT_EQ(notices.size(), 1U);
  EXPECT_FALSE(session_.GetLayerFile().empty());
}

TEST_F(Return3DLayerTest, IsRefusedWhereTheHostTakesNone) {
  Suites::Offer<Canvara::LayerSuite>(nullptr);
  EXPECT_EQ(session_.Run(), 1);
  ASSERT_EQ(notices.size(), 1U);
  EXPECT_NE(notices.front().find("3D layer"), std::string::npos);
}

}  // namespace
}  // namespace Project
