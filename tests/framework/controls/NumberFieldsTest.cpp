// Number fields, alone and with a slider.
#include "framework/controls/CComboBox.h"
#include "framework/controls/CEditNumber.h"
#include "framework/controls/CEditPopupSlider.h"
#include "framework/controls/CEditSlider.h"
#include "framework/panes/CStaticText.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// Gives the tests a number field 'n' and below it a text field 'next', so that the Tab key has
// somewhere to go and the log shows when the number field is left.
class NumberFieldsTest : public ControlsTest {
 protected:
  // At (10, 10), 18 pixels high, and a text field below.
  static std::string Field(const std::string& keys) {
    // The keys are placed after a comma, so a caller passes at least one.
    return "CEditNumber(view_id: 'n', width: 80, height: 18, " + keys +
           ");"
           "CEditString(view_id: 'next', width: 80, height: 18);";
  }
};

TEST_F(NumberFieldsTest, TellTheCourseOfAnEdit) {
  const std::string field = Field("number_value: 20, number_minimum: 0, number_maximum: 100");
  // Of the three numbers in an entry the first is the new value and the second the one told
  // before. 4 stands for typing, 3 for a step by key and 5 for the end. Typing replaces the old
  // text, so "35" tells 3 after 20 and then 35 after 3. Shift makes a step of 10, from 21 to 31.
  // 250 is told as 100, the maximum, and the Tab key must then wait for an answer. Of "x-+.5" only
  // the 5 gets through.
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"key Tab", "n:1, n:5 20 20 20, next:1, next:5"},
      {"type 35\nkey Tab", "n:1, n:4 3 20 20, n:4 35 3 3, n:5 35 35 35, next:1, next:5"},
      {"type 5\nkey Enter", "n:1, n:4 5 20 20, n:5 5 5 5, n, n:5 5 5 5"},
      {"key Up\nkey Shift+Up\nkey Down",
       "n:1, n:3 21 20 20, n:3 31 21 21, n:3 30 31 31, n:5 30 30 30"},
      {"type 250\nkey Tab\nanswer OK",
       "n:1, n:4 2 20 20, n:4 25 2 2, n:4 100 25 25, n:1, n:5 100 100 100"},  // it stays
      {"type x-+.5", "n:1, n:4 5 20 20, n:5 5 5 5"},
  };
  for (const auto& [script, log] : cases) EXPECT_EQ(Play(field, script), log) << script;
}

// The text says less than the value: only what is typed replaces it.
TEST_F(NumberFieldsTest, KeepWhatTheyDoNotShow) {
  // The value 87.4321 is shown with two decimals as 87.43. Reading the text back on each exit
  // would lose the rest, so the field has to know whether the text was really changed.
  const std::string angle = Field("number_maximum: 360, decimal_number: true");
  // In the third case Backspace leaves "87.4" and the typing makes it "87.458", which is rounded
  // to 87.46 in both value and text. In the last, the End key drops the selection and the double
  // click must take the whole number with its decimals, or the typed 4.52 would be mixed with the
  // old digits.
  const struct {
    const char* script;
    double value;
    const char* text;
  } cases[] = {
      {"key Tab", 87.4321, "87.43"},
      {"key End\nkey Enter", 87.4321, "87.43"},
      {"key End\nkey Backspace\ntype 58\nkey Tab", 87.46, "87.46"},
      {"type .5\nkey Tab", 0.5, "0.5"},
      // The old text typed anew, or come back, means the old value.
      {"type 87.43\nkey Tab", 87.4321, "87.43"},
      {"key End\ntype 0\nkey Backspace\nkey Enter", 87.4321, "87.43"},
      // What is no number is refused.
      {"type 4.4.52\nkey Tab", 87.4321, "87.43"},
      {"key End\ndoubleclick 26 19\ntype 4.52\nkey Tab", 4.52, "4.52"},
  };
  for (const auto& [script, value, text] : cases) {
    // The value is set by the program because it has more decimals than the field shows.
    const auto prepare = [](Window& window) { window.Find<CEditNumber>("n")->SetValue(87.4321); };
    Play(angle, script, prepare, [&, value = value, text = text](Window& window) {
      auto* field = window.Find<CEditNumber>("n");
      // Compared as a full double, so that a value cut to 87.43 would fail.
      EXPECT_DOUBLE_EQ(field->GetValue(), value) << script;
      EXPECT_EQ(std::string(field->GetText().GetUTF8()), text) << script;
    });
  }
}

// Whoever answers each change by setting the same value does not disturb the typing.
TEST_F(NumberFieldsTest, AreTypedIntoWhileTheyAreRefreshed) {
  // Sets the field's own value again from within each of its reports. If that rewrote the text or
  // moved the insertion point, "135" would not arrive as 1, 13 and 135.
  const auto refresh = [](Window& window) {
    window.answer = [&window](const std::string&) {
      auto* field = window.Find<CEditNumber>("n");
      field->SetValueAndRange(field->GetValue(), 0, 500);
    };
  };
  EXPECT_EQ(Play(Field("number_maximum: 500"), "type 135\nkey Tab", refresh),
            "n:1, n:4 1 0 0, n:4 13 1 1, n:4 135 13 13, n:5 135 135 135, next:1, next:5");
}

TEST_F(NumberFieldsTest, FormatAndStep) {
  // Each case sets a value, compares the text and then steps by the delta. 12.6 less 30 falls
  // below the minimum and stops at -9. With three digits "-05" counts the sign as one of them.
  // 1.125 is shown as "1.13" but steps to 2.125, from the value and not from the text. In a
  // wrapping range 350 + 15 = 365 becomes 5, exactly 360 becomes 0, and 5 - 15 = -10 becomes 350.
  // Without a maximum 3e12 ends at 2147483647, the largest 32-bit integer.
  const struct {
    const char* keys;
    double value;
    const char* text;
    double delta;
    double next;
  } cases[] = {
      {"number_minimum: -9", 12.6, "13", -30, -9},
      {"integer_pad: true, decimal_digits: 3", -5, "-05", 0, -5},
      {"decimal_number: true, decimal_fixed: true", 1.125, "1.13", 1, 2.125},
      {"decimal_number: true, show_plus: true", 0.5, "+0.5", 0, 0.5},
      {"number_minimum: 0, number_maximum: 360, wrap_around: true", 350, "350", 15, 5},
      {"number_minimum: 0, number_maximum: 360, wrap_around: true", 345, "345", 15, 0},
      {"number_minimum: 0, number_maximum: 360, wrap_around: true", 5, "5", -15, 350},
      {"number_minimum: 0", 3e12, "2147483647", 0, 2147483647},
  };
  for (const auto& [keys, value, text, delta, next] : cases) {
    Play(Field(keys), "",
         [&, value = value, text = text, delta = delta, next = next](Window& window) {
           auto* field = window.Find<CEditNumber>("n");
           field->SetValue(value);
           // The text has to be read before the step, which changes it.
           EXPECT_EQ(std::string(field->GetText().GetUTF8()), text);
           field->StepBy(delta);
           EXPECT_DOUBLE_EQ(field->GetValue(), next) << text;
         });
  }
}

TEST_F(NumberFieldsTest, MayBeBlank) {
  // A blank field keeps its value but does not show it.
  const auto makeBlank = [](Window& window) { window.Find<CEditNumber>("n")->SetBlank(true); };
  const std::string field = Field("number_value: 20");
  EXPECT_EQ(Play(field, "key Tab", makeBlank), "next:1, next:5");  // the Tab key leaves it out
  // A click brings the blank field back. The value is still 20, but since it now counts again, the
  // field reports a change from 20 to 20.
  EXPECT_EQ(Play(field, "click 60 19", makeBlank),
            "next:1, next:5, n:1, n:2 20 20 20, n:5 20 20 20");

  // It shows the number that a label drags, also when the label leaves the keyboard alone.
  const std::string slider =
      "CEditPopupSlider(view_id: 's', width: 80, height: 20, view_options: kView_NoFocusOnClick,"
      " slider_value: 20, slider_maximum: 100);"
      "CStaticText(text: 'Size', width: 80, height: 18, scrub_id: 's');";
  // The label lies below the control and is dragged 7 pixels, from 20 to 27. The control is blank
  // at first, and the drag must fill it although the keyboard never comes to it.
  Play(
      slider, "move 20 50\npress\nmove 27 50\nrelease",
      [](Window& window) { window.Find<CEditPopupSlider>("s")->SetBlank(true); },
      [](Window& window) {
        // The text belongs to the number field inside the control, so it is asked for there.
        const CEditNumber* field = window.Find<CEditPopupSlider>("s")->GetField();
        EXPECT_EQ(std::string(field->GetText().GetUTF8()), "27");
      });
}

// A label drags the number: 7 pixels, and 3 more with Shift.
TEST_F(NumberFieldsTest, AreScrubbed) {
  const std::string label = "CStaticText(text: 'Size', width: 80, height: 18, scrub_id: 'n');";
  // The label is the third in the column, and y = 75 falls on it. One pixel is worth one unit.
  const std::string drag = "move 20 75\npress\nmove 27 75\n";
  const std::string field = Field("number_value: 20") + label;
  // 6 opens the drag, 7 follows it and 8 closes it. The third number stays at 20, the value at the
  // start. Pressing Shift repeats 27, and the next 3 pixels count tenfold: 27 + 30 = 57. Only at
  // the end does one entry 2 tell the whole change from 20 to 57.
  EXPECT_EQ(Play(field, drag + "hold Shift\nmove 30 75\nrelease\nlet Shift"),
            "n:1, n:6 20 20 20, n:7 27 20 20, n:7 27 27 20, n:7 57 27 20, n:2 57 20 20, "
            "n:8 57 20 20, n:5 57 57 57");
  // Dragging back to the start leaves out the entry 2, because nothing has changed in the end.
  EXPECT_EQ(Play(field, drag + "move 20 75\nrelease"),
            "n:1, n:6 20 20 20, n:7 27 20 20, n:7 20 27 20, n:8 20 20 20, n:5 20 20 20");
}

// One control to the outside, with one value in both its parts.
TEST_F(NumberFieldsTest, JoinASlider) {
  const std::string popup =
      "CEditPopupSlider(view_id: 's', width: 80, height: 20, slider_value: 20,"
      " slider_maximum: 100, major_increment: 25);";
  const std::string slider =
      "CEditSlider(view_id: 's', width: 160, height: 40, slider_value: 20, slider_maximum: 100)"
      " { CStaticText(text: 'Size'); }";
  // The keyboard belongs to the field inside, which the log names "?", while every value is told
  // under the control's own identifier. The major increment of 25 takes Shift+Up from 21 to 46.
  // Opening the slider ends the edit in the field with a 5, and closing it brings the keyboard
  // back with a second "?:1". Dragging the slider tells the same course of 6, 7, 2 and 8 as
  // dragging a label.
  const struct {
    std::string layout;
    const char* script;
    const char* log;
  } cases[] = {
      {popup, "type 35\nkey Enter", "?:1, s:4 3 20 20, s:4 35 3 3, s:5 35 35 35, ?, s:5 35 35 35"},
      {popup, "key Up\nkey Shift+Up", "?:1, s:3 21 20 20, s:3 46 21 21, s:5 46 46 46"},
      // A quick click leaves the slider open, a long one drags it.
      {popup, "click 80 20\nkey Right", "?:1, s:5 20 20 20, s:3 21 20 20, ?:1, s:5 21 21 21"},
      {popup, "move 80 20\npress\nwait 600\nmove 40 40\nrelease",
       "?:1, s:5 20 20 20, s:6 20 20 20, s:7 60 20 20, s:2 60 20 20, s:8 60 20 20, ?:1, "
       "s:5 60 60 60"},
      {slider, "type 35\nkey Enter\nkey Up",
       "?:1, s:4 3 20 20, s:4 35 3 3, s:5 35 35 35, ?, s:3 36 35 35, s:5 36 36 36"},
      {slider, "click 100 42",
       "?:1, s:6 20 20 20, s:7 57.14 20 20, s:2 57.14 20 20, s:8 57.14 20 20, "
       "s:5 57.14 57.14 57.14"},
  };
  for (const auto& [layout, script, log] : cases) EXPECT_EQ(Play(layout, script), log) << script;
}

// The field and the slider step alike, and a label's key leads to the field.
TEST_F(NumberFieldsTest, StepWithASlider) {
  const std::string label = "CStaticText(text: '&Size', width: 80, height: 18, hotkey_id: 's');";
  const std::string next = "CEditString(view_id: 'next', width: 80, height: 18);";
  const std::string keys = "view_id: 's', width: 160, slider_value: 20, slider_maximum: 100";
  // The text field stands first and so has the keyboard at the start. Alt+S must take it from
  // there to the number field, past the label, which cannot hold it.
  const auto play = [&](const std::string& control, const ControlsTest::Check& prepare) {
    return Play(next + control + "(" + keys + ");" + label,
                "key Alt+S\nkey Up\nkey Shift+Up\nkey Down", prepare);
  };
  // With the increments left alone the steps are 1 and 10: 21, 31 and back to 30.
  EXPECT_EQ(play("CEditPopupSlider", {}),
            "next:1, next:5, ?:1, s:3 21 20 20, s:3 31 21 21, s:3 30 31 31, s:5 30 30 30");
  EXPECT_EQ(play("CEditSlider",
                 [](Window& window) {
                   auto* slider = window.Find<CEditSlider>("s");
                   // Set on the control, the increments must reach the field that handles the
                   // keys: 20 + 2 = 22, then 52, then 50.
                   slider->SetMinorIncrement(2);
                   slider->SetMajorIncrement(30);
                 }),
            "next:1, next:5, ?:1, s:3 22 20 20, s:3 52 22 22, s:3 50 52 52, s:5 50 50 50");

  // The keyboard that the program gives to the control is its field's.
  Play(next + "CEditPopupSlider(" + keys + ");", "", {}, [](Window& window) {
    auto* slider = window.Find<CEditPopupSlider>("s");
    // The control accepts the keyboard in its own name and passes it on to its field.
    EXPECT_TRUE(slider->SwitchTarget(true));
    EXPECT_TRUE(slider->GetField()->IsTarget());
  });
}

// Every field and pop-up at rest, under the mouse, pressed, with the keyboard and disabled.
TEST_F(NumberFieldsTest, LookAlike) {
  // With 12 pixels between them the four controls start at x = 10, 112, 174 and 256. The script's
  // 40 is thus in the text field, 190 in the slider's field, 236 on its arrow and 300 in the
  // pop-up.
  const std::string row = R"(
  CFramePane(placement: place_row, spacing: 12) {
    CEditString(width: 90, height: 20);
    CEditNumber(width: 50, number_value: 42);
    CEditPopupSlider(width: 70, slider_value: 60, slider_maximum: 100);
    CRadioPopup(width: 100);
  }
)";
  const std::string tall = R"(
  CFramePane(placement: place_row, spacing: 12) {
    CEditSlider(view_id: 'slider', width: 160, height: 40, slider_value: 30, slider_maximum: 100, text_digits: 3) {
      CStaticText(text: 'Opacity:', frame_interior: 1, text_align_y: kAlign_Center);
    }
    CComboBox(width: 100, combo_editable: true);
    CComboBox(width: 100);
  }
)";
  const auto fill = [](Window& window) {
    // Walks through all views below the window. The function is captured by reference because it
    // calls itself.
    const std::function<void(CView&)> visit = [&](CView& view) {
      // A combo box is a radio pop-up too, so this cast finds both kinds.
      auto* popup = dynamic_cast<CRadioPopup*>(&view);
      for (const char* item : {"Wall", "Floor", "Ceiling"}) {
        if (popup) popup->AddItem(item, false, false);
      }
      if (popup) popup->SetValue(2, false);
      auto* text = dynamic_cast<CEditString*>(&view);
      // A number field is also a text field and has to be left out, or the text would go into it
      // in place of its number.
      if (text && !dynamic_cast<CEditNumber*>(text)) text->SetText("Plane 1");
      for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) visit(*view.GetSubview(i));
    };
    visit(window);
    // The third row is built like the first, so each of its controls shows the disabled look of
    // the one above.
    window.GetSubview(2)->Disable();
  };
  // The pictures are taken in one run, and each state builds on the one before. The mouse is moved
  // away before the first and the third, so that only the keyboard makes a difference there. The
  // click at (20, 150) closes the open slider before the pop-up is tried.
  Play(row + tall + row,
       "click 40 20\nkey Home\nkey Shift+End\nmove 20 200" + Shot("fields") + "move 236 20" +
           Shot("fields-hot") + "click 190 20\nmove 20 150\nwait 100" + Shot("fields-keyboard") +
           "click 236 20" + DesktopShot("fields-slider") + "click 20 150\nclick 300 20\nkey Down" +
           DesktopShot("fields-list"),
       fill, [](Window& window) {
         Looks looks;
         for (const char* name : {"fields", "fields-hot", "fields-keyboard"}) {
           // Only the first and the last row are compared; they hold the same controls, enabled
           // and disabled.
           for (const std::uint32_t row : {0, 2}) LookAt(name, *window.GetSubview(row), looks);
         }
         // Each line is one picture: four enabled controls, then four disabled ones. Under the
         // mouse only the slider's control changes, from c to i. When the keyboard moves to it,
         // the text field goes from a to j and the slider's control gets a third look, k. The
         // disabled ones stay e to h throughout.
         EXPECT_EQ(looks.Take(),
                   "abcdefgh"
                   "abidefgh"
                   "jbkdefgh");
       });
}

}  // namespace
}  // namespace Vantor
