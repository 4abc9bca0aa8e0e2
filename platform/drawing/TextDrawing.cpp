/*
 * Measures and draws runs of text on one line with the font selected in a device context, and
 * answers the Win32 calls for fonts, metrics, extents and text output. Measuring and drawing both
 * compose the text first and then take it apart into code points, so they see the same characters.
 * Measuring adds up the glyphs' advances; drawing moves a pen by them and blends each glyph's
 * coverage into the canvas. TextOutW only turns alignment into a baseline and leaves background,
 * letters and rules to DrawRun.
 */
#include "platform/drawing/TextDrawing.h"

#include <unicode/unorm2.h>

#include <algorithm>
#include <limits>

#include "platform/drawing/Paint.h"
#include "platform/system/Unicode.h"

using namespace Platform;

namespace {

// Shortens the caller's view by the one or two units of the character, which is what brings the
// loops over a text to their end.
char32_t TakeCharacter(std::u16string_view& text) {
  const Character character = DecodeUtf16(text);
  text.remove_prefix(static_cast<std::size_t>(character.length));
  return character.codePoint;
}

// Lays a colour over pixels as strongly as the coverage says.
void BlendCoverage(std::uint32_t* pixels, const std::uint8_t* coverage, int count,
                   std::uint32_t color) {
  // Two of the three colour bytes share one word with eight free bits above each, so that one
  // multiplication serves both. The middle byte is worked out apart.
  const std::uint32_t colorLow = color & 0xFF00FF;
  const std::uint32_t colorHigh = color >> 8 & 0xFF;
  for (int i = 0; i < count; ++i) {
    const std::uint32_t strength = coverage[i];
    if (strength == 0) continue;
    if (strength == 255) {
      pixels[i] = color;
      continue;
    }
    const std::uint32_t rest = 255 - strength;
    std::uint32_t low = (pixels[i] & 0xFF00FF) * rest + colorLow * strength + 0x800080;
    std::uint32_t high = (pixels[i] >> 8 & 0xFF) * rest + colorHigh * strength + 0x80;
    // Divides by 255 with rounding, without a division. Strength 128 of a colour byte 200 over 0
    // gives 25600, with the half added 25728; adding its upper part, 100, and shifting leaves 100.
    // The largest sum is 65407, so nothing carries into the neighbouring byte.
    low = (low + (low >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    high = (high + (high >> 8)) & 0xFF00;
    pixels[i] = low | high;
  }
}

// Letters with their accents in one, where the font may have them so. `memory` keeps the result.
std::u16string_view Composed(std::u16string_view text, std::u16string& memory) {
  constexpr char16_t kFirstMark = 0x300;
  // No combining mark lies below U+0300, so plain Latin text skips the work. The view returned
  // then points to the caller's text, otherwise into `memory`; both must outlive it.
  if (std::ranges::none_of(text, [](char16_t unit) { return unit >= kFirstMark; })) return text;
  UErrorCode error = U_ZERO_ERROR;
  const UNormalizer2* composer = unorm2_getNFCInstance(&error);
  const auto length = static_cast<std::int32_t>(text.size());
  memory.resize(text.size() * 3);  // no text grows by more
  const std::int32_t composed =
      unorm2_normalize(composer, text.data(), length, memory.data(), length * 3, &error);
  // ICU calls do nothing once `error` holds a failure, so this one test covers both calls. The
  // text is then used as it came.
  if (U_FAILURE(error)) return text;
  memory.resize(static_cast<std::size_t>(composed));
  return memory;
}

std::u16string_view View(LPCWSTR text, int length) {
  return text && length > 0 ? std::u16string_view(text, static_cast<std::size_t>(length))
                            : std::u16string_view();
}

}  // namespace

Font& Platform::SelectedFont(HDC context) { return FontFor(context->state.font->description); }

// Adds up in 64 bits and caps the sum at half of the largest int, which leaves TextWidth room to
// add half a pixel.
int Platform::TextUnits(Font& font, std::u16string_view text) {
  std::u16string composed;
  text = Composed(text, composed);
  std::int64_t width = 0;
  while (!text.empty()) width += font.GlyphOf(TakeCharacter(text)).advance;
  return static_cast<int>(std::min<std::int64_t>(width, std::numeric_limits<int>::max() / 2));
}

// Rounds once for the whole run, to the nearest pixel, so that the fractions of single letters
// count. The widths of two parts may therefore differ by a pixel from the width of both together.
int Platform::TextWidth(Font& font, std::u16string_view text) {
  return (TextUnits(font, text) + kPixelUnits / 2) / kPixelUnits;
}

// Sizes below 28 give one pixel, 28 gives two.
int Platform::RuleThickness(const Font& font) { return std::max(1, font.Size() / 14); }

void Platform::DrawTextRule(HDC context, int left, int right, int top, const RECT& within) {
  const RECT rule{left, top, right, top + RuleThickness(SelectedFont(context))};
  PaintSource source;
  source.color = PixelOf(context->state.textColor);
  Canvas(context).Draw(IntersectionOf(rule, within), Paint(context, source, R2_COPYPEN));
}

// Paints from back to front: the background cell, the letters, then the rules over them.
void Platform::DrawRun(HDC context, std::u16string_view text, POINT baseline, const RECT& within) {
  Font& font = SelectedFont(context);
  const DrawingState& state = context->state;
  Canvas canvas(context);
  // Measured before the loop below, which uses up `text`; the background and the rules need the
  // whole width.
  const int width = TextWidth(font, text);
  if (state.backgroundMode == OPAQUE) {
    PaintSource background;
    background.color = PixelOf(state.backgroundColor);
    const RECT cell{baseline.x, baseline.y - font.Ascent(), baseline.x + width,
                    baseline.y + font.Descent()};
    canvas.Draw(IntersectionOf(cell, within), Paint(context, background, R2_COPYPEN));
  }
  const std::uint32_t color = PixelOf(state.textColor);
  std::u16string composed;
  text = Composed(text, composed);
  const int end = std::min(canvas.Bounds().right, within.right);
  int pen = 0;  // from the run's start
  // Letters wholly to the right of the drawable part are not fetched. The margin of one font size
  // leaves room for a glyph that reaches back to the left of its pen.
  while (!text.empty() && baseline.x + pen / kPixelUnits < end + font.Size()) {
    constexpr int kQuarter = kPixelUnits / 4;
    // Rounds the pen to the nearest quarter of a pixel and asks for the glyph drawn at that shift.
    // If a pixel had 64 units, a pen of 100 would give 6 quarters: one whole pixel and shift 2.
    // The pen itself stays unrounded, so errors don't add up.
    const int quarters = (pen + kQuarter / 2) / kQuarter;
    const Glyph& glyph = font.GlyphOf(TakeCharacter(text), quarters % 4);
    const int left = baseline.x + quarters / 4 + glyph.left;
    const int top = baseline.y - glyph.top;
    // Must come before the test for an empty area, since spaces and clipped letters move the pen
    // too.
    pen += glyph.advance;
    const RECT area = IntersectionOf({left, top, left + glyph.width, top + glyph.height}, within);
    if (IsEmpty(area)) continue;
    canvas.Draw(area, [&](std::uint32_t* pixels, int column, int row, int count) {
      // Coverage lies row by row, and clipping may start a span inside the glyph. For a glyph 8
      // wide at left 10 and top 20, the span at column 13 of row 22 starts at 2 * 8 + 3 = 19.
      const std::size_t first =
          static_cast<std::size_t>(row - top) * static_cast<std::size_t>(glyph.width) +
          static_cast<std::size_t>(column - left);
      BlendCoverage(pixels, glyph.coverage.data() + first, count, color);
    });
  }
  const LOGFONTW& description = state.font->description;
  const int right = baseline.x + width;
  if (description.lfUnderline) DrawTextRule(context, baseline.x, right, baseline.y + 1, within);
  if (description.lfStrikeOut) {
    DrawTextRule(context, baseline.x, right, baseline.y - font.Size() * 3 / 10, within);
  }
}

HFONT CreateFontIndirectW(const LOGFONTW* description) {
  if (!description) return nullptr;
  auto font = std::make_shared<FontObject>();
  font->description = *description;
  return Adopt(std::move(font));
}

BOOL GetTextMetricsW(HDC context, TEXTMETRICW* metrics) {
  if (!context || !metrics) return FALSE;
  const Font& font = SelectedFont(context);
  const LOGFONTW& description = context->state.font->description;
  *metrics = {};
  metrics->tmHeight = font.Height();
  metrics->tmAscent = font.Ascent();
  metrics->tmDescent = font.Descent();
  metrics->tmInternalLeading = font.Height() - font.Size();
  metrics->tmAveCharWidth = font.AverageWidth();
  metrics->tmMaxCharWidth = font.MaximumWidth();
  // A weight of 0 leaves the choice to the system, so the normal weight is reported.
  metrics->tmWeight = description.lfWeight ? description.lfWeight : FW_NORMAL;
  metrics->tmDigitizedAspectX = GetDeviceCaps(context, LOGPIXELSX);
  metrics->tmDigitizedAspectY = GetDeviceCaps(context, LOGPIXELSY);
  metrics->tmFirstChar = u' ';
  metrics->tmLastChar = u'\uFFFC';
  metrics->tmDefaultChar = u'\u25A1';
  metrics->tmBreakChar = u' ';
  metrics->tmItalic = description.lfItalic;
  metrics->tmUnderlined = description.lfUnderline;
  metrics->tmStruckOut = description.lfStrikeOut;
  metrics->tmCharSet = description.lfCharSet;
  return TRUE;
}

BOOL GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, SIZE* size) {
  if (!context || !size || length < 0) return FALSE;
  Font& font = SelectedFont(context);
  *size = {TextWidth(font, View(text, length)), font.Height()};
  return TRUE;
}

BOOL TextOutW(HDC context, int x, int y, LPCWSTR text, int length) {
  if (!context || length < 0) return FALSE;
  const std::u16string_view view = View(text, length);
  Font& font = SelectedFont(context);
  const UINT align = context->state.textAlign;
  // TA_CENTER contains the bit of TA_RIGHT, so it must be compared whole and tested first. The
  // same holds for TA_BASELINE and TA_BOTTOM below.
  if ((align & TA_CENTER) == TA_CENTER) {
    x = Sum(x, -TextWidth(font, view) / 2);
  } else if (align & TA_RIGHT) {
    x = Sum(x, -TextWidth(font, view));
  }
  if ((align & TA_BASELINE) != TA_BASELINE) {
    // Without a vertical flag `y` is the top of the text, and the ascent leads down to the
    // baseline; from the bottom the descent leads up to it.
    y = Sum(y, align & TA_BOTTOM ? -font.Descent() : font.Ascent());
  }
  DrawRun(context, view, Canvas(context).ToPixel(x, y), kEverywhere);
  return TRUE;
}
