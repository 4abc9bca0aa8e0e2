// The sizes of text fields: what a layout asks for, and growing with the text.
#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/panes/CEditString.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constexpr std::int32_t kCaretRoom = 2;
constexpr std::int32_t kFramedSpace = 6;  // what frame and white space take at least
constexpr std::int32_t kPlainSpace = 2;
constexpr std::int32_t kGrowRoom = 4;  // beside a text that the field fits to

// Gives one direction of a frame another size. Place 0 keeps its low side, 1 its middle, 2 its high
// side, as far as the parent's bounds allow.
void Resize(std::int32_t& low, std::int32_t& high, std::int32_t place, std::int32_t size,
            std::int32_t parentLow, std::int32_t parentHigh) {
  // Halves are taken from the old extent: 10 to 50 with a new size of 20 gives 10 + 20 - 10 = 20,
  // thus 20 to 40. With place 2 it becomes 30 to 50.
  if (place == 1) low += (high - low) / 2 - size / 2;
  if (place == 2) low = high - size;
  // The parent's low side is applied last and so wins. A size of 120 in a parent from 0 to 100
  // first gives a low of -20, then 0, and the high side is cut to 100.
  low = std::max(std::min(low, parentHigh - size), parentLow);
  high = std::min(low + size, parentHigh);
}

}  // namespace

// The layout's size

CPoint CEditString::MeasureField(CSystemPort& port, const CViewParams& params, const CFont& font,
                                 const CRect& frame, const CRect& whiteSpace) {
  // Static, because the layout needs the size before there is a view. The two rectangles are used
  // as widths of the four sides, not as places.
  const CFontInfo info = port.GetFontInfo(font);
  const std::int32_t digit = port.GetTextWidth("0", font);
  // The widest demand counts, and one digit is the least. With digits 7 wide and a widest
  // character of 12, five digits need 35 and three characters 36, so the text gets 36.
  const std::int32_t text =
      std::max({params.GetTextWidth(0), digit, params.GetTextDigits(0) * digit,
                params.GetTextCharacters(0) * info.maximumWidth});
  const std::int32_t lines = std::max(params.GetTextLines(1), 1);
  return {
      text + kCaretRoom + frame.left + frame.right + whiteSpace.left + whiteSpace.right,
      info.GetLineHeight() * lines + frame.top + frame.bottom + whiteSpace.top + whiteSpace.bottom};
}

void CPaneBuilder<CEditString>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kEdit_NoOptions), NAMED(kEdit_MultiLine), NAMED(kEdit_AutoGrow),
                          NAMED(kEdit_NoFrame), NAMED(kEdit_ReadOnly), NAMED(kEdit_Password),
                          NAMED(kEdit_CanScroll), NAMED(kEdit_ReturnIsEnter),
                          NAMED(kEdit_IgnoreFKeys), NAMED(kEdit_NoRangeAlert)});
}

void CPaneBuilder<CEditString>::ResolveSize(CWindow* context, CViewParams& params) {
  // A field without a frame asks for no room for one, only for its white space.
  const bool framed = !(params.GetTextOptions(0) & kEdit_NoFrame);
  const CPoint size = CEditString::MeasureField(*context->GetPort(), params, params.GetTextFont(),
                                                framed ? CEditString::kFrame : CRect{},
                                                params.GetWhiteSpace({1, 1, 1, 1}));
  params.CompleteSize(size.x + params.GetPadWidth(0), size.y + params.GetPadHeight(0));
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CEditString>::Build(CView* parent, CViewParams& params) {
  return new CEditString(parent, params);  // the parent owns it
}

// The view's own

CPoint CEditString::Measure(const CString& text) const {
  // One line of text, whatever the field's options. Without a port nothing can be measured, and
  // the size is zero.
  CSystemPort* port = GetPort();
  if (!port) return {};
  const std::int32_t space = Has(kFramed) ? kFramedSpace : kPlainSpace;
  return {port->GetTextWidth(text, *GetFont()) + space + kCaretRoom,
          port->GetFontInfo(*GetFont()).GetLineHeight() + space};
}

// Room for two digits: with zeros 7 wide, a framed field needs 14 + 6 + 2 = 22.
CPoint CEditString::GetMinSize() const { return Measure("00"); }
CPoint CEditString::GetNaturalSize() const { return Measure(GetText()); }

// Growing

bool CEditString::IsAutoGrow() const { return Has(kAutoGrow); }

void CEditString::SetAutoGrow(bool grow) {
  Set(kAutoGrow, grow);
  // Switched off, this returns at once and the field keeps the size it has grown to.
  FitToText();
}

void CEditString::SetGrowLimits(std::int32_t anchor, std::int32_t minWidth, std::int32_t maxWidth,
                                std::int32_t minLines, std::int32_t maxLines) {
  // The anchor holds two places for Resize: the remainder by 3 for the width, the quotient for the
  // height. Anchor 5 keeps the right side (5 % 3 = 2) and the vertical middle (5 / 3 = 1). Others
  // than 0 to 8 count as 0, the left and upper side.
  growAnchor_ = anchor >= 0 && anchor <= 8 ? anchor : 0;
  minGrowWidth_ = std::max(minWidth, 3);
  // A maximum below its minimum is raised to it, so the range is never empty.
  maxGrowWidth_ = std::max(maxWidth, minGrowWidth_);
  minGrowLines_ = std::max(minLines, 1);
  maxGrowLines_ = std::max(maxLines, minGrowLines_);
  FitToText();
}

void CEditString::FitToText() {
  if (!GetNativeControl() || !Has(kAutoGrow) || !GetParentView()) return;
  // The width has to come first: in a field with several lines it decides where the text wraps,
  // and FitHeight counts those lines.
  FitWidth();
  if (Has(kMultiLine)) FitHeight();
}

void CEditString::FitWidth() {
  const bool multiLine = Has(kMultiLine);
  const std::int32_t least = std::max(minGrowWidth_, 3) + (multiLine ? kGrowRoom : 0);
  // Bounded here again, since std::clamp below needs a lower limit that isn't above the upper one.
  const std::int32_t most = std::max(maxGrowWidth_, least);
  const CString text = GetText();
  std::int32_t wanted = least;
  if (text.HasText()) {
    // Text of several lines is measured as wrapped at the greatest width, so it takes only what
    // its longest wrapped line needs.
    wanted = kGrowRoom + (multiLine ? GetPort()->GetTextSize(text, *GetFont(), most, kTextWrap).x
                                    : GetPort()->GetTextWidth(text, *GetFont()));
  }
  const bool fits = wanted <= most;
  const std::int32_t space = Has(kFramed) ? kFramedSpace : kPlainSpace;
  // With limits of 20 and 100 and at most 6 of white space, a framed single line of 50 wants 54
  // and becomes 60 wide. One of 120 wants 124, is held at 100 and becomes 106; it doesn't fit and
  // goes on scrolling.
  std::int32_t width =
      std::clamp(wanted, least, most) + std::max(whiteSpace_.left + whiteSpace_.right, space);
  if (multiLine && Has(kScrollBar)) width += GetSystemMetrics(SM_CXVSCROLL) + 1;

  CRect frame = GetFrame();
  // An unchanged width leaves both frame and selection alone.
  if (frame.GetWidth() == width) return;
  const CRect& parent = GetParentView()->GetBounds();
  Resize(frame.left, frame.right, growAnchor_ % 3, width, parent.left, parent.right);
  SetFrame(frame);
  if (multiLine || !fits) return;

  // A text that had been scrolled is seen whole again.
  std::uint32_t start, end;
  // The selection goes to the start and then back, so the user finds it as it was.
  GetSelection(start, end);
  SetSelection(0, 0);
  SetSelection(static_cast<std::int32_t>(start), static_cast<std::int32_t>(end));
}

void CEditString::FitHeight() {
  const std::int32_t fewest = std::max(minGrowLines_, 1);
  // Five lines of text with a maximum of three give a height of three; the others have to be
  // scrolled to.
  const std::int32_t lines = std::clamp(GetLineCount(), fewest, std::max(maxGrowLines_, fewest));
  const std::int32_t space = Has(kFramed) ? kFramedSpace : kPlainSpace;
  const std::int32_t height = lines * GetPort()->GetFontInfo(*GetFont()).GetLineHeight() +
                              std::max(whiteSpace_.top + whiteSpace_.bottom, space);
  CRect frame = GetFrame();
  if (frame.GetHeight() == height) return;
  const CRect& parent = GetParentView()->GetBounds();
  Resize(frame.top, frame.bottom, growAnchor_ / 3, height, parent.top, parent.bottom);
  SetFrame(frame);
}

}  // namespace Vantor
