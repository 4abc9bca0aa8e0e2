// The faces of buttons, pixel by pixel, and how they are chosen.
#include <gtest/gtest.h>

#include <typeinfo>

#include "framework/draw/CButtonGraphic.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CPopupGraphic.h"
#include "framework/draw/CTheme.h"
#include "tests/framework/draw/FakeThemes.h"
#include "tests/framework/draw/ImageWindow.h"

using namespace Vantor;

namespace {

// The faces take their colours and pictures from services that live on between calls. Dropping
// them after each test keeps one test's theme or tools from colouring the next.
class CButtonGraphicTest : public testing::Test {
 protected:
  ~CButtonGraphicTest() override { CService::DestroyAll(); }

  // Paints the face over magenta and returns one letter per pixel, each row closed by a newline.
  // Bare magenta reads as '?', so an untouched pixel can be told from a painted one. State and
  // value are set anew on each call, so one face can be drawn several times in a row.
  static std::string Draw(CButtonGraphic& face, EIconState state, EButtonValue value,
                          std::int32_t size = 7) {
    DrawnImage image(size, size, 0xFF00FF);
    face.SetRect({0, 0, size, size});
    face.SetState(state);
    face.SetValue(value);
    image.DrawGraphic(face);
    return image.Roles();
  }
};

TEST_F(CButtonGraphicTest, FacesAreBevelled) {
  const struct {
    std::int32_t style;
    EIconState state;
    EButtonValue value;
    // Seven rows of seven letters, top row first. A picture of nothing but '?' means that the
    // style paints nothing at all.
    const char* picture;
  } cases[] = {{kButtonStyle_Push, EIconState::kNormal, kOff,
                ".......\n.......\n.......\n.......\n.......\n.......\n.......\n"},
               {kButtonStyle_Push, EIconState::kNormal, kOn,
                ".......\n.#####.\n.#ooos.\n.#ooos.\n.#ooos.\n.#ssss.\n.......\n"},
               {kButtonStyle_Tool, EIconState::kRollover, kOff,
                ".......\n.ooood.\n.o...d.\n.o...d.\n.o...d.\n.ddddd.\n.......\n"},
               {kButtonStyle_Tool, EIconState::kRollover, kOn,
                ".......\n.#####.\n.#...s.\n.#...s.\n.#...s.\n.#ssss.\n.......\n"},
               {kButtonStyle_Default, EIconState::kInactive, kOn,
                ".......\n.sssss.\n.s...s.\n.s...s.\n.s...s.\n.sssss.\n.......\n"},
               {kButtonStyle_Bevel, EIconState::kNormal, kOff,
                "#######\n#ooooo#\n#o...s#\n#o...s#\n#o...s#\n#ossss#\n#######\n"},
               {kButtonStyle_Bevel, EIconState::kPressed, kOff,
                "#######\n#ddddd#\n#dssss#\n#dssss#\n#dssss#\n#dssss#\n#######\n"},
               {kButtonStyle_Bevel, EIconState::kDisabled, kNeutral,
                "sssssss\ns.....s\ns.....s\ns.....s\ns.....s\ns.....s\nsssssss\n"},
               {kButtonStyle_None, EIconState::kNormal, kOn,
                "???????\n???????\n???????\n???????\n???????\n???????\n???????\n"}};
  for (const auto& [style, state, value, picture] : cases) {
    // A new face for each case, so that no state or value carries over from the case before.
    const auto face = CButtonGraphic::CreateByStyle(style);
    EXPECT_EQ(Draw(*face, state, value), picture) << style << " " << static_cast<int>(state);
  }
}

TEST_F(CButtonGraphicTest, StatesWithoutALookOfTheirOwnBorrowOne) {
  CButtonGraphic plain;
  // With the value on, a disabled face looks like an inactive one.
  EXPECT_EQ(Draw(plain, EIconState::kDisabled, kOn), Draw(plain, EIconState::kInactive, kOn));
  EXPECT_EQ(Draw(plain, EIconState::kPressed, kNeutral), Draw(plain, EIconState::kPressed, kOff));
  // Neither number belongs to an enumerator used here. An unknown state has to fall back to normal
  // and an unknown value to off, instead of reading past a table or painting nothing.
  EXPECT_EQ(Draw(plain, static_cast<EIconState>(9), static_cast<EButtonValue>(7)),
            Draw(plain, EIconState::kNormal, kOff));
  CBevelButtonGraphic bevel;
  // The bevelled face has no look for the mouse being over it, unlike the tool face in the table
  // above.
  EXPECT_EQ(Draw(bevel, EIconState::kRollover, kOn), Draw(bevel, EIconState::kNormal, kOn));
}

TEST_F(CButtonGraphicTest, IsChosenByClassOrStyle) {
  // Through a reference to a polymorphic class, typeid gives the type the object was made with.
  // The match is exact: a subclass of the expected class does not pass.
  const auto isA = [](const std::unique_ptr<CButtonGraphic>& face, const std::type_info& type) {
    const CButtonGraphic& made = *face;
    return typeid(made) == type;
  };
  // A class name that is known wins over the style, here a tool face despite the bevel style.
  EXPECT_TRUE(isA(CButtonGraphic::CreateForView("CToolButtonGraphic", kButtonStyle_Bevel),
                  typeid(CToolButtonGraphic)));
  // A name that nobody registered does not fall through to the style. The result is the plain
  // button, not the bevelled one.
  EXPECT_TRUE(isA(CButtonGraphic::CreateForView("CNoSuchGraphic", kButtonStyle_Bevel),
                  typeid(CButtonGraphic)));
  // Only with an empty name does the style decide.
  EXPECT_TRUE(
      isA(CButtonGraphic::CreateForView("", kButtonStyle_Bevel), typeid(CBevelButtonGraphic)));
  // An unknown style also ends at the plain button, so callers get a face in any of these cases.
  EXPECT_TRUE(isA(CButtonGraphic::CreateByStyle(77), typeid(CButtonGraphic)));

  // Registering another maker under the base class's own name must not change what that name
  // gives: CreateByName still makes a plain button, not the empty one.
  CGraphic::RegisterClass("CButtonGraphic",
                          [] { return std::unique_ptr<CGraphic>(new CEmptyButtonGraphic); });
  EXPECT_TRUE(isA(CButtonGraphic::CreateByName("CButtonGraphic"), typeid(CButtonGraphic)));

  // A class that is there, but is no button.
  CGraphic::RegisterClass("CArrow", [] {
    // A popup graphic is a CGraphic but no CButtonGraphic, so CreateByName has to check what the
    // maker returned and use the plain button instead.
    return std::unique_ptr<CGraphic>(new CPopupGraphic({}, 0, EIconState::kNormal));
  });
  EXPECT_TRUE(isA(CButtonGraphic::CreateByName("CArrow"), typeid(CButtonGraphic)));
  // Registered names outlast DestroyAll's caller unless removed, so the test takes its own back.
  // CGraphic::Create then answers null, where CreateByName would have made a plain button.
  CGraphic::UnregisterClass("CArrow");
  EXPECT_EQ(CGraphic::Create("CArrow"), nullptr);
}

TEST_F(CButtonGraphicTest, ContentMovesWithAPressedFace) {
  CButtonGraphic plain;
  EXPECT_EQ(plain.GetNaturalWidth(), 26);
  EXPECT_EQ(plain.GetNaturalHeight(), 23);
  CToolButtonGraphic tool;
  // The cast gives both list elements the same pointer type; without it the braces could not be
  // deduced as one list.
  for (CButtonGraphic* face : {&plain, static_cast<CButtonGraphic*>(&tool)}) {
    face->SetRect({10, 10, 40, 40});
    face->SetState(true, true, true, true);
  }
  // The plain face insets 10..40 by 2 on the left, top and right and by 3 at the bottom, and
  // pressing does not move it.
  EXPECT_EQ(plain.GetContentRect(), (CRect{12, 12, 38, 37}));
  // Pressed, the tool face's content lies one pixel further right and down: 13..39 instead of
  // 12..38. Its size stays 26 by 26.
  EXPECT_EQ(tool.GetContentRect(), (CRect{13, 13, 39, 39}));
  // Only the first flag changes, and the shift is gone although the other three are still set.
  tool.SetState(false, true, true, true);
  EXPECT_EQ(tool.GetContentRect(), (CRect{12, 12, 38, 38}));
}

TEST_F(CButtonGraphicTest, AVisualStyleDrawsTheFacesOfWindows) {
  // Must be alive while the faces draw, since the visual style counts as active for as long as
  // this object exists.
  const FakeThemes::Active active;
  DrawnImage image(7, 7);
  ImageWindow window(image);
  const struct {
    std::int32_t style;
    EIconState state;
    EButtonValue value;
    // What the fake theme noted of the last drawing: class, part and state. The value raises the
    // state from 1 to 5, and from 2 to 6 under the mouse, but pressed gives 3 and disabled 4 even
    // when the button is on. The bevelled face asks for 2 in both of its cases.
    const char* drawing;
  } cases[] = {{kButtonStyle_Push, EIconState::kNormal, kOff, "TOOLBAR 1 1"},
               {kButtonStyle_Push, EIconState::kNormal, kOn, "TOOLBAR 1 5"},
               {kButtonStyle_Push, EIconState::kPressed, kOn, "TOOLBAR 1 3"},
               {kButtonStyle_Push, EIconState::kRollover, kOff, "TOOLBAR 1 2"},
               {kButtonStyle_Push, EIconState::kRollover, kOn, "TOOLBAR 1 6"},
               {kButtonStyle_Push, EIconState::kDisabledInactive, kOn, "TOOLBAR 1 4"},
               {kButtonStyle_Bevel, EIconState::kNormal, kOff, "TOOLBAR 1 2"},
               {kButtonStyle_Bevel, EIconState::kInactive, kOn, "TOOLBAR 1 2"}};
  for (const auto& [style, state, value, drawing] : cases) {
    const auto face = CButtonGraphic::CreateByStyle(style);
    face->SetRect({0, 0, 7, 7});
    face->SetState(state);
    face->SetValue(value);
    window.DrawGraphic(*face);
    EXPECT_EQ(FakeThemes::LastDrawing(), drawing);
    // The note alone would not show that paint arrived in the image, so a pixel in the middle is
    // looked at too.
    EXPECT_EQ(image.At(3, 3), 0xFF0000u);
  }
  // After all eight drawings the fake must count no theme as open.
  EXPECT_EQ(FakeThemes::OpenCount(), 0);
}

// The chevron has a face under it only where no visual style is.
TEST_F(CButtonGraphicTest, DisclosureShowsAChevron) {
  // One face is kept for both halves of the test, so its width and transparency have to follow the
  // visual style at the time of the call, not at the time it was made.
  CDisclosureButtonGraphic face;
  EXPECT_FALSE(face.IsTransparent());
  EXPECT_EQ(face.GetNaturalWidth(), 17);
  const std::string down = Draw(face, EIconState::kRollover, kOff, 17);
  // A row takes 17 letters and a newline, so 35 letters are exactly the first two rows: 17 + 1 +
  // 17.
  EXPECT_EQ(down.substr(0, 35), ".................\n.ooooooooooooood.");
  EXPECT_NE(down, Draw(face, EIconState::kRollover, kOn, 17));
  CService::DestroyAll();  // as after a change of the visual style

  const FakeThemes::Active active;
  EXPECT_TRUE(face.IsTransparent());
  EXPECT_EQ(face.GetNaturalWidth(), 18);
  // Magenta shows through at the corner, as no face is painted under the chevron now.
  EXPECT_EQ(Draw(face, EIconState::kRollover, kOff, 18).substr(0, 4), "????");
  // Under a visual style the icon has a picture of its own for the mouse being over it, rather
  // than lending the normal one.
  EXPECT_NE(
      CDrawTools::Get()->GetDiscloseChevronDownIcon()->GetImage(EIconState::kRollover).GetPixmap(),
      CDrawTools::Get()->GetDiscloseChevronDownIcon()->GetNormalImage().GetPixmap());
}

TEST_F(CButtonGraphicTest, PopupArrowsPointAndDim) {
  const auto draw = [](std::uint32_t direction, EIconState look) {
    DrawnImage image(11, 9);
    image.DrawGraphic(CPopupGraphic({0, 0, 11, 9}, direction, look));
    return image.Roles();
  };
  // The arrow is built from columns that shrink towards its tip: its rows are 1, 2, 3, 2 and 1
  // pixels wide.
  EXPECT_EQ(draw(CPopupGraphic::kRight, EIconState::kNormal),
            "###########\n#ooooooooo#\n#o..#....s#\n#o..##...s#\n#o..###..s#\n#o..##...s#\n"
            "#o..#....s#\n#ossssssss#\n###########\n");
  // Disabled, the border and the arrow are painted in the same role. The arrow narrows from 5 to 3
  // to 1 around column 5, the middle of 11.
  EXPECT_EQ(draw(CPopupGraphic::kDown, EIconState::kDisabled),
            "sssssssssss\ns.........s\ns..sssss..s\ns...sss...s\ns....s....s\ns.........s\n"
            "s.........s\ns.........s\nsssssssssss\n");
  // Pressed, the arrow is centred on column 6 instead of 5, and widens from 1 to 5 downwards.
  EXPECT_EQ(draw(CPopupGraphic::kUp, EIconState::kPressed),
            "###########\n#sssssssss#\n#s.......s#\n#s.......s#\n#s....#..s#\n#s...###.s#\n"
            "#s..#####s#\n#sssssssss#\n###########\n");
}

}  // namespace
