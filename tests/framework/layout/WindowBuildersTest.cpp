// Windows that a layout makes by itself.
#include "framework/layout/WindowBuilders.h"
#include "framework/window/SmallWindows.h"
#include "tests/framework/layout/LayoutFixture.h"

namespace Vantor {
namespace {

using WindowBuildersTest = LayoutFixture;

TEST_F(WindowBuildersTest, MakeTheWindowOfTheRoot) {
  const struct {
    const char* layout;
    EWindowKind kind;
  } cases[] = {
      {"CWindow", kWin_Document},         {"CDialog", kWin_Dialog},   {"CPopup", kWin_Popup},
      {"CToolbar", kWin_Toolbar},         {"CFloater", kWin_Palette}, {"CMDIFrame", kWin_MDIFrame},
      {"CDocumentWindow", kWin_Document},
  };
  for (const auto& [className, kind] : cases) {
    const std::unique_ptr<CView> view(CViewParams().Build(
        (std::string(className) + "(view_id: 'test/window', width: 200, height: 90);").c_str()));
    auto* window = dynamic_cast<CWindow*>(view.get());
    // Stops the test if the root is no window, since the checks below go through this pointer.
    ASSERT_TRUE(window) << className;
    EXPECT_EQ(window->GetKind(), kind);
    EXPECT_EQ(window->GetID(), CObjID("test/window"));
    EXPECT_EQ(window->GetClientSize(), (CPoint{200, 90})) << className;
  }
}

TEST_F(WindowBuildersTest, ReadItsFeaturesAndPlace) {
  // window_style overrides the document kind that a CWindow has otherwise, and window_can_size
  // adds to window_features instead of replacing them.
  const std::unique_ptr<CView> view(CViewParams().Build(
      "CWindow(window_style: kWin_Palette, window_features: kWin_CanClose, window_can_size: true,"
      "window_auto_open: true, window_position_x: 30, window_size_y: 0 - 50, window_slop_x: 5,"
      "window_title: 'Tools') { Box(width: 70, height: 20); }"));
  auto* window = dynamic_cast<CWindow*>(view.get());
  ASSERT_TRUE(window);
  EXPECT_EQ(window->GetKind(), kWin_Palette);
  EXPECT_TRUE(window->HasFeature(kWin_CanClose) && window->HasFeature(kWin_CanSize));
  EXPECT_FALSE(window->HasFeature(kWin_CanZoom));
  EXPECT_TRUE(window->OpensWithParent());
  EXPECT_EQ(window->GetTitle(), "Tools");
  const CWindowState& state = window->GetWindowState();
  // The open width comes from the content, 70. The height given stays -50, though the content is
  // 20 high.
  EXPECT_EQ(state.size, (CPoint{70, -50}));
  EXPECT_EQ(state.position, (CPoint{30, 0}));
  // Both slops in one number, 5 * 10 + 2: the one that isn't given is 2.
  EXPECT_EQ(state.slopX * 10 + state.slopY, 52);
}

// Nothing is left of it, and the next build begins anew.
TEST_F(WindowBuildersTest, TakeBackAWindowWhoseLayoutIsDamaged) {
  // One object serves all the builds here, so a throw must leave nothing in it that disturbs the
  // next.
  CViewParams params;
  EXPECT_THROW(params.Build("CWindow() { Box(; }"), std::logic_error);
  // Has to run before the next build, whose own window would be visited too. With no window left
  // the callback is never called.
  CWindow::VisitWindows([](CWindow&) { FAIL() << "a window is left"; });
  const std::unique_ptr<CView> view(params.Build("CWindow();"));
  EXPECT_TRUE(view);
  EXPECT_FALSE(params.Build("Box();"));  // no window to lie in
  EXPECT_FALSE(params.Build("CView();"));
  // A resource that isn't found gives null, not an exception like a damaged text.
  EXPECT_FALSE(params.BuildFromResource("unknown"));
}

}  // namespace
}  // namespace Vantor
