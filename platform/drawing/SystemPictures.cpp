// The system's own cursors and icons, drawn here.
#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "platform/drawing/Blending.h"
#include "platform/drawing/Fonts.h"
#include "platform/drawing/Icons.h"

using namespace Platform;

namespace {

// ---- Cursors ----

// '#' black, 'o' white, '*' inverts the screen, anything else shows it. Lines end with '/'.
constexpr std::string_view kArrow =
    "#/##/#o#/#oo#/#ooo#/#oooo#/#ooooo#/#oooooo#/#ooooooo#/#oooooooo#/#ooooooooo#/#oooooo#####/"
    "#ooo#oo#/#oo##oo#/#o#  #oo#/##   #oo#/#     #oo#/      #oo#/       ##/";
constexpr std::string_view kIBeam =
    "*** ***/   *   /   *   /   *   /   *   /   *   /   *   /   *   /   *   /   *   /   *   /"
    "   *   /   *   /   *   /   *   /   *   /*** ***/";
// The middle is left open, so the pixel under the hot spot at 10, 10 stays visible.
constexpr std::string_view kCross =
    "          *          /          *          /          *          /          *          /"
    "          *          /          *          /          *          /          *          /"
    "          *          /                     /*********   *********/                     /"
    "          *          /          *          /          *          /          *          /"
    "          *          /          *          /          *          /          *          /"
    "          *          /";
constexpr std::string_view kHourglass =
    "#############/#ooooooooooo#/#############/ #ooooooooo# / #ooooooooo# / #o#o#o#o#o# /"
    " #oo#o#o#oo# /  #oo#o#oo#  /   #oo#oo#   /    #o#o#    /    #o#o#    /   #oo#oo#   /"
    "  #ooo#ooo#  / #oooo#oooo# / #ooo#o#ooo# / #oo#o#o#oo# / #o#o#o#o#o# /#############/"
    "#ooooooooooo#/#############/";
constexpr std::string_view kUpArrow =
    "    #    /   ###   /  #####  / ####### /#########/   ###   /   ###   /   ###   /   ###   /"
    "   ###   /   ###   /   ###   /   ###   /   ###   /   ###   /";
// Also serves as the horizontal arrow, turned sideways.
constexpr std::string_view kNorthSouth =
    "    #    /   ###   /  #####  / ####### /    #    /    #    /    #    /    #    /    #    /"
    "    #    /    #    /    #    /    #    /    #    /    #    / ####### /  #####  /   ###   /"
    "    #    /";
// Also serves for the other diagonal, mirrored.
constexpr std::string_view kNorthWestSouthEast =
    "######       /#####        /####         /##### #      /# ####       /#   # #      /"
    "     # #     /      # #   #/       #### #/      # #####/         ####/        #####/"
    "       ######/";
constexpr std::string_view kAllWays =
    "          #          /         ###         /        #####        /          #          /"
    "          #          /          #          /          #          /          #          /"
    "  #       #       #  / ##       #       ## /#####################/ ##       #       ## /"
    "  #       #       #  /          #          /          #          /          #          /"
    "          #          /          #          /        #####        /         ###         /"
    "          #          /";
constexpr std::string_view kNo =
    "      #####      /    #########    /   ####   ####   /  ####      ###  / #####       ### /"
    " ######      ### /###  ###      ###/##    ###     ###/##     ###     ##/###     ###    ##/"
    "###      ###  ###/ ###      ###### / ###       ##### /  ###      ####  /   ####   ####   /"
    "    #########    /      #####      /";
constexpr std::string_view kHand =
    "     ##          /    #oo#         /    #oo#         /    #oo#         /    #oo#         /"
    "    #oo###       /    #oo#oo###    /    #oo#oo#oo##  /    #oo#oo#oo#o# / ## #oo#oo#oo#oo#/"
    "#oo##oooooooooo#/#ooo#oooooooooo#/ #oooooooooooooo#/  #ooooooooooooo#/  #oooooooooooo# /"
    "   #ooooooooooo# /    #ooooooooo#  /    #ooooooooo#  /    ###########  /";

enum class Turn { kNone, kSideways, kMirrored };  // rows become columns; left becomes right

struct CursorArt {
  LPCWSTR name;
  std::string_view rows;
  POINT hotSpot;
  bool hasRim = false;  // a white pixel all around, to be seen on black
  Turn turn = Turn::kNone;
};

// The table is built at the first call and then shared. The last entry has only its arrow here;
// MakeSystemCursor adds the hourglass.
const std::array<CursorArt, 13>& CursorArts() {
  static const std::array<CursorArt, 13> arts = {{
      {IDC_ARROW, kArrow, {0, 0}},
      {IDC_IBEAM, kIBeam, {3, 8}},
      {IDC_WAIT, kHourglass, {6, 10}},
      {IDC_CROSS, kCross, {10, 10}},
      {IDC_UPARROW, kUpArrow, {4, 0}, true},
      {IDC_SIZENWSE, kNorthWestSouthEast, {6, 6}, true},
      {IDC_SIZENESW, kNorthWestSouthEast, {6, 6}, true, Turn::kMirrored},
      {IDC_SIZEWE, kNorthSouth, {4, 9}, true, Turn::kSideways},
      {IDC_SIZENS, kNorthSouth, {4, 9}, true},
      {IDC_SIZEALL, kAllWays, {10, 10}, true},
      {IDC_NO, kNo, {8, 8}, true},
      {IDC_HAND, kHand, {5, 0}},
      {IDC_APPSTARTING, kArrow, {0, 0}},
  }};
  return arts;
}

// A picture must fit into this square together with its corner offset, since Set does not check
// its coordinates.
constexpr int kCursorSize = 32;

// Writes characters of a picture into the masks of a cursor that it does not own, so the record
// must outlive it. Draw has to come before AddRim, which looks for the black pixels already there.
class CursorPainter {
 public:
  explicit CursorPainter(IconRecord& cursor) : cursor_(cursor) {}

  void Draw(const CursorArt& art, POINT corner) {
    POINT place{};
    for (const char pixel : art.rows) {
      // A slash starts the next row and takes no place itself.
      if (pixel == '/') {
        place = {0, place.y + 1};
        continue;
      }
      // Measured on the first row, so a mirrored picture needs rows of equal length. With 13
      // columns, column 0 lands on 12.
      const int width = static_cast<int>(art.rows.find('/'));
      POINT at = place;
      if (art.turn == Turn::kSideways) at = {place.y, place.x};
      if (art.turn == Turn::kMirrored) at.x = width - 1 - place.x;
      Set(corner.x + at.x, corner.y + at.y, pixel);
      ++place.x;
    }
  }

  void AddRim() {
    const IconRecord before = cursor_;
    for (int y = 0; y < kCursorSize; ++y) {
      for (int x = 0; x < kCursorSize; ++x) {
        // Diagonal neighbours count too, so the rim has no gaps at corners. Only black pixels keep
        // their colour; whatever else touches them turns white.
        if (!IsBlack(before, x, y) && TouchesBlack(before, x, y)) Set(x, y, 'o');
      }
    }
  }

 private:
  static std::size_t Index(int x, int y) { return static_cast<std::size_t>(y * kCursorSize + x); }

  // Pixels outside the square are not black, which lets TouchesBlack look past the edges without
  // reading beyond the arrays. The colour alone does not decide: with `keep` set, 0 is not black.
  static bool IsBlack(const IconRecord& cursor, int x, int y) {
    const bool isInside = x >= 0 && x < kCursorSize && y >= 0 && y < kCursorSize;
    return isInside && cursor.keep[Index(x, y)] == 0 && cursor.colors[Index(x, y)] == 0;
  }

  static bool TouchesBlack(const IconRecord& cursor, int x, int y) {
    for (int dy = -1; dy <= 1; ++dy) {
      for (int dx = -1; dx <= 1; ++dx) {
        if (IsBlack(cursor, x + dx, y + dy)) return true;
      }
    }
    return false;
  }

  void Set(int x, int y, char pixel) {
    // Other characters leave the pixel as it is, so a second picture can be drawn over a first
    // that shows through its gaps.
    if (pixel != '#' && pixel != 'o' && pixel != '*') return;
    // The pair works like the AND and XOR masks of Windows cursors: '#' is 0 and 0, 'o' is 0 and
    // white, and '*' has all bits set in both, which keeps the screen's pixel and then flips it.
    cursor_.keep[Index(x, y)] = pixel == '*' ? 0xFFFFFF : 0;
    cursor_.colors[Index(x, y)] = pixel == '#' ? 0 : 0xFFFFFF;
  }

  IconRecord& cursor_;
};

// ---- Icons ----

constexpr int kIconSize = 32;

struct Badge {
  LPCWSTR name;
  std::uint32_t color;
  char32_t sign;  // 0: a cross
  bool isTriangle;
  std::uint32_t signColor;
};

const std::array<Badge, 5>& Badges() {
  static const std::array<Badge, 5> badges = {{
      {IDI_APPLICATION, 0x4A6FA5, U'\u25A1', false, 0xFFFFFF},
      {IDI_HAND, 0xCC2F2F, 0, false, 0xFFFFFF},
      {IDI_QUESTION, 0x2F6FCC, U'?', false, 0xFFFFFF},
      {IDI_EXCLAMATION, 0xF2B90C, U'!', true, 0x202020},
      {IDI_ASTERISK, 0x2F6FCC, U'i', false, 0xFFFFFF},
  }};
  return badges;
}

// Whether a point of the picture, in pixels, lies on the badge's plate.
bool IsOnPlate(const Badge& badge, double x, double y) {
  // The round plate is centred in the 32 pixels and leaves a margin of 1.5 on each side.
  if (!badge.isTriangle) return std::hypot(x - 16, y - 16) <= 14.5;
  // A triangle with clipped corners.
  const double side = std::abs(x - 16) * 0.866 - (y - 4) * 0.5;
  return side <= 0 && y <= 29 && y >= 3 && !(y > 27.5 && std::abs(x - 16) > 12.5);
}

bool IsOnCross(double x, double y) {
  const double across = std::abs(x - 16);
  const double down = std::abs(y - 16);
  // Folding the picture along both middle lines makes the two strokes one. A point at 20, 19 has
  // distances 4 and 3 and lies on the cross; one at 22, 16 has 6 and 0 and does not.
  return std::abs(across - down) <= 2.4 && across <= 6.5 && down <= 6.5;
}

// How much of a pixel a shape covers, 0 to 255.
template <class Shape>
int Coverage(int x, int y, Shape contains) {
  // Tests 64 points, each in the middle of a small square, to get soft edges. With 32 of them
  // inside the answer is 127, and with all of them exactly 255.
  constexpr int kSteps = 8;
  int inside = 0;
  for (int i = 0; i < kSteps * kSteps; ++i) {
    const int column = i % kSteps;
    const int row = i / kSteps;
    inside += contains(x + (column + 0.5) / kSteps, y + (row + 0.5) / kSteps);
  }
  return inside * 255 / (kSteps * kSteps);
}

const Glyph& SignGlyph(char32_t sign) {
  LOGFONTW font{};
  // A negative height asks for the size of the characters themselves, not of the whole line cell.
  font.lfHeight = -22;
  font.lfWeight = FW_BOLD;
  return FontFor(font).GlyphOf(sign);
}

int SignCoverage(const Badge& badge, int x, int y) {
  if (badge.sign == 0) return Coverage(x, y, IsOnCross);
  const Glyph& glyph = SignGlyph(badge.sign);
  const int column = x - (kIconSize - glyph.width) / 2;
  // Centres the glyph. On a triangle it sits 3 rows lower, where the plate is wider: a glyph 16
  // high starts at row 11 there, not at row 8.
  const int row = y - (kIconSize - glyph.height) / 2 - (badge.isTriangle ? 3 : 0);
  // Must come before the lookup, because a column outside the glyph would read from a neighbouring
  // row or past the end.
  if (column < 0 || column >= glyph.width || row < 0 || row >= glyph.height) return 0;
  return glyph.coverage[static_cast<std::size_t>(row * glyph.width + column)];
}

}  // namespace

std::unique_ptr<IconRecord> Platform::MakeSystemCursor(WORD number) {
  const auto& arts = CursorArts();
  const auto art = std::find_if(arts.begin(), arts.end(), [&](const CursorArt& candidate) {
    return candidate.name == MAKEINTRESOURCEW(number);
  });
  // A number that is not in the table gives null, so the caller has to check.
  if (art == arts.end()) return nullptr;
  auto cursor = std::make_unique<IconRecord>(kCursorSize, kCursorSize);
  cursor->isCursor = true;
  cursor->isMonochrome = true;
  CursorPainter painter(*cursor);
  // The rim needs a free pixel to the left and above, so such a picture starts one pixel further
  // in.
  const POINT corner = art->hasRim ? POINT{1, 1} : POINT{0, 0};
  painter.Draw(*art, corner);
  if (art->hasRim) painter.AddRim();
  // The hourglass comes after the arrow, so its own pixels win wherever the two meet.
  if (art->name == IDC_APPSTARTING) painter.Draw({IDC_WAIT, kHourglass, {}}, {14, 6});
  // The hot spot has to follow the picture. Sideways, 4, 9 becomes 9, 4 and with the rim's offset
  // 10, 5. The mirrored picture needs no change, as column 6 of 13 is its middle.
  const POINT spot =
      art->turn == Turn::kSideways ? POINT{art->hotSpot.y, art->hotSpot.x} : art->hotSpot;
  cursor->hotSpot = {spot.x + corner.x, spot.y + corner.y};
  return cursor;
}

std::unique_ptr<IconRecord> Platform::MakeSystemIcon(WORD number) {
  const auto& badges = Badges();
  const auto badge = std::find_if(badges.begin(), badges.end(), [&](const Badge& candidate) {
    return candidate.name == MAKEINTRESOURCEW(number);
  });
  if (badge == badges.end()) return nullptr;
  auto icon = std::make_unique<IconRecord>(kIconSize, kIconSize);
  icon->hotSpot = {kIconSize / 2, kIconSize / 2};
  icon->hasAlpha = true;
  for (int y = 0; y < kIconSize; ++y) {
    for (int x = 0; x < kIconSize; ++x) {
      const auto index = static_cast<std::size_t>(y * kIconSize + x);
      // Transparency comes from the plate alone. The sign only changes the colour within it and
      // cannot reach beyond its edge.
      const int alpha =
          Coverage(x, y, [&](double px, double py) { return IsOnPlate(*badge, px, py); });
      const std::uint32_t color =
          Between(badge->color, badge->signColor, SignCoverage(*badge, x, y), 255);
      icon->colors[index] = static_cast<std::uint32_t>(alpha) << 24 | color;
      // The mask knows no halves: a pixel that the plate covers even slightly counts as taken, and
      // its softness lies in the alpha value alone.
      icon->keep[index] = alpha ? 0 : 0xFFFFFF;
    }
  }
  return icon;
}
