// The way of a new user through plane editing, by mouse and keyboard. Each step leaves a picture.
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/StoredPlanes.h"

namespace Project {
namespace {

using Calvora::Point;

// A point of the picture as the script's window has it.
std::string At(const Point<double>& point) {
  const Vantor::CPoint corner = EditorDesktop::GetCanvasCorner();
  return std::to_string(corner.x + std::lround(point.x)) + " " +
         std::to_string(corner.y + std::lround(point.y));
}

class Tour : public testing::TestWithParam<bool> {};  // with 16 bits a channel

TEST_P(Tour, CreatesEditsTearsOffTurnsAndStores) {
  TestHost host({1000, 800}, GetParam());
  const auto see = [&](double x, double y, double z = 0) { return host.scene.Project({x, y, z}); };
  const auto handle = see(2, 2.5);  // in the middle of the plane's far side
  const auto foot = see(2, 3);      // of the wall behind it
  Script script;
  script.Shot("tour-01-open").Line("key C");
  for (const auto& corner : {see(0.5, 0.5), see(3.5, 0.5), see(3.5, 2.5)}) {
    script.Line("move", At(corner)).Line("click", At(corner));
  }
  script.Line("move", At(see(1, 2))).Shot("tour-02-three-corners");
  script.Line("move", At(see(0.5, 2.5))).Line("click", At(see(0.5, 2.5)));
  script.Line("move", At({20, 20})).Shot("tour-03-plane");
  script.Line("key V").Line("drag", At(handle), At(foot)).Shot("tour-04-edited");
  script.Line("hold Ctrl").Line("drag", At(foot), At(see(2, 3, -1.5))).Line("let Ctrl");
  script.Shot("tour-05-torn-off");
  script.Line("key Ctrl+Z").Shot("tour-06-undone").Line("key Ctrl+Shift+Z");
  script.Line("hold Alt").Line("drag", At(see(2, 3, -1.5)), At(see(2, 2.4, -1.4)));
  script.Line("let Alt").Shot("tour-07-turned").Line("key Ctrl+Z");
  script.Line("key Ctrl+=").Line("key Ctrl+=").Shot("tour-08-zoomed-in");
  script.Line("hold Space")
      .Line("drag", At({700, 300}), At({300, 500}))
      .Line("let Space")
      .Shot("tour-09-panned");
  for (int i = 0; i < 4; ++i) script.Line("key Ctrl+-");
  script.Shot("tour-10-zoomed-out").Line("key Enter");
  const std::string stored = [&] {
    EditorDesktop desktop(host, {1000, 800}, script.GetText());
    desktop.GetDialog().Run();
    return host.stored;
  }();
  EXPECT_EQ(host.document.GetData().GetSurfacesModeManager()->GetSurfaces().size(), 2U);

  // The next run of the editor finds them again.
  TestHost next({1000, 800}, GetParam());
  next.document.GetData().SetSavedPlanes(stored);
  EditorSession session(next);
  ReadStoredPlanes(next.document, &session.GetDialog());
  session.Settle();
  session.TakePicture("tour-11-opened-again");
  next.StoreDocument();
  EXPECT_EQ(next.stored, stored);
}

INSTANTIATE_TEST_SUITE_P(, Tour, testing::Bool());

}  // namespace
}  // namespace Project
