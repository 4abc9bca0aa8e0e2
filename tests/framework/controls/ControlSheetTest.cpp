// Every control in every state: build/pictures/controls-*.png. None is blank or leaves its place,
// and states differ where they should.
#include "framework/controls/CAngleSlider.h"
#include "framework/controls/CFlyoutPopup.h"
#include "framework/controls/CPopupSlider.h"
#include "framework/controls/CTarvexSlider.h"
#include "framework/controls/CToolButton.h"
#include "framework/controls/CWellPopup.h"
#include "framework/controls/CZoomPanel.h"
#include "framework/draw/CFrameBorder.h"
#include "framework/menus/CMenu.h"
#include "framework/window/CTool.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// State 3 comes from the layout that MakeSheet writes. ShowState brings about 1, 2 and 4 in the
// live window, and 0 is left as it is.
constexpr std::uint32_t kStateCount = 5;  // at rest, hot, pressed, disabled, with the keyboard

struct Row {
  std::string name;
  std::string control;
  // One letter a state, with a new letter for a look not seen before in the row: abcde means five
  // different pictures, aaabc that the first three are the same.
  std::string looks;  // in each state
};

class ControlSheetTest : public ControlsTest {
 protected:
  static void ExpectLooks(const std::vector<Row>& rows, const std::string& picture,
                          const Window& window) {
    // Row i is subview i of the window, because MakeSheet writes one pane a row, in the same
    // order, and nothing before them.
    for (std::uint32_t i = 0; i < rows.size(); ++i) {
      Looks looks;
      LookAt(picture, *window.GetSubview(i), looks, 1);
      EXPECT_EQ(looks.Take(), rows[i].looks) << rows[i].name;
    }
  }
};

// One row for each control, one column for each state.
std::string MakeSheet(const std::vector<Row>& rows) {
  std::string layout;
  for (const auto& [name, control, looks] : rows) {
    layout +=
        "CPane(placement: place_row, spacing: 14, margin: 3, horizontal: align_left) {"
        "CStaticText(width: 90, vertical: align_center, text: '" +
        name + "');";
    for (std::uint32_t i = 0; i < kStateCount; ++i) {
      std::string one = control;
      // The keys go in before the last bracket, with a comma unless the brackets are empty:
      // CFlyoutPopup() becomes CFlyoutPopup(view_id: 'state/0', vertical: align_center). The
      // control's own closing bracket therefore has to be the last one in its text.
      one.insert(one.rfind(')'), std::string(one.ends_with("()") ? "" : ", ") + "view_id: 'state/" +
                                     std::to_string(i) + "', vertical: align_center" +
                                     (i == 3 ? ", view_disabled: true" : ""));
      layout += one + ";";
    }
    layout += "}";
  }
  return layout;
}

// Walks the whole tree, since the same five ids come back in each row of the sheet and a search by
// id could not tell the rows apart.
void ShowState(CView& view) {
  const CPoint size{view.GetBounds().GetWidth(), view.GetBounds().GetHeight()};
  const CEventInfo mouse(view.GetBounds().GetTopLeft() + size - CPoint{5, 5}, {}, 0);
  if (view.GetID().IsNamed("state/1")) view.MouseEnter(mouse);
  if (view.GetID().IsNamed("state/2")) {
    // The pressed look is set directly, without an input event. The first class that fits is
    // taken, and a view of none of these classes stays at rest. Button and slider are handed their
    // present value again, so that their state changes and their value does not.
    if (auto* button = dynamic_cast<CCustomButton*>(&view)) {
      button->SetState(button->GetValue(), CCustomButton::kPressed, false);
    } else if (auto* popup = dynamic_cast<CMenuPopup*>(&view)) {
      popup->SetState(CMenuPopup::kPressed, false);
    } else if (auto* slider = dynamic_cast<CDragSlider*>(&view)) {
      slider->SetState({CDragSlider::kFollows, slider->GetValue(), 0}, false);
    } else if (auto* panel = dynamic_cast<CZoomPanel*>(&view)) {
      panel->SetState(CZoomPanel::kPressed, false);
    } else if (auto* opener = dynamic_cast<CPopupSlider*>(&view)) {
      opener->SetState(CPopupSlider::kPressed, false);
    }
  }
  if (view.GetID().IsNamed("state/4")) {
    // The keyboard's ring is put on as a border, so many controls can show it in one picture. A
    // view with this id that is no CPane would throw std::bad_cast here.
    dynamic_cast<CPane&>(view).SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
  }
  for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) ShowState(*view.GetSubview(i));
}

TEST_F(ControlSheetTest, Buttons) {
  CToolSet tools(CObjID("test/tools"));
  CToolGroup group(&tools, CObjID("test/group"));
  std::vector<std::unique_ptr<CTool>> one;
  one.push_back(std::make_unique<CTool>(&group, "TB_hand.png", CObjID("chosen")));
  // MakeSheet gives the tool buttons the ids state/0 to state/4, so there is a tool of the same id
  // for each of them.
  for (int i = 0; i < 5; ++i) {
    one.push_back(std::make_unique<CTool>(&group, "TB_measure.png",
                                          CObjID(("state/" + std::to_string(i)).c_str())));
  }
  CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
  const std::vector<Row> rows = {
      {"Plain", "CIconButton(icon: 'TB_zoom.png')", "abcde"},
      {"Bevel", "CIconButton(icon: 'TB_zoom.png', button_style: kButtonStyle_Bevel)", "abcde"},
      {"Tool", "CIconButton(icon: 'TB_zoom.png', button_style: kButtonStyle_Tool)", "abcde"},
      {"Checked",
       "CIconButton(icon: 'TB_zoom.png', button_style: kButtonStyle_Tool, button_value: kOn)",
       "abcde"},
      {"Disclosure", "CButton(button_style: kButtonStyle_Disclosure)", "abcde"},
      {"Drop-down", "CIconButtonDropDown(icon: 'TB_hand.png', button_style: kButtonStyle_Bevel)",
       "abcde"},
      {"Tool button", "CToolButton(tool_set: 'test/tools')", "abcde"},
      {"Pop-up slider", "CPopupSlider(icon: 'TB_zoom.png', button_style: kButtonStyle_Bevel)",
       "abcde"},
      {"Fly-out", "CFlyoutPopup()", "abcde"},
      {"Well", "CWellPopup(width: 50, height: 20)", "abcde"},
  };
  Play(
      MakeSheet(rows), "move 399 299" + Shot("controls-buttons"),
      [&menu](Window& window) {
        window.SetClientSize(480, 420);
        ShowState(window);
        // A std::function, since the lambda calls itself through this name to reach popups at any
        // depth.
        const std::function<void(CView&)> visit = [&](CView& view) {
          if (auto* popup = dynamic_cast<CMenuPopup*>(&view)) popup->SetMenu(&menu);
          for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) visit(*view.GetSubview(i));
        };
        visit(window);
      },
      [&](Window& window) { ExpectLooks(rows, "controls-buttons", window); });
}

TEST_F(ControlSheetTest, NaturalSizes) {
  // The layouts give no width or height, so the size comes from the class and its other keys: the
  // slider with maximum 1000 is 113 by 12, the one turned to the left with maximum 10 is 12 by 23.
  const struct {
    const char* control;
    CPoint size;
  } cases[] = {
      {"CFlyoutPopup(view_id: 'c')", {18, 13}},
      {"CVerticalSizeBar(view_id: 'c')", {7, 11}},
      {"CHorizontalSizeBar(view_id: 'c')", {11, 7}},
      {"CZoomPanel(view_id: 'c')", {113, 18}},
      {"CAngleSlider(view_id: 'c')", {36, 36}},
      {"CTarvexSlider(view_id: 'c', slider_maximum: 1000)", {113, 12}},
      {"CTarvexSlider(view_id: 'c', slider_maximum: 10, control_orient: kControlOrient_Left)",
       {12, 23}},
  };
  for (const auto& [control, size] : cases) {
    Play(std::string(control) + ";", "", {}, [&, size = size](Window& window) {
      EXPECT_EQ(window.Find<CPane>("c")->GetNaturalSize(), size) << control;
    });
  }
}

TEST_F(ControlSheetTest, Sliders) {
  const std::string numbers = "slider_value: 40, slider_maximum: 100, slider_positions: 61";
  const std::string fill = ", slider_fill: kSliderFill_GradientRGB, color1_r: 255, color2_b: 0";
  // The dial is the exception: aaabc says that hot and pressed look as at rest, while disabled and
  // keyboard both differ.
  const std::vector<Row> rows = {
      {"Standard", "CTarvexSlider(" + numbers + ")", "abcde"},
      {"Large", "CTarvexSlider(" + numbers + ", control_size: kControlSize_Large)", "abcde"},
      {"Downward",
       "CTarvexSlider(" + numbers +
           ", control_orient: kControlOrient_Down, slider_ticks: kTicks_OneLoc, "
           "slider_tick_loc: 70)",
       "abcde"},
      {"Block", "CTarvexSlider(" + numbers + fill + ", slider_style: kSlider_Block)", "abcde"},
      {"Lumbrel", "CTarvexSlider(" + numbers + fill + ", slider_style: kSlider_Lumbrel)", "abcde"},
      {"Upright", "CTarvexSlider(" + numbers + ", control_orient: kControlOrient_Vertical)",
       "abcde"},
      {"Dial", "CAngleSlider(slider_value: 60, slider_maximum: 360)", "aaabc"},
      {"Zoom", "CZoomPanel()", "abcde"},
  };
  Play(
      MakeSheet(rows), "move 399 299" + Shot("controls-sliders"),
      [](Window& window) {
        Platform::SetMonitorSize(900, 600);
        window.SetClientSize(760, 400);
        ShowState(window);
      },
      [&](Window& window) { ExpectLooks(rows, "controls-sliders", window); });
}

}  // namespace
}  // namespace Vantor
