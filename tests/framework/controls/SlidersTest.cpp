// Sliders: what a drag does and tells.
#include <cmath>

#include "framework/controls/CAngleSlider.h"
#include "framework/controls/CEditSlider.h"
#include "framework/controls/CPopupSlider.h"
#include "framework/controls/CTarvexSlider.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using SlidersTest = ControlsTest;

// Positions 0 to 100 lie at x = 16 to 116.
const std::string kSlider =
    "CTarvexSlider(view_id: 's', slider_value: 20, slider_maximum: 100, slider_default: 70);";

// In each entry the value comes first and the value at the start of the drag last; between them,
// s:7 has the value before this change. So "s:7 20 30 20" is a return from 30 to 20. The s:2 comes
// only when the drag ends on another value than it began with.
TEST_F(SlidersTest, TellTheCourseOfADrag) {
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      // On the track: the thumb comes to the mouse.
      {"click 66 16", "s:6 20 20 20, s:7 50 20 20, s:2 50 20 20, s:8 50 20 20"},
      // On the thumb, which is held where it was taken.
      {"drag 37 16 47 16 1", "s:6 20 20 20, s:7 30 20 20, s:2 30 20 20, s:8 30 20 20"},
      {"click 37 16", "s:6 20 20 20, s:8 20 20 20"},
      // Far away it shows the former value, and follows again when the mouse comes back.
      {"move 36 16\npress\nmove 46 16\nmove 46 100\nmove 46 40\nmove 46 100\nrelease",
       "s:6 20 20 20, s:7 30 20 20, s:7 20 30 20, s:7 30 20 20, s:7 20 30 20, s:8 20 20 20"},
      // Pressed beside it, it begins where the mouse enters.
      {"move 66 30\npress\nmove 66 16\nrelease", ""},
      {"doubleclick 36 16", "s:6 20 20 20, s:8 20 20 20, s:6 20 20 20, s:8 20 20 20, s:2 70 20 20"},
  };
  // Value 20 has its thumb at x = 36. Taken at 37, it is held one pixel off its middle, so a drag
  // to 47 gives 30 and not 31.
  for (const auto& [script, log] : cases) EXPECT_EQ(Play(kSlider, script), log) << script;
}

// A step of the thumb draws where it was and where it is, and nothing else.
TEST_F(SlidersTest, DrawOnlyWhatADragChanges) {
  struct Slider : CTarvexSlider {
    using CTarvexSlider::CTarvexSlider;
    void Draw(const CDrawRequest& request) override {
      // Notes how wide a strip each drawing was asked for, then draws as usual.
      widths.push_back(request.GetBounds().GetWidth());
      CTarvexSlider::Draw(request);
    }
    std::vector<std::int32_t> widths;
  };
  Slider* slider = nullptr;
  Play(
      "", "drag 37 16 57 16 2\nmove 200 200",
      [&slider](Window& window) {
        // The window is the parent and so owns the slider; the pointer outside only serves to read
        // the widths after the script.
        slider = new Slider(&window, {10, 10, 123, 22}, 0, 0, CObjID("s"), kSlider_Standard, 0, 0,
                            0, 0, 20, 0, 100);
      },
      [&slider](Window&) {
        // All of it only when it looks pressed, released or left alone.
        const std::vector<std::int32_t>& widths = slider->widths;
        // Without this, the range of the last five below could begin before the vector. Earlier
        // drawings aren't compared, so their number may vary.
        ASSERT_GE(widths.size(), 5U);
        // Each of the two steps moves the thumb by 10 pixels and draws a strip of 17, old and new
        // place together; the full 113 frames them.
        EXPECT_EQ(std::vector(widths.end() - 5, widths.end()),
                  (std::vector<std::int32_t>{113, 17, 17, 113, 113}));
      });
}

// What a message causes may end the drag, the slider or both.
TEST_F(SlidersTest, MayGoInTheMiddle) {
  // Each round deletes the slider at another stage of the same drag. The log isn't compared: what
  // counts is that the drag gets through to its end without the slider.
  for (const char* goneAt : {"s:6", "s:7", "s:2", "s:8"}) {
    Play(kSlider, "drag 37 16 90 16 4", [goneAt](Window& window) {
      window.answer = [&window, goneAt](const std::string&) {
        if (window.log.ends_with(" 20 20") && window.log.find(goneAt) != std::string::npos) {
          delete window.Find<CTarvexSlider>("s");
          // Comes last, because it replaces the very function that is running, and its captures
          // may be gone afterwards.
          window.answer = {};
        }
      };
    });
  }
  // With the pop-up that the slider is in.
  Play(
      "CPopupSlider(view_id: 'p', icon: 'TB_zoom.png', slider_value: 20, slider_maximum: 100);",
      "move 15 15\npress\nwait 100\nmove 60 42\nwait 600\nrelease",
      [](Window& window) {
        window.answer = [&window, isThere = true](const std::string&) mutable {
          const bool goes = window.log.find("p:7") != std::string::npos;
          // The order matters: exchanged first, the flag would be used up by the first message,
          // before any p:7. This way the pane is deleted once, while the slider in its pop-up is
          // being dragged.
          if (goes && std::exchange(isThere, false)) delete window.Find<CPane>("p");
        };
      },
      [](Window& window) { EXPECT_EQ(window.Find<CPane>("p"), nullptr); });
}

TEST_F(SlidersTest, GoBackWhenADragIsBrokenOff) {
  const struct {
    const char* brokenAt;
    const char* log;
  } cases[] = {
      {"s:6 20 20 20", "s:6 20 20 20, s:8 20 20 20"},
      {"s:7 30 20 20", "s:6 20 20 20, s:7 30 20 20, s:7 20 30 20, s:8 20 20 20"},
  };
  for (const auto& [brokenAt, log] : cases) {
    EXPECT_EQ(
        Play(
            kSlider, "drag 37 16 47 16 1",
            [&](Window& window) {
              window.answer = [&window, brokenAt](const std::string&) {
                // The whole entry is compared, so the messages that the cancelling itself causes
                // don't match and don't send it again.
                if (!window.log.ends_with(brokenAt)) return;
                // SendMessageW returns only when the message is dealt with, so the drag is broken
                // off in the midst of its own notification. A value already changed goes back with
                // one more s:7, and no s:2 follows.
                SendMessageW(window.GetHandle(), WM_CANCELMODE, 0, 0);
              };
            },
            [](Window& window) { EXPECT_FALSE(window.Find<CTarvexSlider>("s")->IsPressed()); }),
        log);
  }
}

TEST_F(SlidersTest, TellThatTheyAreHeld) {
  const std::string log = Play(kSlider, "move 36 16\npress\nwait 100\nrelease", [](Window& window) {
    window.Find<CTarvexSlider>("s")->SetTrackIdle(true);
  });
  // Only the beginning and the end are compared, since the number of s:9 between them depends on
  // the time.
  EXPECT_TRUE(log.starts_with("s:6 20 20 20, s:9")) << log;
  EXPECT_TRUE(log.ends_with("s:9, s:8 20 20 20")) << log;

  // Whichever part of a control is held, its label too.
  for (const char* place : {"100 42", "20 20"}) {
    const std::string parts = Play(
        "CEditSlider(view_id: 's', width: 160, height: 40, slider_maximum: 100)"
        " { CStaticText(text: 'Size', frame_interior: 1); }",
        std::string("move ") + place + "\npress\nwait 100\nrelease",
        [](Window& window) { window.Find<CEditSlider>("s")->SetTrackIdle(true); });
    EXPECT_NE(parts.find(":9"), std::string::npos) << parts;
  }
}

TEST_F(SlidersTest, KeepAValueBetweenTwoPlaces) {
  const std::string fine =
      "CTarvexSlider(view_id: 's', slider_value: 457, slider_maximum: 1000,"
      " slider_positions: 101);";
  // With 101 positions for 0 to 1000 a place is worth 10, and 457 is shown at 46, which is x = 62.
  // The click takes the thumb without moving it, so the value isn't rounded to 460.
  EXPECT_EQ(Play(fine, "click 62 16"), "s:6 457 457 457, s:8 457 457 457");
}

TEST_F(SlidersTest, BendTheirScale) {
  // With Shift the double click sets 60, the value given before the script, and not the slider's
  // default of 70.
  Play(
      kSlider, "hold Shift\ndoubleclick 36 16\nlet Shift",
      [](Window& window) { window.Find<CTarvexSlider>("s")->SetShiftDefaultValue(60); },
      [](Window& window) {
        auto* slider = window.Find<CTarvexSlider>("s");
        EXPECT_EQ(slider->GetValue(), 60);
        // One function serves both directions and must be its own inverse. On a track of 100,
        // position 50 gives 100 * 50 * 50 / 10000 = 25, and back 100 * sqrt(0.25) = 50. Positions
        // count from the start of the track, hence the "first" added in the checks.
        slider->SetValueMapping([](std::int32_t& position, CNumber& value, bool toValue,
                                   const CSliderControl& control, std::int32_t length) {
          const CNumber maximum = control.GetMaximum();
          if (toValue) {
            value = maximum * position * position / (length * length);
          } else {
            position = static_cast<std::int32_t>(length * std::sqrt(value / maximum));
          }
        });
        const std::int32_t first = slider->GetTrackRange().first;
        EXPECT_EQ(slider->ValueToPosition(25), first + 50);
        EXPECT_EQ(slider->PositionToValue(first + 50), 25);
        // From 60 this would lead to -10; the value stops at the minimum, so the thumb stands at
        // the start of the track.
        slider->StepBack(70);
        EXPECT_EQ(slider->GetThumbPosition(), first);
      });
}

TEST_F(SlidersTest, ShowTheProgramsColors) {
  Play(kSlider, "move 200 200" + Shot("controls-slider-colors"), [](Window& window) {
    auto* slider = window.Find<CTarvexSlider>("s");
    slider->SetFill(kSliderFill_Custom, {}, {}, false);
    EXPECT_EQ(slider->GetFillColor(0.5), CColor(128, 128, 128));
    // The hook takes over from the fill's own colors. A place of exactly 0.5 belongs to the second
    // half.
    slider->SetFillHook(
        [](double place, const CTarvexSlider&) {
          return place < 0.5 ? CColor(255, 0, 0) : CColor(0, 0, 255);
        },
        false);
    EXPECT_EQ(slider->GetFillColor(0.2), CColor(255, 0, 0));
    slider->SetTicks(kTicks_OneLoc, 50, false);
  });
}

TEST_F(SlidersTest, PointLikeADial) {
  const auto play = [](const std::string& keys, const std::string& script) {
    return Play("CAngleSlider(view_id: 'a', slider_maximum: 360, " + keys + ");", script);
  };
  // 90 points up and 180 to the left, counterclockwise, so a click at the left edge turns the dial
  // from 90 to 180.
  EXPECT_EQ(play("slider_value: 90", "click 12 28"),
            "a:6 90 90 90, a:7 180 90 90, a:2 180 90 90, a:8 180 90 90");
  // Clockwise from noon, on three quarters of the dial.
  const std::string gauge =
      "angle_slider_clockwise: true, angle_offset: -90, angle_range: 270, slider_value: 0";
  // The click is to the right, 90 degrees clockwise from noon. On a range of 270 that is a third,
  // and a third of 360 is 120.
  EXPECT_TRUE(play(gauge, "click 40 28").starts_with("a:6 0 0 0, a:7 120 0 0"));

  // 355 and a step of 10 make 365, which goes round to 5, or stays at 360 when the value is
  // pinned.
  for (const auto& [pins, end] : {std::pair{false, 5.0}, std::pair{true, 360.0}}) {
    Play("CAngleSlider(view_id: 'a', slider_maximum: 360, slider_value: 355" +
             std::string(pins ? ", angle_slider_pin_value: true);" : ");"),
         "", {}, [end](Window& window) {
           auto* slider = window.Find<CAngleSlider>("a");
           slider->Step(10);
           EXPECT_EQ(slider->GetValue(), end);
         });
  }
}

TEST_F(SlidersTest, OpenFromAButton) {
  const std::string button =
      "CPopupSlider(view_id: 'p', icon: 'TB_zoom.png', button_style: kButtonStyle_Bevel,"
      " slider_value: 20, slider_maximum: 100, minor_increment: 2, major_increment: 20);";
  // A long press chooses, and the slider closes.
  const std::string chosen = Play(
      button, "move 20 20\npress\nwait 300\nmove 20 42\nmove 60 42\nwait 600\nrelease", {},
      [](Window& window) { EXPECT_FALSE(window.Find<CPopupSlider>("p")->GetPopup()->IsOpen()); });
  // The values on the way depend on how the mouse passes over the slider, so only the start and
  // the final 38 are compared.
  EXPECT_TRUE(chosen.starts_with("p:6 20 20 20, p:7")) << chosen;
  EXPECT_TRUE(chosen.ends_with("20 20, p:8 38 20 20")) << chosen;

  // Also in a pane that can't pass the keyboard on.
  EXPECT_EQ(Play("CPane() {" + button + "}", "move 20 20\npress\nmove 60 42\nwait 600\nrelease"),
            "p:6 20 20 20, p:7 38 20 20, p:2 38 20 20, p:8 38 20 20");

  // A quick click leaves it open for the keys, a second one closes it.
  EXPECT_EQ(Play(button,
                 "click 20 20\nwait 600" + DesktopShot("slider-popup") +
                     "key Right\nkey Shift+Up\nwait 100\nclick 20 20",
                 {},
                 [](Window& window) {
                   EXPECT_FALSE(window.Find<CPopupSlider>("p")->GetPopup()->IsOpen());
                   EXPECT_EQ(window.Find<CPopupSlider>("p")->GetValue(), 42);
                 }),
            "p:3 22 20 20, p:3 42 22 22");

  // Where it lies beneath the mouse, it follows that only from a drag on.
  const std::string beneath =
      "CPopupSlider(view_id: 'p', icon: 'TB_zoom.png', slider_value: 20, slider_maximum: 100,"
      " popup_pos_y: 0);";
  EXPECT_EQ(Play(beneath, "click 20 20\nwait 600"), "");
  EXPECT_EQ(Play(beneath, "doubleclick 20 20\nwait 600"), "");
  // Two pixels of movement while pressed don't count as a drag yet; the 40 in the next line do.
  EXPECT_EQ(Play(beneath, "move 20 20\npress\nwait 100\nmove 22 20\nwait 600\nrelease"), "");
  EXPECT_NE(Play(beneath, "drag 20 20 60 24"), "");

  // What the program sets meanwhile, the open slider knows.
  EXPECT_EQ(Play(button, "click 20 20\nwait 600\nkey Right\nkey Shift+Up",
                 [](Window& window) {
                   window.answer = [&window](const std::string&) {
                     window.Find<CPopupSlider>("p")->SetValues(50, 0, 60);
                     window.answer = {};
                   };
                 }),
            "p:3 22 20 20, p:3 60 50 50");
}

}  // namespace
}  // namespace Vantor
