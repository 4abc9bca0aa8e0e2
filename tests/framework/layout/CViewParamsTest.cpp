// What builders and constructors of views read of a layout.
#include "framework/draw/CDrawTools.h"
#include "framework/layout/CIxaPropertyList.h"
#include "framework/layout/CViewParams.h"
#include "tests/framework/layout/LayoutFixture.h"

namespace Vantor {
namespace {

// Lets a test look at the parameters of a single view. Read writes a layout with one Box, and the
// fixture hands the Box's parameters to build_ while the layout is built.
class CViewParamsTest : public LayoutFixture {
 protected:
  void Read(const std::string& parameters, const std::function<void(CViewParams&)>& read) {
    SCOPED_TRACE(parameters);
    bool done = false;
    // This keeps references to locals of Read, so a test that builds in another way afterwards
    // must set build_ anew.
    build_ = [&](CViewParams& params) {
      done = true;
      read(params);
    };
    Build("Box(" + parameters + ");");
    // Without this a layout that never built its Box would pass, since the checks sit in the
    // callback.
    EXPECT_TRUE(done);
  }
};

TEST_F(CViewParamsTest, ReadNumbersAndTexts) {
  Read("a: 3, b: 'abc', c: ' 1.25e1x', d: '-.5', e: 'nan', f: 'Text'", [](CViewParams& params) {
    EXPECT_EQ(params.GetInt("a", 7), 3);
    // The default is only for a missing key. A value of the wrong kind gives kNotGiven here, 0
    // from GetDouble and an empty text from GetString.
    EXPECT_EQ(params.GetInt("b", 7), kNotGiven);
    EXPECT_EQ(params.GetInt("none", 7), 7);
    EXPECT_TRUE(params.GetBool("b", false));
    EXPECT_EQ(params.GetDouble("a", 7), 3);
    EXPECT_EQ(params.GetDouble("b", 7), 0);
    // Leading blanks are skipped and reading stops at the "x": 1.25e1 is 12.5.
    EXPECT_EQ(params.GetDouble("c", 7), 12.5);
    EXPECT_EQ(params.GetDouble("d", 7), -0.5);
    EXPECT_EQ(params.GetDouble("e", 7), 0);
    EXPECT_EQ(params.GetDouble("none", 7), 7);
    EXPECT_EQ(params.GetString("a", "none"), "");
    EXPECT_EQ(params.GetString("none", "none"), "none");
    // A number is taken as the identifier's value, a text as its name.
    EXPECT_EQ(params.GetObjID("a", CObjID(7)), CObjID(3));
    EXPECT_EQ(params.GetObjID("f", CObjID(7)), CObjID("Text"));
    EXPECT_EQ(params.GetObjID("none", CObjID(7)), CObjID(7));
  });
  const CViewParams outside;
  // Parameters that belong to no layout answer with the defaults.
  EXPECT_EQ(outside.GetInt("a", 7), 7);
}

TEST_F(CViewParamsTest, FallBackFromOneKeyToTheNext) {
  Read(
      "increment: 5, slider_value: 3, number_value: 7, frame_size: 1, frame_size_x: 2,"
      "frame_size_right: 3, ok_button: true, scale: 2, scale_y: 3,"
      "color1_c: 300, color1_r: 0 - 4, color1_y: 17, control_font: kFont_UIMicro",
      [](CViewParams& params) {
        // Ten times the increment of 5; the layout without one, below, gets 10.
        EXPECT_EQ(params.GetMajorIncrement(), 50);
        // The slider's value goes before the number's, and the plain form passes over it.
        EXPECT_EQ(params.GetNumberValue(0), 3);
        EXPECT_EQ(params.GetPlainNumberValue(0), 7);
        // The closest key wins: the right side takes its own 3, the left takes 2 from
        // frame_size_x, and top and bottom take the general 1.
        EXPECT_EQ(params.GetFrameSize({9, 9, 9, 9}), (CRect{2, 1, 3, 1}));
        EXPECT_TRUE(params.IsDefaultButton(false));
        // Puts both scales into one number: x falls back to scale, 2, and y has its own 3.
        EXPECT_EQ(params.GetScaleX(1) * 10 + params.GetScaleY(1), 23);
        // The red byte is -4 held at 0 and the last is 17, or 0x11. The bytes AA and CC are not
        // given and stay as in the default.
        EXPECT_EQ(params.GetColor1(0xAABBCCDD), 0xAA00CC11);
        EXPECT_EQ(params.GetColor2(0xAABBCCDD), 0xAABBCCDD);
        EXPECT_TRUE(params.GetMenuFont().IsSameRecord(*GetFontByCode(18)));
        EXPECT_TRUE(params.GetTextFont().IsSameRecord(*GetFontByCode(2)));
      });
  Read("", [](CViewParams& params) {
    EXPECT_EQ(params.GetMajorIncrement(), 10);
    EXPECT_EQ(params.GetWhiteSpace({1, 2, 3, 4}), (CRect{1, 2, 3, 4}));
  });
}

TEST_F(CViewParamsTest, CombineOptionWordsWithTheirSingleBits) {
  Read(
      "view_options: kView_Target + kView_Disabled, view_disabled: false, view_tabstop: true,"
      "window_can_zoom: true, text_framed: false, number_format: 'ab'",
      [](CViewParams& params) {
        // The given options replace the default 0x1000. Then the single keys act on them: one
        // clears the disabled bit, the other adds the tab stop.
        EXPECT_EQ(params.GetViewOptions(0x1000), 0x14u);
        // The second argument is taken away from the 0x14 and the third is added: 0x4 + 0x2.
        EXPECT_EQ(params.GetViewOptions(0, 0x10, 0x2), 0x6u);
        EXPECT_EQ(params.GetWindowFeatures(0x1), 0x21u);
        // This bit means the opposite of its key: false sets 0x4, and true, below, clears it from
        // 0x7.
        EXPECT_EQ(params.GetTextOptions(0), 0x4u);
        EXPECT_EQ(params.GetViewBinding(0x30), 0x30u);
      });
  Read("text_framed: 1", [](CViewParams& params) { EXPECT_EQ(params.GetTextOptions(0x7), 0x3u); });
}

TEST_F(CViewParamsTest, GiveTheFrameWithoutItsCushions) {
  resolve_ = [](CViewParams& params) {
    EXPECT_EQ(params.GetField(LayoutField::kHorizontal), kLayout_Center);
    EXPECT_EQ(params.GetField(LayoutField::kPlacement), kPlace_Row);
    EXPECT_FALSE(params.IsGiven(LayoutField::kHeight));
  };
  Read(
      "width: 100, cushion: 2, cushion_left: 5, left_offset: 10, vertical: align_top,"
      "horizontal: align_center, placement: place_row",
      [](CViewParams& params) {
        // Left is the offset 10 plus its own cushion 5; right is 10 + 100 - 2. No height is given,
        // so it counts as 0 and the bottom ends at -2, above the top.
        EXPECT_EQ(params.GetFrameInterior(nullptr), (CRect{15, 2, 108, -2}));
      });
  // The next layout has none of the fields that this callback expects.
  resolve_ = {};
  // The exact width, 100 less two cushions of 2147483647, does not fit in 32 bits. It must not
  // wrap round to a positive one.
  Read("width: 100, left_offset: 2147483647, cushion: 2147483647",
       [](CViewParams& params) { EXPECT_LT(params.GetFrameInterior(nullptr).GetWidth(), 0); });
}

TEST(CViewBuilderTest, FindsTheLastBuilderOfAName) {
  // Builders can be found by name from their construction on, so these are static and outlive the
  // test. The later one hides the earlier, and names must match in case.
  static const CViewBuilder<CView> first("test/class");
  static const CViewBuilder<CView> second("test/class");
  EXPECT_EQ(CViewBuilderBase::FindBuilder("test/class"), &second);
  EXPECT_EQ(CViewBuilderBase::FindBuilder("test/Class"), nullptr);
  EXPECT_EQ(CViewBuilderBase::FindBuilder(nullptr), nullptr);
  for (const char* name : {"CWindow", "CDialog", "CPopup", "CMDIFrame", "CToolbar", "CFloater",
                           "CDocumentWindow", "CView", "CContext"}) {
    EXPECT_TRUE(CViewBuilderBase::FindBuilder(name)) << name;
  }
}

TEST(CIxaPropertyListTest, KeepsValuesOfTheirKind) {
  CIxaVariablePropertyList list;
  list.AddNumber("width_outset", 3);
  list.AddText("width", "wide");
  list.Append(CIxaVariableProperty("none"));
  // The whole name has to match, so "width_outset" in front of it is not found.
  EXPECT_EQ(list.Find("width")->GetIndex(), 1);
  // The joined list has six entries, and index 4 is the second copy of index 1.
  EXPECT_EQ(list.Concat(list).At(4).GetText(), "wide");
  std::string names;
  for (const auto* property = list.Next(nullptr); property; property = list.Next(property)) {
    names += *property->GetName() + " ";
  }
  EXPECT_EQ(names, "width_outset width none ");
  EXPECT_THROW((void)list.At(-1), std::invalid_argument);
  // An index equal to the count gets an error of its own, unlike one below zero or further beyond.
  EXPECT_THROW((void)list.At(3), std::out_of_range);
  EXPECT_THROW((void)list.At(4), std::invalid_argument);
  EXPECT_THROW((void)list.At(0).GetText(), std::invalid_argument);

  CIxaVariableProperty property("free");
  // A property starts without a kind. It then refuses a number and accepts a text, but the text
  // can be read only after SetKind.
  EXPECT_THROW(property.SetNumber(1), std::invalid_argument);
  property.SetText("text");
  EXPECT_THROW((void)property.GetText(), std::invalid_argument);
  property.SetKind(EIxaPropertyKind::kText);
  EXPECT_EQ(property.GetText(), "text");
}

TEST(CIxaPropertyListTest, KeepsWhatItsMakerMarks) {
  CIxaVariablePropertyList list;
  list.AddNumberWithFlag("count", 3, 7);
  list.AddTextWithFlags("title", "wide", 1, 0);
  // A copy, so clearing its name and flag leaves the list's own "title" as it was.
  CIxaVariableProperty unnamed = list.At(1);
  unnamed.ClearName();
  unnamed.ClearFirstFlag();
  unnamed.SetDescription("what it is for");
  list.Append(unnamed);

  EXPECT_EQ(list.At(0).GetNumber(), 3);
  EXPECT_EQ(list.At(0).GetFirstFlag(), 7);
  EXPECT_EQ(list.At(0).GetSecondFlag(), std::nullopt);
  EXPECT_EQ(list.Find("title")->GetFirstFlag(), 1);
  // Searching for no name finds the entry whose name was cleared.
  const CIxaVariableProperty* found = list.Find(std::nullopt);
  ASSERT_EQ(found, &list.At(2));
  EXPECT_EQ(found->GetText(), "wide");
  EXPECT_EQ(found->GetFirstFlag(), std::nullopt);
  // A flag of 0 was given and differs from one that is not there.
  EXPECT_EQ(found->GetSecondFlag(), 0);
  EXPECT_EQ(found->GetDescription(), "what it is for");
}

}  // namespace
}  // namespace Vantor
