/*
 * Measures and draws text on a 200 by 60 picture in memory and reads the pixels back. Expected
 * widths are measured from plain strings in the same font and heights are counted in its lines, so
 * no glyph sizes are written down here. A test that compares two drawings takes the box of the
 * first, whitens the picture and then draws the second, as Ink covers whatever is left on it.
 */
#include <gtest/gtest.h>

#include "tests/platform/MemoryPicture.h"

namespace {

class TextDrawing : public ::testing::Test {
 protected:
  TextDrawing() {
    LOGFONTW description{};
    description.lfHeight = -11;
    font_ = CreateFontIndirectW(&description);
    SelectObject(dc, font_);
    SetBkMode(dc, TRANSPARENT);
  }
  ~TextDrawing() override { DeleteObject(font_); }

  int Width(std::u16string_view text) {
    SIZE size{};
    GetTextExtentPoint32W(dc, text.data(), static_cast<int>(text.size()), &size);
    return size.cx;
  }
  SIZE Measured(std::u16string_view text, int width, UINT format) {
    RECT rect{5, 5, 5 + width, 5};
    const int height =
        DrawTextW(dc, text.data(), static_cast<int>(text.size()), &rect, format | DT_CALCRECT);
    EXPECT_EQ(height, rect.bottom - rect.top);
    return {rect.right - rect.left, rect.bottom - rect.top};
  }
  // The box around all dark pixels.
  RECT Ink() const {
    // Starts inside out, so the first pixel that is not white sets all four sides: one at (3, 4)
    // gives {3, 4, 4, 5}. A blank picture leaves it as it is.
    RECT ink{200, 60, 0, 0};
    for (int y = 0; y < 60; ++y) {
      for (int x = 0; x < 200; ++x) {
        if (picture.At(x, y) == 0xFFFFFF) continue;
        ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
               std::max(ink.bottom, y + 1)};
      }
    }
    return ink;
  }

  MemoryPicture picture{200, 60};
  HDC dc = picture.context;

 private:
  HFONT font_;
};

TEST_F(TextDrawing, MeasuresLinesWordsAndMnemonics) {
  TEXTMETRICW metrics{};
  ASSERT_TRUE(GetTextMetricsW(dc, &metrics));
  const int line = metrics.tmHeight;
  EXPECT_EQ(line, metrics.tmAscent + metrics.tmDescent);
  EXPECT_GT(metrics.tmDescent, 0);

  struct Case {
    const char16_t* text;
    int width;
    UINT format;
    const char16_t* widest;
    int lines;
  };
  const int wide = Width(u"one two");
  // At the width of "one two" the text takes two lines; one pixel less parts all three words. A
  // word too long for the width stays whole and widens the rectangle. "\r\n" is one break, an
  // empty line counts, and empty text is still one line high.
  for (const Case& c : {Case{u"&Open", 0, DT_SINGLELINE, u"Open", 1},
                        Case{u"&Open", 0, DT_SINGLELINE | DT_NOPREFIX, u"&Open", 1},
                        Case{u"a && b", 0, DT_SINGLELINE | DT_HIDEPREFIX, u"a & b", 1},
                        Case{u"one two three", wide, DT_WORDBREAK, u"one two", 2},
                        Case{u"one two three", wide - 1, DT_WORDBREAK, u"three", 3},
                        Case{u"incredible", 10, DT_WORDBREAK, u"incredible", 1},
                        Case{u"one\r\ntwo\n\nthree", 100, DT_WORDBREAK, u"three", 4},
                        Case{u"one\ntwo", 0, 0, u"one", 2}, Case{u"", 50, DT_SINGLELINE, u"", 1}}) {
    const SIZE size = Measured(c.text, c.width, c.format);
    EXPECT_EQ(size.cx, Width(c.widest)) << c.lines;
    EXPECT_EQ(size.cy, c.lines * line);
  }
}

TEST_F(TextDrawing, StandsWhereTheAlignmentSays) {
  const int width = Width(u"HHH");
  TextOutW(dc, 90, 30, u"HHH", 3);
  const RECT plain = Ink();
  struct Case {
    UINT align;
    int dx;
    int dy;
  };
  TEXTMETRICW metrics{};
  GetTextMetricsW(dc, &metrics);
  // Offsets are from the first drawing, whose point was the top left corner of the text.
  for (const Case& c : {Case{TA_BASELINE | TA_LEFT, 0, -metrics.tmAscent},
                        Case{TA_BASELINE | TA_CENTER, -(width / 2), -metrics.tmAscent},
                        Case{TA_BASELINE | TA_RIGHT, -width, -metrics.tmAscent},
                        Case{TA_BOTTOM, 0, -metrics.tmHeight}}) {
    std::fill_n(picture.pixels, 200 * 60, 0xFFFFFF);
    SetTextAlign(dc, c.align);
    TextOutW(dc, 90, 30, u"HHH", 3);
    const RECT ink = Ink();
    EXPECT_EQ(ink.left - plain.left, c.dx) << c.align;
    EXPECT_EQ(ink.top - plain.top, c.dy) << c.align;
  }
}

TEST_F(TextDrawing, UnderlinesTheMnemonicOnly) {
  RECT rect{10, 10, 100, 40};
  DrawTextW(dc, u"HHH", -1, &rect, DT_SINGLELINE);
  const RECT plain = Ink();
  std::fill_n(picture.pixels, 200 * 60, 0xFFFFFF);
  DrawTextW(dc, u"H&HH", -1, &rect, DT_SINGLELINE);
  const RECT marked = Ink();
  EXPECT_GT(marked.bottom, plain.bottom);
  int underlined = 0;
  // H has no descender, so the lowest row holds nothing but the underline.
  for (int x = 0; x < 200; ++x) underlined += picture.At(x, marked.bottom - 1) == 0;
  EXPECT_EQ(underlined, Width(u"H"));
}

TEST_F(TextDrawing, StaysInItsRectangleAndFillsItsCell) {
  // The text is larger than these 20 by 6 pixels both ways. Its opaque background counts as ink,
  // so the box shows just where it was cut.
  SetBkMode(dc, OPAQUE);
  SetBkColor(dc, RGB(255, 255, 0));
  RECT rect{10, 10, 30, 16};
  DrawTextW(dc, u"Wide and low", -1, &rect, DT_SINGLELINE);
  const RECT ink = Ink();
  EXPECT_EQ(ink.left, 10);
  EXPECT_EQ(ink.right, 30);
  EXPECT_EQ(ink.bottom, 16);
  EXPECT_EQ(picture.At(10, 10), 0xFFFF00u);
}

}  // namespace
