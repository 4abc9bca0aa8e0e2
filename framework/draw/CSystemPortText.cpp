// The text operations of CSystemPort.
#include <algorithm>
#include <bit>
#include <numeric>
#include <string>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/TextMeasures.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/ScopeExit.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

// Without mnemonics an ampersand is drawn as itself. With them it marks the next character, which
// is underlined unless they are hidden. Asking to hide them has no effect on its own.
UINT PrefixFlags(TextStyle style) {
  if (!(style & kTextMnemonics)) return DT_NOPREFIX;
  return style & kTextHideMnemonics ? DT_HIDEPREFIX : 0;
}

UINT AlignFlags(std::int32_t align) {
  if (align == kAlign_Center) return DT_CENTER;
  return align == kAlign_Right ? DT_RIGHT : DT_LEFT;
}

// Turns the height at which the anchor lies into that of the baseline. With y 100, ascent 12,
// descent 4 and leading 2, the line top gives 114, the top 112, the bottom 96 and the line bottom
// 94. The middle gives 100 + 17 / 2 - 4 = 104, so the text reaches from 92 to 108.
std::int32_t BaselineOf(std::int32_t y, std::int32_t anchor, const TEXTMETRICW& metrics) {
  const std::int32_t ascent = metrics.tmAscent;
  const std::int32_t descent = metrics.tmDescent;
  const std::int32_t leading = metrics.tmExternalLeading;
  switch (anchor) {
    case kAnchor_LineTop:
      return AddWithin(y, ascent + leading);
    case kAnchor_Top:
      return AddWithin(y, ascent);
    case kAnchor_Middle:
      return AddWithin(y, (descent + ascent + 1) / 2 - descent);
    case kAnchor_Bottom:
      return SubtractWithin(y, descent);
    case kAnchor_LineBottom:
      return SubtractWithin(y, leading + descent);
    // Any other anchor means that y is the baseline itself.
    default:
      return y;
  }
}

// Keeps `kept` characters of a text, and the ellipsis in place of the others.
CString Shorten(const CString& text, const CString& ellipsis, std::uint32_t kept,
                std::int32_t trim) {
  const std::uint32_t length = text.GetLength();
  // By default the cut is in the middle and the front gets the odd character: of 5 kept, 3 are in
  // front and 2 at the back. `kept` must not exceed the length, or the unsigned subtraction below
  // could wrap.
  std::uint32_t front = (kept + 1) / 2;
  if (trim == kTrim_Start) front = 0;
  if (trim == kTrim_End) front = kept;
  const std::uint32_t back = kept - front;
  return text.Left(text.GetPos(front)) + ellipsis + text.Mid(text.GetPos(length - back));
}

}  // namespace

void CSystemPort::SelectTextColor(HDC context, TextStyle style) const {
  // The first match wins: disabled, then fill colour, then pen colour. With none of them the
  // context keeps the text colour it has.
  if (style & kTextDisabled) {
    ::SetTextColor(context, PackRGB(*CDrawTools::Get()->GetDisabledTextColor()));
  } else if (style & kTextFillColor) {
    ::SetTextColor(context, PackRGB(brush_.GetColor()));
  } else if (style & kTextPenColor) {
    ::SetTextColor(context, PackRGB(pen_.GetColor()));
  }
}

CFontInfo CSystemPort::GetFontInfo(const CFont& font) {
  TEXTMETRICW metrics{};
  GetTextMetricsW(SetFont(font), &metrics);
  return {metrics.tmAscent, metrics.tmDescent, metrics.tmExternalLeading, metrics.tmMaxCharWidth,
          metrics.tmAveCharWidth};
}

// In the current font, which the context has selected.
std::int32_t CSystemPort::MeasureWidth(HDC context, const CString& text, TextStyle style) const {
  const bool hasMnemonics = style & kTextMnemonics;
  // Only the text and the mnemonics flag identify a width, so the function given here must not
  // depend on any other style. Hiding mnemonics doesn't matter, as an underline takes no width.
  return font_.GetMeasures().GetWidth(text.GetUTF8(), hasMnemonics, [&] {
    const std::u16string wide = text.ToWide();
    const int length = static_cast<int>(wide.size());
    // DrawTextW leaves the ampersand out of the width, so "&File" is as wide as "File".
    // GetTextExtentPoint32W would count it as a character.
    if (hasMnemonics) {
      RECT rect{};
      DrawTextW(context, wide.c_str(), length, &rect,
                DT_CALCRECT | DT_SINGLELINE | PrefixFlags(style));
      return rect.right - rect.left;
    }
    SIZE size{};
    GetTextExtentPoint32W(context, wide.c_str(), length, &size);
    return size.cx;
  });
}

std::int32_t CSystemPort::GetTextWidth(const CString& text, const CFont& font, TextStyle style) {
  // The font has to be set first, since MeasureWidth works with the current one.
  return MeasureWidth(SetFont(font), text, style);
}

CPoint CSystemPort::GetTextSize(const CString& text, const CFont& font, std::int32_t wrapWidth,
                                TextStyle style) {
  const HDC context = SetFont(font);
  const bool wraps = style & kTextWrap;
  const std::u16string wide = text.ToWide();
  // The width is the limit for wrapping, though a single longer word still widens the rectangle. A
  // single line starts from zero and is extended. As the corner is at (0, 0), right and bottom are
  // the size.
  RECT rect{0, 0, wraps ? wrapWidth : 0, 0};
  DrawTextW(context, wide.c_str(), static_cast<int>(wide.size()), &rect,
            DT_CALCRECT | (wraps ? DT_WORDBREAK : DT_SINGLELINE) | PrefixFlags(style));
  return {rect.right, rect.bottom};
}

void CSystemPort::TrimText(CString& text, const CFont& font, std::int32_t width, std::int32_t trim,
                           TextStyle style) {
  if (trim == kTrim_None) return;
  // Two pixels are kept free, but the limit never falls below 1: width 50 gives 48, width 0 gives
  // 1.
  const std::int32_t limit = std::max(SubtractWithin(width, 2), 1);
  // This also makes `font` the current one, on which the measures and TrimTo below rely.
  if (GetTextWidth(text, font, style) <= limit) return;
  text = font_.GetMeasures().GetTrimmed(text.GetUTF8(), limit, trim, style & kTextMnemonics,
                                        [&] { return TrimTo(text, limit, trim, style); });
}

// The longest text that fits, found by halving steps. Nothing when not one character does.
CString CSystemPort::TrimTo(const CString& text, std::int32_t limit, std::int32_t trim,
                            TextStyle style) const {
  const CString ellipsis = CString("$$$/Vantor/Ellipsis=...").Localize();
  const std::uint32_t length = text.GetLength();
  CString longest;
  std::uint32_t kept = 0;
  // Starts at the largest power of two below the length and tries to add each step once. With 10
  // characters of which 5 fit, 8 is too wide, 4 fits, 6 is too wide and 5 fits. This relies on the
  // width growing with the number kept.
  for (std::uint32_t step = std::bit_floor(std::max(length - 1, 1u)); step > 0; step /= 2) {
    // At least one character must give way to the ellipsis. For a text of none or one, every step
    // is skipped and the result is empty.
    if (kept + step >= length) continue;
    CString candidate = Shorten(text, ellipsis, kept + step, trim);
    if (MeasureWidth(GetDC(), candidate, style) > limit) continue;
    longest = std::move(candidate);
    kept += step;
  }
  return longest;
}

void CSystemPort::DrawString(const CString& text, const CPoint& point, const CFont& font,
                             std::int32_t align, std::int32_t anchor, TextStyle style) {
  const HDC context = ResetDrawState();
  SetFont(font);
  SelectTextColor(context, style);
  TEXTMETRICW metrics{};
  GetTextMetricsW(context, &metrics);
  const std::int32_t baseline = BaselineOf(point.y, anchor, metrics);
  const std::u16string wide = text.ToWide();
  const int length = static_cast<int>(wide.size());
  // TextOutW knows no mnemonics, so these texts go through DrawTextW, which wants a rectangle
  // instead of a baseline. It is built to the measured size: centred on 100 with width 41, it
  // reaches from 80 to 121, and its top lies one ascent above the baseline.
  if (style & kTextMnemonics) {
    const std::int32_t width = MeasureWidth(context, text, style);
    std::int32_t left = point.x;
    if (align == kAlign_Center) left = SubtractWithin(left, width / 2);
    if (align == kAlign_Right) left = SubtractWithin(left, width);
    const std::int32_t top = SubtractWithin(baseline, metrics.tmAscent);
    RECT rect{left, top, AddWithin(left, width), AddWithin(top, metrics.tmHeight)};
    DrawTextW(context, wide.c_str(), length, &rect,
              DT_SINGLELINE | AlignFlags(align) | PrefixFlags(style));
    return;
  }
  UINT textAlign = TA_BASELINE;
  if (align == kAlign_Center) textAlign |= TA_CENTER;
  if (align == kAlign_Right) textAlign |= TA_RIGHT;
  // The old alignment is put back because DrawTextW, used elsewhere on the same context, expects
  // the text to be aligned at the top left.
  const UINT previous = SetTextAlign(context, textAlign);
  TextOutW(context, point.x, baseline, wide.c_str(), length);
  SetTextAlign(context, previous);
}

void CSystemPort::DrawTextInRect(const CString& text, const CRect& rect, const CFont& font,
                                 std::int32_t horizontal, std::int32_t vertical, TextStyle style) {
  if (rect.IsEmpty()) return;
  CPoint point = rect.GetTopLeft();
  // std::midpoint can't overflow, as adding the two edges could.
  if (horizontal == kAlign_Center) point.x = std::midpoint(rect.left, rect.right);
  if (horizontal == kAlign_Right) point.x = rect.right;
  std::int32_t anchor = kAnchor_LineTop;
  if (vertical == kAlign_Center) {
    point.y = std::midpoint(rect.top, rect.bottom);
    anchor = kAnchor_Middle;
  } else if (vertical == kAlign_Bottom) {
    point.y = rect.bottom;
    anchor = kAnchor_LineBottom;
  }

  const CRegion clip = GetClip();
  // Set up before the clip changes, so that the old clip returns however the function is left.
  const ScopeExit restore([&] { SetClip(clip); });
  // SetClip replaces the clip, so the rectangle is intersected with the old one to keep the text
  // inside both. A text that is too long is cut off at the edges, not shortened.
  SetClip(IntersectRegions(clip, rect));
  DrawString(text, point, font, horizontal, anchor, style);
}

void CSystemPort::DrawTextBox(const CString& text, const CRect& rect, const CFont& font,
                              const CBrush& background, std::int32_t align, TextStyle style) {
  const HDC context = ResetDrawState();
  SetBackground(background);
  SetFont(font);
  SelectTextColor(context, style);
  const std::u16string wide = text.ToWide();
  // A copy, since DrawTextW takes a rectangle it may write to. Without DT_NOCLIP it cuts the text
  // off at this box, so the port's clip needn't change here.
  RECT box = ToRECT(rect);
  DrawTextW(context, wide.c_str(), static_cast<int>(wide.size()), &box,
            DT_WORDBREAK | AlignFlags(align) | PrefixFlags(style));
}

}  // namespace Vantor
