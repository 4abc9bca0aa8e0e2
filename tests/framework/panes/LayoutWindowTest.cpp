// A window made of a layout: every way to arrange and align views in one picture.
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/panes/CCheckButton.h"
#include "framework/panes/CPushButton.h"
#include "framework/panes/CStaticText.h"
#include "framework/window/CDialog.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

// Shows where it lies by its colour.
class Patch : public CPane {
 public:
  // White stands in when the layout gives no colour. The text may be missing too, as with the
  // patches that hold others; they draw an empty name.
  Patch(CView* parent, CViewParams& params)
      : CPane(parent, params), color_(params.GetColor1(0xFFFFFF)), name_(params.GetText({})) {}
  void Draw(const CDrawRequest&) override {
    GetPort()->FillRect(GetBounds(), CBrush(CColor(color_)));
    GetPort()->DrawTextInRect(name_, GetBounds(), *GetFontByCode(18), kAlign_Center, kAlign_Center);
  }

 private:
  std::uint32_t color_;
  CString name_;
};

}  // namespace

// The unnamed namespace is closed for this, because a template can be specialized only in a
// namespace that encloses it. It also has to come before patchBuilder, the first to use the
// builder for Patch.
template <>
class CPaneBuilder<Patch> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override { return new Patch(parent, params); }
};

namespace {

// Nothing refers to this object again: constructing it, before the tests run, is what makes the
// name Patch usable in layouts.
const CPaneBuilder<Patch> patchBuilder("Patch");

// Every placement, alignment, margin and offset.
constexpr const char* kEverything = R"(
gSpace = 4;
CDialog(window_title: 'Layout', window_features: kWin_CanMove + kWin_CanClose, margin: 8,
        spacing: 6) {
  text_font = kFont_UISmallBold;

  CStaticText(text: 'Row: left, middle, proportional, fill, right');
  Patch(width: 400, height: 64, placement: place_row, margin: 4, color1_r: 205, color1_g: 205,
        color1_b: 205) {
    width = 48; height = 16; color1_r = 255; color1_g = 190; color1_b = 110;
    Patch(text: 'left', horizontal: align_left, vertical: align_top);
    Patch(text: 'middle', horizontal: align_center, vertical: align_center);
    Patch(text: 'prop.', horizontal: align_proportional, vertical: align_bottom);
    Patch(text: 'fill', horizontal: align_fill, vertical: align_fill);
    Patch(text: 'right', horizontal: align_right, top_offset: 6);
  }

  CPane(placement: place_row, spacing: 10) {
    Patch(width: 130, height: 150, margin: 10, margin_top: 4, color1_r: 205, color1_g: 205,
          color1_b: 205) {
      width = 60; height = 16; color1_r = 150; color1_g = 205; color1_b = 255;
      Patch(text: 'inset', vertical: align_top, inset: 12);
      Patch(text: 'fill', horizontal: align_fill, vertical: align_fill);
      Patch(text: 'middle', horizontal: align_center, vertical: align_center);
      Patch(text: 'right', horizontal: align_right, vertical: align_bottom, left_offset: 6);
    }
    Patch(width: 100, height: 150, placement: place_offscreen, margin_width: 6, margin_height: 12,
          color1_r: 205, color1_g: 205, color1_b: 205) {
      color1_r = 170; color1_g = 230; color1_b = 150;
      Patch(text: 'behind the next', view_invisible: true);
      Patch(text: 'offscreen');
    }
    CPane(width: 140, vertical: align_top, spacing: 6, child_vertical: align_top) {
      CRadioButton(button_label: '&Radio', button_value: kOn);
      CCheckButton(button_label: 'Chec&k', tri_state: true, button_value: kNeutral, view_id: 'test/check');
      CStaticText(width: 130, static_wrap: true,
                  text: '$$$/Test/Note=A longer text in as many lines as it needs');
      CPushButton(button_label: '&Apply', view_id: 'test/apply', default_button: true,
                  view_tip: 'Does it');
    }
  }
}
)";

class LayoutWindowTest : public ProcessFixture {};

// In the layout, assignments within braces, such as width = 48, set defaults for the views that
// follow there, and a view's own arguments come on top. That is why the small patches name little
// more than their alignment.
TEST_F(LayoutWindowTest, IsAsTheLayoutSays) {
  // Built without a parent, the dialog belongs to the caller, and its views go with it.
  const std::unique_ptr<CView> view(CViewParams().Build(kEverything));
  auto* dialog = dynamic_cast<CDialog*>(view.get());
  ASSERT_TRUE(dialog);
  dialog->Open();
  // Painting comes through the message queue, so the events are worked off before the picture is
  // taken.
  HandleAll();
  SavePicture("layout", Platform::ClientPicture(dialog->GetHandle()));

  EXPECT_EQ(dialog->GetTitle(), "Layout");
  // The width comes from the widest row: 400 for the first patch and a margin of 8 on both sides
  // make 416. The second row needs just 130 + 10 + 100 + 10 + 140 = 390.
  EXPECT_EQ(dialog->GetClientSize(), (CPoint{416, 255}));
  auto* apply = dynamic_cast<CPushButton*>(dialog->FindSubview(CObjID("test/apply"), true));
  ASSERT_TRUE(apply);
  // The ampersand stays in the text; the letter behind it becomes the mnemonic.
  EXPECT_EQ(apply->GetText(), "&Apply");
  EXPECT_TRUE(apply->IsDefault());
  EXPECT_EQ(apply->GetMnemonic(), 'A');
  EXPECT_EQ(apply->FindTip(kTip_Always, kTip_Always)->GetText(), "Does it");
  // The layout gives the button no height, so it has to get its natural one.
  EXPECT_EQ(apply->GetBounds().GetHeight(), apply->GetNaturalSize().y);
  auto* check = dynamic_cast<CCheckButton*>(dialog->FindSubview(CObjID("test/check"), true));
  ASSERT_TRUE(check);
  EXPECT_EQ(check->GetValue(), kNeutral);
  // The column is 140 wide, but a check button isn't stretched to fill it.
  EXPECT_EQ(check->GetBounds().GetWidth(), check->GetNaturalSize().x);
}

// The layout is smaller than the window has been before: its views follow.
TEST_F(LayoutWindowTest, FillsAWindowThatHasItsPlace) {
  class Dialog : public CDialog {
   public:
    explicit Dialog(CExecutable* parent)
        : CDialog(parent, kWin_CanMove, {kWinState_Normal, {50, 60, 450, 360}}, CObjID()) {}
    // Dispose is called here because by the time the base destructor runs, virtual calls no longer
    // reach this class.
    ~Dialog() override { Dispose(); }
    // Fills the dialog that is opening instead of making a new one. It runs again at each opening,
    // so it must not count on views from the time before.
    void CreateContent() override {
      CViewParams().BuildWindow(R"(
        CDialog(margin: 10) {
          CPane(view_id: 'test/all', width: 100, height: 50, view_binding: kBind_Sizeable) {
            CPushButton(view_id: 'test/end', horizontal: align_right, vertical: align_bottom,
                        width: 80, height: 20, view_binding: kBind_FixedBottomRight);
          }
        })",
                                *this);
    }
    // Counts the openings that were completed, to show that the content is built once for each.
    void FinishCreate() override { ++finished; }
    int finished = 0;
  } dialog(&process);
  for (int run = 1; run <= 2; ++run) {  // it may open again
    dialog.Open();
    HandleAll();
    EXPECT_EQ(dialog.GetPlacedClientRect(), (CRect{50, 60, 450, 360}));
    // The layout alone would need 120 by 70: the pane of 100 by 50 and margins of 10. The window's
    // place is 400 by 300, which is 280 and 230 more, so the sizeable pane grows to 380 by 280.
    EXPECT_EQ(dialog.FindSubview(CObjID("test/all"), false)->GetFrame(), (CRect{10, 10, 390, 290}));
    // Bound to the bottom right, the button keeps its size and moves by the same 280 and 230, from
    // {20, 30, 100, 50}. It lies inside the other pane, so the search has to go deeper than the
    // direct children.
    EXPECT_EQ(dialog.FindSubview(CObjID("test/end"), true)->GetFrame(),
              (CRect{300, 260, 380, 280}));
    EXPECT_EQ(dialog.finished, run);
    // Closing drops the views but not the dialog's place, which the second run checks again.
    dialog.Close();
  }
}

}  // namespace
}  // namespace Vantor
