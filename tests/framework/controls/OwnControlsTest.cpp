// What a program can change in the controls by classes of its own.
#include "framework/controls/CComboBox.h"
#include "framework/controls/CEditNumber.h"
#include "framework/controls/CEditPopupSlider.h"
#include "framework/controls/CPopupSlider.h"
#include "framework/controls/CSizeBarTracker.h"
#include "framework/controls/CSliderTracker.h"
#include "framework/controls/CTabPane.h"
#include "framework/controls/CTabbedFrame.h"
#include "framework/controls/CToolButton.h"
#include "framework/controls/CWellPopup.h"
#include "framework/draw/CDrawTools.h"
#include "framework/menus/CKeyboardMessage.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// An entry is added only if the log doesn't already end with it, so the log shows changes and not
// how often a control was painted. Plain text is compared: an entry that is the tail of the one
// before, as "hot" after "selected and hot", counts as a repetition too.
struct OwnControlsTest : ControlsTest {
  static void Log(CView& view, const std::string& entry) {
    // The cast is to a reference, so a view in another kind of window than the test's Window
    // throws std::bad_cast.
    auto& window = dynamic_cast<Window&>(*view.GetWindow());
    if (!window.log.ends_with(entry)) window.Log(entry);
  }
};

// Buttons

struct Tool : CToolButton {
  using CToolButton::CToolButton;
  // The three faces report a word and don't call the base class, so the log tells which face the
  // button chose and nothing of its normal look is drawn.
  void DrawNormal(bool rollover) override { Tell(rollover ? "hot" : "normal"); }
  void DrawSelected(bool rollover) override { Tell(rollover ? "selected and hot" : "selected"); }
  void DrawDisabled() override { Tell("disabled"); }
  void Tell(const char* face) { OwnControlsTest::Log(*this, face); }
};
// The string is the word by which the layout text in the test names this class; the two must
// agree.
const OwnBuilder<Tool, CToolButton> toolBuilder("Tool");

TEST_F(OwnControlsTest, ButtonsHaveOtherFaces) {
  // Group and tools are given the address of what they belong to. Locals go in reverse order, so
  // no tool outlives its group and no group its set.
  CToolSet set(CObjID("set"));
  CToolGroup group(&set, CObjID("set"));
  const CTool first(&group, "TB_hand.png", CObjID("first"));
  const CTool second(&group, "TB_zoom.png", CObjID("second"));
  // The click turns "hot" into "selected and hot", moving away leaves "selected", and the last
  // "disabled" comes from the closing function, which runs after the script.
  EXPECT_EQ(
      Play("Tool(tool_set: 'set', view_id: 'second');", "move 20 20\nclick 20 20\nmove 200 200", {},
           [](Window& window) {
             auto* button = window.Find<CToolButton>("second");
             button->Disable();
             button->RefreshAll(true);
           }),
      "disabled, normal, hot, selected and hot, selected, disabled");
}

struct Well : CWellPopup {
  using CWellPopup::CWellPopup;
  // The base class isn't called, so the log's single entry stands for the whole effect of the
  // click.
  void Click(CKeyModifiers, double) override { OwnControlsTest::Log(*this, "own click"); }
};
const OwnBuilder<Well, CWellPopup> wellBuilder("Well");

TEST_F(OwnControlsTest, WellsHaveOtherClicks) {
  EXPECT_EQ(Play("Well(view_id: 'well', width: 60, height: 20);", "click 20 20"), "own click");
}

// Bars

struct SteppedBar : CVerticalSizeBar {
  using CVerticalSizeBar::CVerticalSizeBar;

  struct Tracker : CSizeBarTracker {
    using CSizeBarTracker::CSizeBarTracker;
    // Integer division cuts towards zero, so 24 and -20 become 0 and -40 becomes -25. The base
    // class gets the rounded delta and has the last word.
    std::int32_t ConstrainDelta(std::int32_t delta) const override {
      return CSizeBarTracker::ConstrainDelta(delta / 25 * 25);
    }
  };
  // The way the steps get into a drag: the bar hands its caller a tracker of its own class through
  // the base type, and gives up ownership with it.
  std::unique_ptr<CSizeBarTracker> MakeTracker(const CMouseButtonEvent&) override {
    return std::make_unique<Tracker>(*this);
  }
  // Gets one neighbour and its new frame at a time. The base class does the work first; the logged
  // width is that of the frame passed in, not one read back from the view.
  void ApplyNeighbourFrame(CView* view, const CRect& frame) override {
    CVerticalSizeBar::ApplyNeighbourFrame(view, frame);
    OwnControlsTest::Log(*this, std::to_string(frame.GetWidth()));
  }
};
const OwnBuilder<SteppedBar, CVerticalSizeBar> barBuilder("SteppedBar");

// The mouse goes 40 to the left in four moves, so the deltas are -10, -20, -30 and -40, rounded to
// 0, 0, -25 and -25. The left pane shrinks from 100 to 75 and the right one grows to 125.
TEST_F(OwnControlsTest, SizeBarsGoInSteps) {
  EXPECT_EQ(Play("CPane(placement: place_row, spacing: 0) {"
                 "CPane(view_id: 'a', width: 100, height: 80);"
                 "SteppedBar(height: 80, left_id: 'a', right_id: 'b');"
                 "CPane(view_id: 'b', width: 100, height: 80); }",
                 "drag 113 40 73 40 4"),
            "75, 125");
}

// Sliders

struct PlainSlider : CCustomSlider {
  using CCustomSlider::CCustomSlider;

  // Lets go in the middle.
  struct Tracker : CSliderTracker {
    explicit Tracker(PlainSlider& slider) : CSliderTracker(slider), slider(slider) {}
    // The base class must come first, since it brings the value up to date that is then compared.
    // False ends the drag: the moves would give 30, 60 and 90, but at 60 the tracking stops, and
    // 90 is missing from the expected log.
    bool Moved(bool moved, bool modifiersChanged) override {
      return CSliderTracker::Moved(moved, modifiersChanged) && slider.GetValue() < 50;
    }
    PlainSlider& slider;
  };
  // The tracker is a temporary that lives until Track returns, so its reference to the slider is
  // needed no longer than the drag.
  void HandlePrimaryDown(const CMouseButtonEvent& event) override { Tracker(*this).Track(event); }

  // One pixel for each value from 0 to 100. The ends are 5 pixels inside the width of 111 because
  // the thumb reaches 5 to the left and 6 to the right: at 5 it covers 0 to 11, at 105 it covers
  // 100 to 111.
  Range GetTrackRange() const override { return {5, 105}; }
  CRect GetTrackRect() const override { return {0, 8, 111, 12}; }
  CRect GetThumbRect(std::int32_t position) const override {
    return {position - 5, 0, position + 6, 20};
  }

  void Draw(const CDrawRequest& request) override {
    // Starts the account for this drawing. The base class calls the three part functions below,
    // each of which takes its region off, so nothing may remain afterwards; a remainder would be a
    // gap.
    left = request.GetRegion();
    CCustomSlider::Draw(request);
    EXPECT_TRUE(left.IsEmpty());
  }
  void Fill(const CDrawRequest& request, const CBrush* brush) {
    // What a part is asked to draw must still be undrawn. Only the bounds are compared, so this
    // finds an overlap that changes the outline of the region.
    EXPECT_TRUE(IntersectRegions(request.GetRegion(), left).GetBounds() == request.GetBounds());
    // Taken off at once, so that the next part is measured against what the earlier ones left.
    left.Subtract(request.GetRegion(), left);
    // Fills the whole control for every part. Only if the drawing is confined to the part's own
    // region do the other parts keep their colors in the picture.
    GetPort()->FillRect(GetBounds(), *brush);  // more than it should
  }
  void DrawThumb(const CDrawRequest& request, const CRect&, std::int32_t) override {
    Fill(request, CDrawTools::Get()->GetSelectionBrush());
  }
  void DrawTrack(const CDrawRequest& request, const CRect&) override {
    Fill(request, CDrawTools::Get()->GetShadowBrush());
  }
  void DrawBackground(const CDrawRequest& request) override {
    Fill(request, CDrawTools::Get()->GetWhiteBrush());
  }
  CRegion left;  // to be drawn
};
const OwnBuilder<PlainSlider, CCustomSlider> sliderBuilder("PlainSlider");

// The slider lies at x = 10, so 15 is value 0 and a pixel is a value. The drawing checks in Draw
// and Fill run along with each step of the drag.
TEST_F(OwnControlsTest, SlidersDrawNoPixelTwice) {
  EXPECT_EQ(Play("PlainSlider(view_id: 's', width: 111, height: 20, slider_maximum: 100);",
                 "drag 15 20 105 20 3" + Shot("controls-own-slider")),
            "s:6 0 0 0, s:7 30 0 0, s:7 60 30 0, s:2 60 0 0, s:8 60 0 0");
}

struct MarkedSlider : CTarvexSlider {
  using CTarvexSlider::CTarvexSlider;
  // Five pixels wide around the position, since the right edge is exclusive: position 50 gives 48
  // to 53. It ends where the fill begins, so the tick stands above the fill and doesn't cover it.
  CRect GetTickRect(std::int32_t position) const override {
    return {position - 2, GetBounds().top, position + 3, GetFillRect().top};
  }
  void DrawTick(const CDrawRequest&, const CRect& tick) override {
    GetPort()->FillRect(tick, CBrush(CColor(0xFFFF0000)));
  }
};
const OwnBuilder<MarkedSlider, CTarvexSlider> markedBuilder("MarkedSlider");

struct NumberButton : CPopupSlider {
  using CPopupSlider::CPopupSlider;
  // Draws the value in place of an icon, which is why the layout text below names none.
  void DrawIcon(const CDrawRequest&, const CRect& content) override {
    GetPort()->DrawTextInRect(FormatNumber(GetValue(), 0, false), content, *GetFont(),
                              kAlign_Center, kAlign_Center);
    // The & binds before the ?:, so this tests the one state bit. It is set while the slider is
    // open, and Log folds repeated paints into one entry.
    OwnControlsTest::Log(*this, GetState() & kPressed ? "open" : "closed");
  }
};
const OwnBuilder<NumberButton, CPopupSlider> numberBuilder("NumberButton");

TEST_F(OwnControlsTest, SlidersHaveOtherMarks) {
  EXPECT_EQ(Play("MarkedSlider(slider_maximum: 100, slider_fill: kSliderFill_GradientRGB,"
                 " slider_ticks: kTicks_OneLoc, slider_tick_loc: 50);"
                 "NumberButton(slider_value: 42, slider_maximum: 99, interior_width: 30,"
                 " button_style: kButtonStyle_Bevel);",
                 "click 20 40\nwait 600\nclick 20 40\nmove 200 200" + Shot("controls-own-marks")),
            "closed, open, closed");
}

// Fields

TEST_F(OwnControlsTest, NumberFieldsHaveTheirOwnTexts) {
  // One field goes through all the steps, so each expected text rests on the settings made before
  // it; the order can't be changed freely.
  Play("CEditNumber(view_id: 'n', width: 80, number_maximum: 100);", "", {}, [](Window& window) {
    auto* field = window.Find<CEditNumber>("n");
    const auto text = [field] { return std::string(field->GetText().GetUTF8()); };
    field->SetDecimal(true);
    field->SetValue(7.5);
    EXPECT_EQ(text(), "7.5");
    field->SetFixedDecimal(true);
    field->SetShowPlus(true);
    EXPECT_EQ(text(), "+7.50");
    field->SetDecimalDigits(3);
    EXPECT_EQ(text(), "+7.500");
    // Without decimals 7.5 is shown as 8, padded with zeros to three digits.
    field->SetDecimal(false);
    field->SetPadInteger(true);
    EXPECT_EQ(text(), "+008");
    // The lower maximum pulls the value down from 8 to 5. The width stays at three digits although
    // the maximum now has one.
    field->SetMaximum(5);
    EXPECT_EQ(text(), "+005");

    // A hook may leave the rest to the one before it.
    field->SetFormatHook([](CEditNumber&, CString& shown, const CNumber& value) {
      // The text is set only when the hook also returns true; false leaves the value to the
      // field's own format.
      if (value == 4) shown = "four";
      return value == 4;
    });
    // The former hook is captured while the argument is built, before the new one is installed.
    // Asked for inside the function, it would be the new hook itself, which would call itself
    // without end.
    field->SetFormatHook(
        [former = field->GetFormatHook()](CEditNumber& self, CString& shown, const CNumber& value) {
          // So 3 is answered here, 4 by the former hook, and 2 by neither: it gets the field's own
          // format, "+002".
          if (value != 3) return former(self, shown, value);
          shown = "three";
          return true;
        });
    // The way back from text to value. UpdateValue below gets 4 from the shown "four", which is no
    // number by itself.
    field->SetParseHook([](CEditNumber&, const CString& typed, CNumber& value) {
      if (typed == CString("four")) value = 4;
      return typed == CString("four");
    });
    field->SetValue(3);
    EXPECT_EQ(text(), "three");
    field->SetValue(4);
    EXPECT_EQ(text(), "four");
    EXPECT_EQ(field->UpdateValue(), 4);
    field->SetValue(2);
    EXPECT_EQ(text(), "+002");
  });
}

struct DoublingSlider : CEditPopupSlider {
  using CEditPopupSlider::CEditPopupSlider;
  void StepUp(bool major) override {
    // Both branches must be void for this to compile. Only the minor step is replaced; the major
    // one stays with the base class.
    major ? CEditPopupSlider::StepUp(true) : AssignValue(GetValue() * 2);
  }
  void StepDown(bool) override { AssignValue(GetValue() / 2); }
};
const OwnBuilder<DoublingSlider, CEditPopupSlider> doublingBuilder("DoublingSlider");

// The value goes 8, 16, 32 with the two plain keys, then 42 with the base class's major step of
// 10, and half of that is 21.
TEST_F(OwnControlsTest, FieldsWithASliderHaveOtherSteps) {
  Play("DoublingSlider(view_id: 's', width: 80, slider_value: 8, slider_maximum: 100);",
       "key Up\nkey Up\nkey Shift+Up\nkey Down", {},
       [](Window& window) { EXPECT_EQ(window.Find<CEditPopupSlider>("s")->GetValue(), 21); });
}

struct DigitBox : CComboBox {
  using CComboBox::CComboBox;
  // Only narrows the base class's choice: a character it refuses stays refused, digit or not.
  bool AcceptChar(const CKeyboardMessage& key) const override {
    return CComboBox::AcceptChar(key) && (key.GetStroke().IsDigit() || key.IsChar('+'));
  }
  // True takes the key away from the field. The '+' passes AcceptChar and is stopped here, so
  // "1a2+3" loses the 'a' to one function and the '+' to the other.
  bool FilterKey(const CKeyboardMessage& key) const override {
    return key.IsChar('+') || CComboBox::FilterKey(key);
  }
  // An 'x' empties the field and counts as handled, though AcceptChar would refuse it as text. So
  // "12x3" leaves only the "3" typed after it.
  bool HandleEditKey(const CKeyboardMessage& key, bool& passOn) override {
    if (!key.IsChar('x')) return CComboBox::HandleEditKey(key, passOn);
    SetEditText("", false, true);
    return true;
  }
};
const OwnBuilder<DigitBox, CComboBox> digitBuilder("DigitBox");

TEST_F(OwnControlsTest, ComboBoxesChooseTheirKeys) {
  for (const auto& [typed, text] : {std::pair{"1a2+3", "123"}, std::pair{"12x3", "3"}}) {
    Play("DigitBox(view_id: 'c', width: 120, combo_editable: true);", std::string("type ") + typed,
         {}, [text = text](Window& window) {
           EXPECT_EQ(window.Find<CComboBox>("c")->GetEditText(), CString(text));
         });
  }
}

// Tabs

// All tabs are equally wide, from one end to the other.
struct EvenTabs : CTabbedFrame {
  using CTabbedFrame::CTabbedFrame;
  void LayoutTabs() override {
    CRect place = GetStripRect();
    // Hidden tabs don't count: a strip of 300 gives three tabs 100 each and, with one hidden, two
    // tabs 150 each. A remainder of the division stays free at the right end.
    const std::int32_t width = place.GetWidth() / static_cast<std::int32_t>(CountShownTabs());
    // Tabs are numbered from 1, and a null past the last one ends the loop. A hidden tab keeps its
    // number but moves the place no further.
    for (std::uint32_t i = 1; CTabbedPane* tab = GetTab(i); ++i) {
      if (!tab->IsTabShown()) continue;
      place.right = place.left + width;
      tab->SetTabRect(place);
      place.left += width;
    }
  }
  // The mouse finds a tab exactly where LayoutTabs put it, so neighbours leave no gap between
  // them.
  CRect GetHitRect(const CTabbedPane& tab) const override { return tab.GetTabRect(); }
  // The grey must come before the tabs, or it would cover them; tabs that are neither selected nor
  // hot add only their title to it.
  void DrawStrip(const CRegion& region) override {
    GetPort()->FillRegion(region, *CDrawTools::Get()->GetGreyBrush());
    DrawTabs();
  }
  void DrawTab(const CTabbedPane& tab, bool selected, bool) override {
    const bool isLight = selected || IsHotTab(tab);
    if (isLight) GetPort()->FillRect(tab.GetTabRect(), *CDrawTools::Get()->GetWhiteBrush());
    GetPort()->DrawTextInRect(tab.GetTitle(), tab.GetTabRect(), *GetFont(), kAlign_Center,
                              kAlign_Center);
  }
  void DrawBody(const CRegion& region) override {
    GetPort()->FillRegion(region, *CDrawTools::Get()->GetWhiteBrush());
  }
};
const OwnBuilder<EvenTabs, CTabbedFrame> tabsBuilder("EvenTabs");

TEST_F(OwnControlsTest, TabsHaveAnotherLook) {
  Play(
      "EvenTabs(view_id: 'tabs', width: 300, height: 80, placement: place_offscreen, case_id: '1')"
      " { CTabbedPane(view_id: '1', title: 'One'); CTabbedPane(view_id: '2', title: 'Two');"
      " CTabbedPane(view_id: '3', title: 'Three'); }",
      "click 290 20\nmove 50 20" + Shot("controls-own-tabs"), {}, [](Window& window) {
        auto* tabs = window.Find<CTabbedFrame>("tabs");
        EXPECT_EQ(tabs->GetCurrentCaseID(), CObjID("3"));
        // Hiding the current tab makes the second one current. The two left are 150 wide, so x =
        // 290, where the third was, now belongs to the second.
        tabs->ShowTabByID(CObjID("3"), false);
        EXPECT_EQ(tabs->CountShownTabs(), 2U);
        EXPECT_EQ(tabs->GetCurrentCaseID(), CObjID("2"));
        EXPECT_EQ(tabs->FindTabAt({290, 10}), tabs->GetTab(2));
      });
}

// A dock, a host and contents for tab panes

struct Dock : CPane, CTabDock {
  using CPane::CPane;
  // Leaves 20 pixels free above the panel, so one of 200 by 60 gets the frame {0, 20, 200, 80}.
  CRect GetPanelRect(std::int32_t width, std::int32_t height) const override {
    return {0, 20, width, 20 + height};
  }
  CTabPane* GetCurrentPanel() const override { return current; }
  // The former panel is hidden before the new one shows, so one is visible at a time. The new
  // panel must not be null.
  void SetCurrentPanel(CTabPane* panel) override {
    if (current) current->Hide();
    current = panel;
    current->Show();
  }
  void UpdateTabs() override { ++updates; }
  bool ReportsPanelSizes() const override { return true; }
  bool KeepsPanelHeights() const override { return true; }
  CTabPane* current = nullptr;
  int updates = 0;
};
const OwnBuilder<Dock, CPane> dockBuilder("Dock");

struct Host : CTabHost {
  std::uint32_t GetIndex() const override { return index; }
  void SetIndex(std::uint32_t present) override { index = present; }
  CPoint GetSize() const override { return size; }
  void SetSize(const CPoint& present) override { size = present; }
  void SetSizes(const CPoint& present, const CPoint& least, const CPoint& most) override {
    size = present;
    minimum = least;
    maximum = most;
  }
  // Called with the panel while it is being built and with null when it is deleted, so the host
  // has to outlive the panel.
  void SetPanel(CTabPane* present) override { panel = present; }
  std::uint32_t index = 7;
  CPoint size, minimum, maximum;
  CTabPane* panel = nullptr;
};

TEST_F(OwnControlsTest, DocksShowPanels) {
  // Declared outside Play, so that it still exists when the window and its panel go.
  Host host;
  Play("", "", {}, [&host](Window& window) {
    CViewParams params;
    // The host must be in the parameters before the build, since the panel takes its index from
    // there: 7 makes its ID kTabPane + 7.
    params.SetTabHost(&host);
    params.BuildWindow(
        "CDialog() { Dock(view_id: 'dock', width: 300, height: 100, placement: place_column, "
        "child_horizontal: align_left)"
        " { CTabPane(width: 200, height: 60, panel_min_x: 40, panel_max_y: 90); } }",
        window);
    auto* dock = window.Find<Dock>("dock");
    CTabPane* panel = host.panel;
    ASSERT_EQ(panel, dock->GetSubview(0));
    EXPECT_EQ(panel->GetFrame(), (CRect{0, 20, 200, 80}));
    EXPECT_EQ(panel->GetID().GetValue(), kTabPane.GetValue() + 7);
    // Limits the layout doesn't name come from the panel's own size: the least height is its 60
    // and the greatest width its 200.
    EXPECT_EQ(host.minimum, (CPoint{40, 60}));
    EXPECT_EQ(host.maximum, (CPoint{200, 90}));
    panel->SetIndex(2);
    EXPECT_EQ(host.index, 2U);

    panel->Select();
    panel->Select();
    EXPECT_TRUE(panel->IsShown());
    // The second Select finds the panel already current and causes no further update.
    EXPECT_EQ(dock->updates, 1);
    panel->SetFrame({0, 20, 150, 50});
    panel->ResizeWithParent({});
    // The frame was set to a height of 30, but the dock says that it keeps panel heights, so the
    // host is told the new width with the old 60.
    EXPECT_EQ(host.size, (CPoint{150, 60}));
    delete panel;
    EXPECT_EQ(host.panel, nullptr);
  });
}

struct Content : CPane, CTabContent {
  Content(CView* parent, bool& exists)
      : CPane(parent, {0, 0, 10, 10}, 0, 0, CObjID()), exists(exists) {
    exists = true;
  }
  ~Content() override { exists = false; }
  // Fills the parent, so the frame checked after the window's resize proves that the enclosure
  // called this.
  void LayOut() override { SetFrame(GetParentView()->GetBounds()); }
  bool& exists;
};

TEST_F(OwnControlsTest, EnclosuresOwnTheirContent) {
  bool exists = false;
  Play("CTabEnclosurePane(view_id: 'e', height: 50, view_binding: kBind_Sizeable);", "", {},
       [&exists](Window& window) {
         auto* pane = window.Find<CTabEnclosurePane>("e");
         // Through this type GetSize and GetWindow are the enclosure's functions, whatever the
         // pane itself offers under these names.
         CTabEnclosure& enclosure = *pane;
         // The content is a subview of the pane and also owned by it through the pointer. The flag
         // lives outside both, so it can be read after the delete.
         pane->SetContent(std::make_unique<Content>(pane, exists));
         window.SetClientSize(500, 400);
         const CPoint size = enclosure.GetSize();
         EXPECT_GT(size.x, 206);
         EXPECT_EQ(pane->GetSubview(0)->GetFrame(), (CRect{0, 0, size.x, size.y}));
         EXPECT_EQ(enclosure.GetWindow(), &window);
         delete pane;
         EXPECT_FALSE(exists);
       });
}

}  // namespace
}  // namespace Vantor
