/*
 * Paints the faces and fields of controls from a small table of colours by mood. The inside is
 * filled first, as a vertical blend or a plain colour, and a one-pixel edge then goes around it
 * with its corners left out. Blends and edges are written straight to the pixels through a Canvas,
 * while plain fills and frames go through a temporary brush.
 */
#include "platform/drawing/Face.h"

#include <array>

#include "platform/drawing/Blending.h"
#include "platform/drawing/DeviceContext.h"

namespace Platform {
namespace {

struct Tone {
  COLORREF edge;
  COLORREF top;  // the face, from its upper edge
  COLORREF bottom;
  COLORREF ink;
};

// By mood.
constexpr std::array<Tone, 4> kTones = {{
    {RGB(137, 146, 159), RGB(254, 254, 255), RGB(227, 230, 235), RGB(62, 71, 85)},
    {RGB(74, 137, 209), RGB(247, 251, 255), RGB(205, 228, 252), RGB(22, 74, 145)},
    {RGB(41, 95, 163), RGB(177, 208, 244), RGB(205, 226, 250), RGB(18, 56, 110)},
    {RGB(192, 197, 204), RGB(247, 248, 249), RGB(238, 240, 242), RGB(164, 170, 179)},
}};

// The mood's value is the row of the table, so the rows must keep the order of the enumeration:
// kPressed is 2 and takes the third.
const Tone& ToneOf(Mood mood) { return kTones[static_cast<std::size_t>(mood)]; }

void DrawEdgeAround(HDC context, const RECT& rect, COLORREF color) {
  Canvas canvas(context);
  const RECT whole = canvas.ToPixels(rect);
  const std::uint32_t edge = PixelOf(color);
  // The sides stop one pixel short of each corner. For a rectangle 10 by 6 at (0, 0) the top
  // covers x 1 to 8 and the left side y 1 to 4, so what was at (0, 0) stays.
  for (const RECT& side : {RECT{whole.left + 1, whole.top, whole.right - 1, whole.top + 1},
                           RECT{whole.left + 1, whole.bottom - 1, whole.right - 1, whole.bottom},
                           RECT{whole.left, whole.top + 1, whole.left + 1, whole.bottom - 1},
                           RECT{whole.right - 1, whole.top + 1, whole.right, whole.bottom - 1}}) {
    // A rectangle two pixels wide or less has no top or bottom left between its corners.
    if (IsEmpty(side)) continue;
    canvas.Draw(side, [edge](std::uint32_t* pixels, int, int, int count) {
      std::fill_n(pixels, count, edge);
    });
  }
}

}  // namespace

void FillWith(HDC context, const RECT& rect, COLORREF color) {
  const HBRUSH brush = CreateSolidBrush(color);
  FillRect(context, &rect, brush);
  // Until this call the map of living objects would keep the brush.
  DeleteObject(brush);
}

void Outline(HDC context, const RECT& rect, COLORREF color) {
  const HBRUSH brush = CreateSolidBrush(color);
  FrameRect(context, &rect, brush);
  DeleteObject(brush);
}

void DrawFace(HDC context, const RECT& rect, Mood mood) {
  const Tone& tone = ToneOf(mood);
  Canvas canvas(context);
  const RECT inner = canvas.ToPixels(Inset(rect, 1));
  if (!IsEmpty(inner)) {
    // The offset of the last row, so that the blend runs its full length: 20 rows have offsets 0
    // to 19. A single row would give 0, hence the floor of 1.
    const int rows = std::max(inner.bottom - inner.top - 1, 1);
    canvas.Draw(inner, [&](std::uint32_t* pixels, int, int y, int count) {
      // The row is counted from `inner`, not from the clipped part, so a partial repaint gives the
      // same colours as a whole one.
      std::fill_n(pixels, count, PixelOf(Between(tone.top, tone.bottom, y - inner.top, rows)));
    });
  }
  DrawEdgeAround(context, rect, EdgeOf(mood));
}

void DrawField(HDC context, const RECT& rect, Mood mood) {
  FillWith(context, Inset(rect, 1), FieldColor(mood));
  DrawEdgeAround(context, rect, EdgeOf(mood));
}

COLORREF FieldColor(Mood mood) {
  switch (mood) {
    case Mood::kDisabled:
      return GetSysColor(COLOR_BTNFACE);
    case Mood::kPressed:
      return ToneOf(mood).bottom;
    default:
      return GetSysColor(COLOR_WINDOW);
  }
}

void DrawFocusEdge(HDC context, const RECT& rect) {
  DrawEdgeAround(context, rect, EdgeOf(Mood::kPressed));
  // The second ring lies just inside the first, so the focus covers two pixels on every side.
  Outline(context, Inset(rect, 1), EdgeOf(Mood::kHot));
}

COLORREF InkOn(Mood mood) { return ToneOf(mood).ink; }
COLORREF EdgeOf(Mood mood) { return ToneOf(mood).edge; }

}  // namespace Platform
