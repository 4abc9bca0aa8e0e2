// What the port draws: build/pictures/port-*.png. It stays in its place, and no two forms are
// alike.
#include <gtest/gtest.h>

#include <cmath>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Numeric.h"
#include "tests/framework/draw/DrawnImage.h"
#include "tests/framework/draw/PictureResources.h"
#include "tests/support/Looks.h"

using namespace Vantor;

namespace {

const CColor kInk(40, 52, 70);
const CColor kBlue(58, 120, 200);
const CColor kOrange(235, 140, 50);
// The same colour as the 0xF5F3EE of the sheets, so whatever is erased with it looks like bare
// paper.
const CColor kPaper(245, 243, 238);

// Each test draws a sheet and hands areas of it to Looks. In the expected strings an area with a
// new look has the next letter, one seen before repeats its letter, and an evenly coloured one is
// a dot. The sheet is saved after a comparison that doesn't end the test, so there is a picture to
// look at even when the letters are wrong.
class PortSheet : public testing::Test {
 protected:
  ~PortSheet() override { CService::DestroyAll(); }

  static CFont Font(int size, std::uint32_t style = 0) {
    CFont font("Tahoma", size, style);
    font.SetColor(kInk);
    return font;
  }
};

// A post with an arrow: straight sides, slanted ones and dents.
CRegion Signpost(const CPoint& p) {
  CRegion post(CRect{p.x - 8, p.y - 18, p.x + 8, p.y + 18});
  CRegion arrow;
  arrow.SetArrow({p.x + 22, p.y}, 18, 2);
  post.Union(arrow, post);
  return post;
}

// The column decides which of fill, frame and erase are given and which stay null; the row decides
// the shape. Areas are added column by column, so the cell of a sign is column * 5 + row, counted
// from 0: the dot at 15 is column 3, row 0.
TEST_F(PortSheet, Shapes) {
  DrawnImage image(720, 470, 0xF5F3EE);
  const char* const forms[] = {"Fill", "Frame", "Paint", "Erase", "Invert"};
  const char* const shapes[] = {"Rect", "Oval", "Round rect", "Region", "Pattern"};
  const CPen pen(kInk, 3);
  const CPen thin(kInk);
  const CBrush brush(kBlue);
  const CBrush striped = [] {
    CBrush made(CPattern{0x8844'2211, 0x8844'2211});
    made.SetColor(kOrange);
    return made;
  }();
  // Something for erasing and inverting to show on.
  for (int x = 490; x < 715; x += 10) {
    image.FillRect({x, 40, x + 5, 440}, CBrush(CColor(200, 214, 232)));
  }
  Looks looks;
  for (int column = 0; column < 5; ++column) {
    const int x = 170 + column * 125;
    image.DrawString(forms[column], {x, 14}, Font(13, kFontBold), kAlign_Center, kAnchor_Top);
    for (int row = 0; row < 5; ++row) {
      const int y = 75 + row * 82;
      const CRect rect{x - 45, y - 26, x + 45, y + 26};
      const CBrush* fill = column == 0 || column == 2 ? &brush : nullptr;
      const CPen* frame = column == 1 || column == 2 ? &(row == 4 ? thin : pen) : nullptr;
      const CBrush white(kPaper);
      const CBrush* erase = column == 3 ? &white : nullptr;
      if (row == 4 && fill) fill = &striped;
      // Comes after the choice of the striped brush, so that the pattern row is inverted here as
      // well and not filled with stripes.
      if (column == 4) fill = CDrawTools::Get()->GetInvertBrush();
      switch (row) {
        case 0:
          image.DrawRect(rect, fill, frame, erase);
          break;
        case 1:
          image.DrawOval(rect, fill, frame, erase);
          break;
        case 2:
          image.DrawRoundRect(rect, 24, -1, fill, frame, erase);
          break;
        case 3:
          // Moved 8 to the left to make room for the arrow: the post covers x - 16 to x, and the
          // arrow is set at x + 14.
          image.DrawRegion(Signpost({x - 8, y}), fill, frame, erase);
          break;
        default:
          image.DrawRoundRect(rect, 14, 14, fill, frame, erase);
      }
      looks.Add(image, rect, column < 3 ? 3 : 0);
    }
  }
  for (int row = 0; row < 5; ++row) {
    image.DrawString(shapes[row], {12, 75 + row * 82}, Font(13, kFontBold), kAlign_Left,
                     kAnchor_Middle);
  }
  EXPECT_EQ(looks.Take(), "abcdefghijklmno.pqrstuvwx");  // a rectangle is erased altogether
  image.Save("port-shapes");
}

TEST_F(PortSheet, LinesAndBorders) {
  DrawnImage image(560, 230, 0xF5F3EE);
  Looks looks;
  int x = 90;
  for (const int width : {1, 3, 7}) {
    const CPen pen(kBlue, width);
    // 24 steps of 15 degrees go once around. Rounding comes before the cast, which would cut off
    // the fraction: 70 * cos(15 degrees) is 67.6 and becomes 68, not 67.
    for (int i = 0; i < 24; ++i) {
      const double angle = i * DegreesToRadians(15);
      const auto at = [&](double radius) {
        return CPoint{x + static_cast<int>(RoundNearest(radius * std::cos(angle))),
                      90 + static_cast<int>(RoundNearest(radius * std::sin(angle)))};
      };
      image.DrawLine(at(30), at(70), pen);
    }
    image.DrawLine({x, 90}, {x, 90}, pen);
    // Spokes of 70 and half of the widest pen, 3.5, fit into 74.
    looks.Add(image, CRect{x - 74, 16, x + 74, 164});
    x += 170;
  }
  const CBrush light(CColor(255, 255, 255));
  const CBrush dark(CColor(120, 130, 145));
  const CBrush blue(kBlue);
  const CBrush orange(kOrange);
  const CRect boxes[] = {
      {20, 180, 120, 215}, {140, 180, 240, 215}, {260, 180, 360, 215}, {380, 180, 480, 215}};
  // The first two boxes differ in the last argument alone, and the letters d and e require that it
  // shows.
  image.FillEdges(boxes[0], {6, 6, 6, 6}, &light, &light, &dark, &dark, true);
  image.FillEdges(boxes[1], {6, 6, 6, 6}, &light, &light, &dark, &dark, false);
  image.FillBorder(boxes[2], {8, 8, 8, 8}, &blue, &orange, &blue, &orange, &blue, &orange, &blue,
                   &orange);
  // Four different widths, so that sides mixed up would show.
  image.FillFrame(boxes[3], {2, 4, 8, 12}, blue);
  for (const CRect& box : boxes) looks.Add(image, box);
  EXPECT_EQ(looks.Take(), "abcdefg");
  image.Save("port-lines");
}

TEST_F(PortSheet, Text) {
  DrawnImage image(640, 420, 0xF5F3EE);
  const CFont font = Font(13);
  const CPen guide(CColor(225, 150, 140));

  // A cross where each text is anchored.
  const char* const anchors[] = {"Line top", "Top", "Middle", "Baseline", "Bottom", "Line bottom"};
  // The names have to stand in the order of the anchor values, because the index is passed as the
  // anchor. These texts are not added to the looks and can be checked in the saved picture alone.
  for (int anchor = 0; anchor < 6; ++anchor) {
    for (const int align : {kAlign_Left, kAlign_Center, kAlign_Right}) {
      const CPoint p{20 + (align - 1) * 150, 30 + anchor * 30};
      image.DrawLine(p.x - 14, p.y, p.x + 14, p.y, guide);
      image.DrawLine(p.x, p.y - 8, p.x, p.y + 8, guide);
      image.DrawString(anchors[anchor], p, font, align, anchor);
    }
  }
  // Trimmed to the box.
  Looks looks;
  const char* const trims[] = {"None", "Start", "Middle", "End"};
  for (int trim = 0; trim < 4; ++trim) {
    const CRect box{360, 20 + trim * 30, 500, 42 + trim * 30};
    image.FrameRect(box, guide);
    // Made anew for each way of trimming, because TrimText changes the string itself.
    CString text("Perspective plane 12.quad");
    image.TrimText(text, font, box.GetWidth(), trim);
    image.DrawTextInRect(text, box, font, kAlign_Center, kAlign_Center);
    looks.Add(image, box);
    image.DrawString(trims[trim], {515, (box.top + box.bottom) / 2}, font, kAlign_Left,
                     kAnchor_Middle);
  }
  // Mnemonics and colours.
  const struct {
    const char* text;
    TextStyle style;
  } lines[] = {{"&Open && close: underlined", kTextMnemonics},
               {"&Open && close: hidden", kTextMnemonics | kTextHideMnemonics},
               {"&Open && close: literal", 0},
               {"Disabled", kTextDisabled},
               {"Colour of the brush", kTextFillColor},
               {"Colour of the pen", kTextPenColor}};
  // Set before the loop, because the last two lines take their colour from here instead of from
  // the font.
  image.SetBrush(CBrush(kBlue));
  image.SetPen(CPen(kOrange));
  int y = 150;
  for (const auto& [text, style] : lines) {
    image.DrawString(text, {360, y}, font, kAlign_Left, kAnchor_Top, style);
    looks.Add(image, CRect{360, y, 540, y + 16}, 1);
    y += 20;
  }
  // Wrapped boxes, and the styles of a face.
  for (const int align : {kAlign_Left, kAlign_Center, kAlign_Right}) {
    const CRect box{20 + (align - 1) * 205, 290, 215 + (align - 1) * 205, 345};
    image.FrameRect(box, guide);
    image.DrawTextBox("Click four corners of a plane; drag an edge to tear off the next one.",
                      {box.left + 4, box.top + 2, box.right - 4, box.bottom}, font, align);
    looks.Add(image, box);
  }
  int x = 20;
  for (const std::uint32_t style :
       {kFontPlain, kFontBold, kFontItalic, kFontUnderline, kFontStrikeOut}) {
    image.DrawString("Quadrane", {x, 385}, Font(18, style), kAlign_Left, kAnchor_Middle);
    looks.Add(image, CRect{x, 373, x + 100, 397});
    x += 120;
  }
  // 4 trimmed texts, 6 lines, 3 wrapped boxes and 5 styles make 18 areas, each with a look of its
  // own.
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqr");
  image.Save("port-text");
}

// A soft disc with a lighter rim.
std::vector<unsigned char> Disc(int red, int green, int blue) {
  return MakePNG(32, 32, PNG_FORMAT_RGBA, [=](int x, int y, std::uint8_t* channels) {
    // The centre lies between pixels 15 and 16 of 32. Alpha is full up to a distance of 14.5 and
    // fades to 0 at 15.5, which leaves the corners clear. Beyond 10 the rim is lighter by 60, cut
    // at 255: 200 becomes 255, not 260.
    const double distance = std::hypot(x - 15.5, y - 15.5);
    const double light = distance > 10 ? 60 : 0;
    const auto tone = [light](int value) {
      return static_cast<std::uint8_t>(std::min(255.0, value + light));
    };
    channels[0] = tone(red);
    channels[1] = tone(green);
    channels[2] = tone(blue);
    channels[3] = static_cast<std::uint8_t>(255 * std::clamp(15.5 - distance, 0.0, 1.0));
  });
}

TEST_F(PortSheet, Icons) {
  // One name under three types. They are declared before the icon, so they stay offered until it
  // is gone.
  const OfferedResource normal("PICn", "Disc.png", Disc(58, 120, 200));
  const OfferedResource pressed("PICp", "Disc.png", Disc(20, 60, 120));
  const OfferedResource rollover("PICr", "Disc.png", Disc(90, 160, 240));
  const CIcon icon("Disc.png");

  DrawnImage image(600, 210, 0xF5F3EE);
  // The board shows what is translucent, but ends above the areas that are compared. The states
  // are 100 apart and the board repeats after 16, so it would lie differently under each state and
  // equal pictures would get different letters.
  for (int x = 0; x < 600; x += 8) {
    for (int y = 24; y < 120; y += 8) {
      if ((x + y) / 8 % 2) image.FillRect({x, y, x + 8, y + 8}, CBrush(CColor(214, 210, 200)));
    }
  }
  Looks looks;
  const char* const states[] = {"Normal",   "Pressed",  "Rollover",
                                "Inactive", "Disabled", "Dis. inactive"};
  for (std::uint32_t state = 0; state < kIconStateCount; ++state) {
    const int x = 48 + static_cast<int>(state) * 100;
    const CPicture picture = icon.GetImage(static_cast<EIconState>(state));
    image.DrawString(states[state], {x, 4}, Font(13), kAlign_Center, kAnchor_Top);
    image.DrawPicture(picture, {x, 48}, 0.5, 0.5, RoundNearest);
    image.DrawPicture(picture, CRect{x - 24, 68, x + 24, 116});
    image.DrawPictureMask(picture, {x, 150}, CBrush(kOrange), state % 2, 0.5, 0.5, RoundNearest);
    image.DrawPicture(picture, CRect{x - 8, 180, x + 8, 196});
    looks.Add(image, CRect{x - 16, 134, x + 16, 166});
    looks.Add(image, CRect{x - 8, 180, x + 8, 196});
  }
  // Two signs for each state, mask and picture. Normal and rollover share the mask a, because
  // their discs differ in colour and not in alpha. The last three states share the picture g; the
  // mask of the disabled one is h instead of f, drawn with the other value of state % 2.
  EXPECT_EQ(looks.Take(), "abcdaefghgfg");
  image.Save("port-icons");
}

}  // namespace
