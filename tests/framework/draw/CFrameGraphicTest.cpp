// Frames, dividers and borders.
#include <gtest/gtest.h>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFrameBorder.h"
#include "framework/draw/CFrameGraphic.h"
#include "tests/framework/draw/FakeThemes.h"
#include "tests/framework/draw/ImageWindow.h"

using namespace Vantor;

namespace {

// Drops the draw tools after each test, so that colours made with or without a visual style are
// not carried over.
class CFrameGraphicTest : public testing::Test {
 protected:
  ~CFrameGraphicTest() override { CService::DestroyAll(); }
};

TEST_F(CFrameGraphicTest, IsDrawnInsideItsRectangle) {
  // Kind 30 is unknown and paints nothing, just like the empty frame. Most of the others leave
  // their middle '?', which shows that a frame does not clear what it surrounds.
  const struct {
    std::uint32_t kind;
    const char* picture;
  } cases[] = {{kFrameEmpty, "??????\n??????\n??????\n??????\n??????\n??????\n"},
               {30, "??????\n??????\n??????\n??????\n??????\n??????\n"},
               {kFramePrimaryGroup, "ssssso\nsoooso\nso??so\nso??so\nssssso\noooooo\n"},
               {kFrameSolidDark, "######\n#????#\n#????#\n#????#\n#????#\n######\n"},
               {kFrameOut3D, "oooooo\no????s\no????s\no????s\no????s\nosssss\n"},
               {kFrameIn3D, "ssssso\ns????o\ns????o\ns????o\ns????o\noooooo\n"},
               {kFrameScrollerWell, "ssssso\nsddd.o\nsd??.o\nsd??.o\ns....o\noooooo\n"},
               {kFrameTargetRing, ".ssss.\nss??ss\ns????s\ns????s\nss??ss\n.ssss.\n"},
               {kDividerLeft, "so????\nso????\nso????\nso????\nso????\noo????\n"},
               {kDividerTopBottom, "ssssso\noooooo\n??????\n??????\nssssso\noooooo\n"}};
  for (const auto& [kind, picture] : cases) {
    DrawnImage image(6, 6, 0xFF00FF);
    image.DrawGraphic(CFrameGraphic({0, 0, 6, 6}, kind));
    EXPECT_EQ(image.Roles(), picture) << kind;
  }
  // In the pictures above, '?' also stands for a mixed colour that matches no role. On a fresh
  // image the ring's pixel at column 3 of row 1 turns out to be painted, only more lightly than
  // its neighbours.
  DrawnImage image(6, 6);
  image.DrawGraphic(CFrameGraphic({0, 0, 6, 6}, kFrameTargetRing));
  EXPECT_EQ(image.At(3, 1), 0x787878u) << "three quarters of the shadow";
}

TEST_F(CFrameGraphicTest, AVisualStyleDrawsGroupsAndDividers) {
  const FakeThemes::Active active;
  DrawnImage image(6, 3, 0xFF00FF);
  ImageWindow window(image);
  window.DrawGraphic(CFrameGraphic({0, 0, 6, 3}, kDividerLeftRight));
  // The visual style paints the outermost column on each side. Its colour is no role, hence the
  // '?' at both ends below; the '.' beside them is the divider's second column.
  EXPECT_EQ(image.Shape(0x000005), "#....#\n#....#\n#....#\n");
  EXPECT_EQ(image.Roles(), "?.??.?\n?.??.?\n?.??.?\n");
  window.DrawGraphic(CFrameGraphic({0, 0, 6, 3}, kFramePlacard));
  EXPECT_EQ(FakeThemes::LastDrawing(), "BUTTON 4 1");
}

// Paints the parent's background in a colour found nowhere else here, so a pixel tells whether the
// border asked its owner for it.
class Owner : public CBorderOwner {
 public:
  explicit Owner(CSystemPort& port) : port_(port) {}
  CSystemPort* GetBorderPort() const override { return &port_; }
  void DrawParentBackground(const CDrawRequest& request) override {
    port_.FillRegion(request.GetRegion(), CBrush(CColor(0x123456)));
  }

 private:
  CSystemPort& port_;
};

TEST_F(CFrameGraphicTest, BordersLieAroundTheirPane) {
  const CFrameBorder dividers(kDividerTopBottom);
  const CRegion frame = dividers.GetFrameRegion({10, 10, 110, 60});
  // The dividers take 2 pixels above and below the pane and nothing at its sides: 10..60 becomes
  // 8..62, while 10..110 stays.
  EXPECT_EQ(frame.GetBounds(), (CRect{10, 8, 110, 62}));
  EXPECT_TRUE(frame.Contains({50, 9}));
  // Row 10 is the pane's own first row. Row 60 already belongs to the frame, because a rectangle's
  // bottom edge is not part of it.
  EXPECT_FALSE(frame.Contains({50, 10}));
  EXPECT_TRUE(frame.Contains({50, 60}));

  const CRect inner{2, 2, 6, 6};
  for (const std::uint32_t kind : {kFramePrimaryGroup, kFrameScrollerWell}) {
    DrawnImage image(8, 8, 0xFF00FF);
    // Declared before the border, which is given a pointer to it, so that it is destroyed after
    // the border.
    Owner owner(image);
    CFrameBorder border(kind);
    border.SetOwner(&owner);
    EXPECT_EQ(border.GetOuterRegion(inner).GetBounds(), (CRect{0, 0, 8, 8}));
    border.Draw(CDrawRequest(&image, CRegion(0, 0, 8, 8)), inner);
    // Eight letters and the newline: the whole top row, which lies outside the inner rectangle.
    EXPECT_EQ(image.Roles().substr(0, 9), "ssssssso\n");
    // This pixel is inside the pane. The group has the parent's background painted there, while
    // the scroller well leaves the magenta alone.
    EXPECT_EQ(image.At(4, 4), kind == kFramePrimaryGroup ? 0x123456u : 0xFF00FFu);
  }
}

}  // namespace
