// A palette of tool buttons with its tool set.
#include "framework/controls/CToolButton.h"
#include "framework/controls/CToolGrid.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

class PaletteTest : public ControlsTest {
 protected:
  struct Tool : CTool {
    using CTool::CTool;
    // Keeps only the latest count and doesn't call the base class; a double click leaves 2 here.
    bool MultiClicked(CView*, std::uint32_t count) override {
      clicks = count;
      return true;
    }
    std::uint32_t clicks = 0;
  };

  // The cell goes in as the frame_interior of the button, counted from 0 within its own grid.
  // "nobody" in the second grid names no tool of the set, so one button is without a tool.
  static std::string Button(const std::string& id, int cell) {
    return "CToolButton(tool_set: 'palette', view_id: '" + id +
           "', frame_interior: " + std::to_string(cell) + ");";
  }
  // Buttons at x = 10: arrow at y = 10, hand at 32; brush and zoom below a divider at 61 and 83.
  static std::string Layout() {
    return "CPane(placement: place_column, spacing: 2) {"
           "CToolGrid(placement: place_offscreen, cell_count_x: 1, cell_count_y: 2) {" +
           Button("arrow", 0) + Button("hand", 1) +
           "} CToolGrid(placement: place_offscreen, tool_frame: kToolFrame_TDiv, cell_count_x: 1, "
           "cell_count_y: 2) {" +
           Button("brush", 0) + Button("nobody", 1) + "}}";
  }
  // Goes through the buttons in a fixed order and ends each name with a space, so a single checked
  // button gives "hand ", and two at once would show.
  std::string CheckedButtons(Window& window) {
    std::string checked;
    for (const char* id : {"arrow", "hand", "brush", "nobody"}) {
      if (window.Find<CToolButton>(id)->IsChecked()) checked += std::string(id) + " ";
    }
    return checked;
  }

  // Members go in reverse order, the tools before their group and the group before the set. They
  // are pointers so that a test can drop them one by one.
  std::unique_ptr<CToolSet> set = std::make_unique<CToolSet>(CObjID("palette"));
  std::unique_ptr<CToolGroup> group = std::make_unique<CToolGroup>(set.get(), CObjID("palette"));
  std::unique_ptr<Tool> arrow =
      std::make_unique<Tool>(group.get(), "TB_editPlane.png", CObjID("arrow"));
  std::unique_ptr<Tool> hand = std::make_unique<Tool>(group.get(), "TB_hand.png", CObjID("hand"));
  std::unique_ptr<Tool> brush =
      std::make_unique<Tool>(group.get(), "TB_paintbrush.png", CObjID("brush"));
};

TEST_F(PaletteTest, ChoosesTheToolWithThePress) {
  Play(Layout(), "move 20 45\npress\nwait 50" + Shot("controls-palette") + "release\nmove 20 75",
       {}, [this](Window& window) {
         EXPECT_EQ(window.Find<CToolButton>("hand")->GetFrame(), (CRect{0, 22, 25, 43}));
         EXPECT_EQ(window.Find<CToolButton>("brush")->GetFrame(), (CRect{1, 4, 26, 25}));
         EXPECT_EQ(set->GetCurrentTool(), hand.get());
         EXPECT_EQ(CheckedButtons(window), "hand ");
         set->SelectToolByID(CObjID("brush"));
         EXPECT_EQ(CheckedButtons(window), "brush ");
       });
  // Uses the same set again, in which the brush is still the current tool from the lines above.
  Play(Layout(), "doubleclick 20 20");
  EXPECT_EQ(arrow->clicks, 2U);
}

TEST_F(PaletteTest, DisablesButtonsOfATool) {
  Play(
      Layout(), "click 20 45\nclick 20 100" + Shot("controls-palette-disabled"),
      [this](Window&) { set->SetButtonsEnabled(CObjID("hand"), false); },
      [this](Window& window) {
        EXPECT_EQ(set->GetCurrentTool(), arrow.get());
        EXPECT_TRUE(window.Find<CToolButton>("arrow")->IsEnabled());
        set->SetButtonsEnabled(CObjID("hand"), true);
        EXPECT_TRUE(window.Find<CToolButton>("hand")->IsEnabled());
      });
}

// Tools and their set may go before the buttons do.
TEST_F(PaletteTest, OutlivesItsTools) {
  Play(Layout(), "click 20 45\nclick 20 20", [this](Window& window) {
    // All this happens before the script, so both clicks then land on buttons whose tool and set
    // are gone.
    hand.reset();
    EXPECT_EQ(window.Find<CToolButton>("hand")->GetTool(), nullptr);
    arrow.reset();
    brush.reset();
    group.reset();
    set.reset();
    EXPECT_EQ(window.Find<CToolButton>("brush")->GetToolSet(), nullptr);
  });
}

}  // namespace
}  // namespace Vantor
