// Where views come to lie, as one line for each layout.
#include "tests/framework/layout/LayoutFixture.h"

namespace Vantor {
namespace {

using LayoutPlacementTest = LayoutFixture;

TEST_F(LayoutPlacementTest, ArrangesColumnsRowsAndCases) {
  // In the first row, 100 less two gaps of 5 and widths of 70 leaves 20, so each of the three
  // grows by 6 and 2 stay free. Proportional children get all the free room between them, so b
  // starts at 100 - 20. In the unaligned column 70 are free: a quarter, 17, goes before the first
  // child and half, 35, between the two, so b starts at 17 + 10 + 35 = 62.
  const struct {
    const char* layout;
    const char* frames;
  } cases[] = {
      // A row shares what is free; the rest of the division stays at its end.
      {"Box(width: 100, placement: place_row, spacing: 5, child_horizontal: align_fill) {"
       "  Box(name: 'a', width: 20); Box(name: 'b', width: 30); Box(name: 'c', width: 20); }",
       "a 0,0 26x0, b 31,0 36x0, c 72,0 26x0"},
      {"Box(width: 200, placement: place_row, margin_right: 8, spacing: 4) {"
       "  Box(name: 'a', horizontal: align_left, width: 50);"
       "  child = align_right;"
       "  Box(name: 'b', horizontal: child, width: 30);"
       "  Box(name: 'c', horizontal: child, width: 20); }",
       "a 0,0 50x0, b 138,0 30x0, c 172,0 20x0"},
      {"Box(width: 100, placement: place_row, child_horizontal: align_proportional) {"
       "  Box(name: 'a', width: 20); Box(name: 'b', width: 20); }",
       "a 0,0 20x0, b 80,0 20x0"},
      {"Box(width: 50, placement: place_row) {"  // fills all: there is nowhere to go
       "  Box(name: 'a', width: 50, horizontal: align_proportional); }",
       "a 0,0 50x0"},
      {"Box(height: 30, placement: place_row, margin: 2) { width = 5; height = 10;"
       "  Box(name: 'a'); Box(name: 'b', vertical: align_top);"
       "  Box(name: 'c', vertical: align_bottom); Box(name: 'd', vertical: align_fill); }",
       "a 2,10 5x10, b 7,2 5x10, c 12,18 5x10, d 17,2 5x26"},
      // Children meet at their common line.
      {"Box(placement: place_row, child_vertical: align_top) { width = 5;"
       "  Box(name: 'a', height: 20, top_inset: 15); Box(name: 'b', height: 12, top_inset: 4); }",
       "a 0,0 5x20, b 5,11 5x12"},
      // In a column unaligned children spread.
      {"Box(height: 100) { Box(name: 'a', height: 10); Box(name: 'b', height: 20); }",
       "a 0,17 0x10, b 0,62 0x20"},
      {"Box(width: 60, margin_left: 7, margin_right: 3) { width = 20; height = 5;"
       "  Box(name: 'a', inset: 4); Box(name: 'b', horizontal: align_fill);"
       "  Box(name: 'c', horizontal: align_center); Box(name: 'd', horizontal: align_right); }",
       "a 11,0 20x5, b 7,5 50x5, c 20,10 20x5, d 33,15 20x5"},
      {"Box(height: 90, margin: 5) { Box(name: 'a', height: 10, vertical: align_top);"
       "  Box(name: 'b', height: 10, vertical: align_fill);"
       "  Box(name: 'c', height: 10, vertical: align_bottom); }",
       "a 5,5 0x10, b 5,15 0x60, c 5,75 0x10"},
      {"Box(width: 60, height: 40, margin: 5, placement: place_offscreen) {"
       "  Box(name: 'a', vertical: align_bottom);"
       "  Box(name: 'b', width: 20, horizontal: align_center); }",
       "a 5,5 50x30, b 20,5 20x30"},
      {"Box(reverse: true) { height = 10; Box(name: 'a'); Box(name: 'b'); }",
       "b 0,0 0x10, a 0,10 0x10"},
      {"Box(width: 9, height: 9) { Box(name: 'a', left_offset: 3, top_offset: 0 - 4) {"
       "  Box(name: 'b'); } }",
       "a 3,0 0x0, b 0,0 0x0"},
      // All labels of a column end at the same place.
      {"Box() { placement = place_row; Box(name: 'a', horizontal: align_left) {"
       "  Box(name: 'a1', label_width: 30, width: 30); Box(name: 'a2', width: 40); }"
       "  Box(name: 'b', horizontal: align_left) {"
       "  Box(name: 'b1', label_width: 50, width: 50); Box(name: 'b2', width: 10); } }",
       "a 0,0 90x0, a1 0,0 50x0, a2 50,0 40x0, b 0,0 60x0, b1 0,0 50x0, b2 50,0 10x0"},
      // The margin takes in the outset; what it can't take goes on outward.
      {"Box(name: 'o', margin: 2) { Box(name: 'a', outset: 5, width: 10, height: 10); }",
       "o 3,3 14x14, a 5,5 10x10"},
  };
  // Three results worked out: with insets of 15 and 4 the common line is at 15, so b starts at 11.
  // The widest label, 50, holds for both rows, so a is 50 + 40 wide and b 50 + 10. Of an outset of
  // 5 the margin takes in 2, the other 3 move o to 3,3, and a lies at 3 + 2.
  for (const auto& [layout, frames] : cases) EXPECT_EQ(BuildFrames(layout), frames) << layout;
}

TEST_F(LayoutPlacementTest, CompletesWhatTheLayoutLeavesOpen) {
  // A side given by itself beats margin: 2 + 10 + 5 makes 17 across, while 5 + 10 + 5 makes 20
  // down. margin_width stands for left and right, margin_height for top and bottom. A value that
  // is no number counts as not given, and a huge one is cut to 1048576, for sizes as well as
  // places.
  const struct {
    const char* parameters;
    const char* frames;  // of a child of 10 by 10
  } cases[] = {
      {"margin: 5, margin_left: 2", "o 0,0 17x20, a 2,5 10x10"},
      {"margin_width: 3", "o 0,0 16x10, a 3,0 10x10"},
      {"margin_height: 3, margin_top: 1", "o 0,0 10x14, a 0,1 10x10"},
      {"margin: mispelt + 1", "o 0,0 10x10, a 0,0 10x10"},
      {"width: mispelt - 1, height: 30", "o 0,0 10x30, a 0,10 10x10"},
      // Beyond every screen, but no further.
      {"margin: 2147483647", "o 0,0 1048576x1048576, a 1048576,1048576 10x10"},
  };
  for (const auto& [parameters, frames] : cases) {
    EXPECT_EQ(BuildFrames("Box(name: 'o', " + std::string(parameters) +
                          ") { Box(name: 'a', width: 10, height: 10); }"),
              frames)
        << parameters;
  }
  const std::string children = "{ Box(name: 'a', height: 10); Box(name: 'b', height: 10); }";
  // gSpace at the top level is the spacing for a box that gives none, so b starts at 10 + 6. A
  // spacing of 0 counts as given and wins over it.
  EXPECT_EQ(BuildFrames("Box()" + children, "gSpace = 6;"), "a 0,0 0x10, b 0,16 0x10");
  EXPECT_EQ(BuildFrames("Box(spacing: 0)" + children, "gSpace = 6;"), "a 0,0 0x10, b 0,10 0x10");
  EXPECT_EQ(BuildFrames("Box(height: 50, child_vertical: align_top)" + children),
            "a 0,0 0x10, b 0,10 0x10");
  // A vertical set around the box reaches the children and beats child_vertical: the two end at 50
  // and so start at 30 and 40.
  EXPECT_EQ(
      BuildFrames("vertical = align_bottom; Box(height: 50, child_vertical: align_top)" + children),
      "a 0,30 0x10, b 0,40 0x10");
}

TEST_F(LayoutPlacementTest, TakesTheNaturalSizeFromTheBuilder) {
  // CompleteSize fills only what is open, so b keeps its width of 50 and takes the height of 12.
  // The outset of 4 moves both away from the edge but adds no gap between them: b starts at 4 +
  // 12.
  resolve_ = [](CViewParams& params) {
    params.CompleteSize(30, 12);
    params.SetField(LayoutField::kOutset, 4);
  };
  EXPECT_EQ(BuildFrames("Box(name: 'a'); Box(name: 'b', width: 50);"), "a 4,4 30x12, b 4,16 50x12");
}

}  // namespace
}  // namespace Vantor
