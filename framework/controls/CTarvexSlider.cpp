/*
 * Draws a slider from pictures, horizontal or vertical, with an optional tick mark and a colour
 * scale in its groove. A table of measures for each style feeds the rectangle methods, and these
 * go through MakeRect, which alone deals with orientation and with the side the thumb points to.
 * Draw paints background, groove with scale, tick and thumb in that order. The scale is computed
 * once into strip_ and used again until its length changes or InvalidateFill drops it, so a change
 * of colours has to go through that method. The static size methods let the builder find a size
 * before there is a slider.
 */
#include "framework/controls/CTarvexSlider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/ColorConversions.h"
#include "framework/foundation/Numeric.h"

namespace Vantor {
namespace {

constexpr CColor kBlack(0xFF000000);
constexpr CColor kWhite(0xFFFFFFFF);

const CPaneBuilder<CTarvexSlider> builder("CTarvexSlider");

using IconGetter = const CIcon* (CDrawTools::*)();
using PictureGetter = const CPicture* (CDrawTools::*)();
using Tools = CDrawTools;

// The first of a pair is for horizontal sliders.
struct GroovePictures {
  PictureGetter start[2];
  PictureGetter middle[2];
  PictureGetter end[2];
};

constexpr GroovePictures kGroove = {
    {&Tools::GetSliderGrooveLeftImage, &Tools::GetSliderGrooveTopImage},
    {&Tools::GetSliderGrooveHMidImage, &Tools::GetSliderGrooveVMidImage},
    {&Tools::GetSliderGrooveRightImage, &Tools::GetSliderGrooveBottomImage}};
constexpr GroovePictures kGroove2 = {
    {&Tools::GetSlider2GrooveLeftImage, &Tools::GetSlider2GrooveTopImage},
    {&Tools::GetSlider2GrooveHMidImage, &Tools::GetSlider2GrooveVMidImage},
    {&Tools::GetSlider2GrooveRightImage, &Tools::GetSlider2GrooveBottomImage}};
constexpr GroovePictures kGroove3 = {
    {&Tools::GetSlider3GrooveLeftImage, &Tools::GetSlider3GrooveTopImage},
    {&Tools::GetSlider3GrooveHMidImage, &Tools::GetSlider3GrooveVMidImage},
    {&Tools::GetSlider3GrooveRightImage, &Tools::GetSlider3GrooveBottomImage}};

// How many values there are from the minimum to the maximum, one apart.
double CountPositions(const CNumber& minimum, const CNumber& maximum) {
  return std::abs(RoundNearest(maximum) - RoundNearest(minimum)) + 1;
}

// With t from 0 to 1 the result lies between a and b and so fits a byte: 100 and 200 at 0.25 give
// 125.
std::uint8_t Mix(std::uint8_t a, std::uint8_t b, double t) {
  return static_cast<std::uint8_t>(RoundNearest(a * (1 - t) + b * t));
}

}  // namespace

// Distances across the slider begin at the edge that the thumb lies at, those along it at its ends.
struct CTarvexSlider::Metrics {
  std::int32_t trackInset;               // to the first and the last position
  // The end is exclusive: 3 and 4 make a thumb 7 long with its position in the middle.
  std::int32_t thumbBack, thumbForward;  // from its position
  // thumbDepth is where the thumb ends, not its extent from thumbInset: 1 and 12 make a thumb 11
  // deep. It is also the depth that the whole slider asks for.
  std::int32_t thumbInset, thumbDepth;
  std::int32_t grooveFrom, grooveTo;       // across
  std::int32_t grooveInset, grooveMiddle;  // where the cap begins and where it ends
  std::int32_t fillFrom, fillTo, fillInset;
  IconGetter thumbs[4];  // pointing up, down, left, right
  const GroovePictures& groove;
};

// The control size matters only for the standard look, which is also what an unknown style gets;
// the other two come in one size. In each table fillInset equals trackInset, and GetFillRect
// relies on that.
const CTarvexSlider::Metrics& CTarvexSlider::GetMetrics(std::uint32_t style,
                                                        std::uint32_t controlSize) {
  static constexpr Metrics kStandard = {
      .trackInset = 6,
      .thumbBack = 3,
      .thumbForward = 4,
      .thumbInset = 1,
      .thumbDepth = 12,
      .grooveFrom = 3,
      .grooveTo = 7,
      .grooveInset = 4,
      .grooveMiddle = 6,
      .fillFrom = 4,
      .fillTo = 6,
      .fillInset = 6,
      .thumbs = {&Tools::GetSliderUpButtonSmIcon, &Tools::GetSliderDnButtonSmIcon,
                 &Tools::GetSliderLfButtonSmIcon, &Tools::GetSliderRtButtonSmIcon},
      .groove = kGroove};
  static constexpr Metrics kLarge = {
      .trackInset = 8,
      .thumbBack = 4,
      .thumbForward = 5,
      .thumbInset = 0,
      .thumbDepth = 16,
      .grooveFrom = 5,
      .grooveTo = 9,
      .grooveInset = 6,
      .grooveMiddle = 8,
      .fillFrom = 6,
      .fillTo = 8,
      .fillInset = 8,
      .thumbs = {&Tools::GetSliderUpButtonLgIcon, &Tools::GetSliderDnButtonLgIcon,
                 &Tools::GetSliderLfButtonLgIcon, &Tools::GetSliderRtButtonLgIcon},
      .groove = kGroove};
  static constexpr Metrics kBlock = {
      .trackInset = 4,
      .thumbBack = 4,
      .thumbForward = 5,
      .thumbInset = 0,
      .thumbDepth = 16,
      .grooveFrom = 6,
      .grooveTo = 10,
      .grooveInset = 3,
      .grooveMiddle = 4,
      .fillFrom = 7,
      .fillTo = 9,
      .fillInset = 4,
      .thumbs = {&Tools::GetSlider2UpButtonIcon, &Tools::GetSlider2DnButtonIcon,
                 &Tools::GetSlider2LfButtonIcon, &Tools::GetSlider2RtButtonIcon},
      .groove = kGroove2};
  static constexpr Metrics kLumbrel = {
      .trackInset = 6,
      .thumbBack = 6,
      .thumbForward = 7,
      .thumbInset = 0,
      .thumbDepth = 12,
      .grooveFrom = 3,
      .grooveTo = 9,
      .grooveInset = 4,
      .grooveMiddle = 7,
      .fillFrom = 6,
      .fillTo = 8,
      .fillInset = 6,
      .thumbs = {&Tools::GetSlider3UpButtonIcon, &Tools::GetSlider3DnButtonIcon,
                 &Tools::GetSlider3LfButtonIcon, &Tools::GetSlider3RtButtonIcon},
      .groove = kGroove3};
  if (style == kSlider_Block) return kBlock;
  if (style == kSlider_Lumbrel) return kLumbrel;
  return controlSize == kControlSize_Large ? kLarge : kStandard;
}

// The default colours make a gradient run from black to white when the layout names only the kind
// of fill.
CTarvexSlider::CTarvexSlider(CView* parent, CViewParams& params)
    : CCustomSlider(parent, params),
      style_(static_cast<std::uint32_t>(params.GetSliderStyle(kSlider_Standard))),
      ticks_(static_cast<std::uint32_t>(params.GetSliderTicks(kTicks_None))),
      tickLocation_(params.GetSliderTickLoc(0)),
      fill_(static_cast<std::uint32_t>(params.GetSliderFill(kSliderFill_None))),
      color1_(params.GetColor1(kBlack.GetValue())),
      color2_(params.GetColor2(kWhite.GetValue())) {
  SetInvalidOnActivate(true);
  SetDrawBuffer(true);
  ClampValue();
}

// Takes no colour scale; SetFill gives it one afterwards.
CTarvexSlider::CTarvexSlider(CView* parent, const CRect& frame, std::uint32_t options,
                             std::uint32_t binding, CObjID id, std::uint32_t style,
                             std::uint32_t controlSize, std::uint32_t orientation,
                             std::uint32_t ticks, const CNumber& tickLocation, const CNumber& value,
                             const CNumber& minimum, const CNumber& maximum)
    : CCustomSlider(parent, frame, options, binding, id, controlSize, orientation, value, minimum,
                    maximum),
      style_(style),
      ticks_(ticks),
      tickLocation_(tickLocation),
      color1_(kBlack),
      color2_(kWhite) {
  SetInvalidOnActivate(true);
  SetDrawBuffer(true);
  ClampValue();
}

// Virtual calls made from Dispose still reach this class here; from the destructor of a base they
// no longer would.
CTarvexSlider::~CTarvexSlider() { Dispose(); }

// Sizes

std::int32_t CTarvexSlider::GetThumbDepth(std::uint32_t style, std::uint32_t controlSize) {
  return GetMetrics(style, controlSize).thumbDepth;
}

// The insets at both ends and the pixel of the first position: 13 for the standard look. Callers
// add one pixel for each further position.
std::int32_t CTarvexSlider::GetEndAllowance(std::uint32_t style, std::uint32_t controlSize) {
  return 2 * GetMetrics(style, controlSize).trackInset + 1;
}

// A length at which each value has its own pixel, within limits. In the standard look 0 to 100
// gives 100 + 13 = 113. A range of 0 to 10 is raised to 33 positions and gives 45, one of 0 to
// 1000 is cut to 303 and gives 315. A number of positions set in the layout is taken as it is,
// without these limits.
std::int32_t CTarvexSlider::GetLayoutLength(const CViewParams& params, std::uint32_t style,
                                            std::uint32_t controlSize) {
  constexpr std::int32_t kFromRange = 0;
  std::int32_t positions = params.GetSliderPositions(kFromRange);
  if (positions == kFromRange) {
    positions = static_cast<std::int32_t>(std::clamp(
        CountPositions(params.GetNumberMinimum(0), params.GetNumberMaximum(0)), 33.0, 303.0));
  }
  return std::max(positions - 1, 0) + GetEndAllowance(style, controlSize);
}

// The same reckoning as GetLayoutLength for a slider that exists, with the caller's limits.
// leastPositions must not be greater than mostPositions, as std::clamp requires.
CPoint CTarvexSlider::GetSizeFor(double leastPositions, double mostPositions) const {
  const auto positions = static_cast<std::int32_t>(
      std::clamp(CountPositions(GetMinimum(), GetMaximum()), leastPositions, mostPositions));
  const std::int32_t length =
      std::max(positions - 1, 0) + GetEndAllowance(style_, GetControlSize());
  const std::int32_t depth = GetMetrics().thumbDepth;
  return IsVertical() ? CPoint{depth, length} : CPoint{length, depth};
}

// Places

CRect CTarvexSlider::MakeRect(std::int32_t start, std::int32_t end, std::int32_t from,
                              std::int32_t to) const {
  const CRect& b = GetBounds();
  const std::int32_t near = IsVertical() ? b.left : b.top;
  const std::int32_t far = IsVertical() ? b.right : b.bottom;
  const std::int32_t low = PointsRightOrDown() ? near + from : far - to;
  const std::int32_t high = low + to - from;
  return IsVertical() ? CRect{low, start, high, end} : CRect{start, low, end, high};
}

CRect CTarvexSlider::GetEndsRect(std::int32_t startInset, std::int32_t endInset, std::int32_t from,
                                 std::int32_t to) const {
  const CRect& b = GetBounds();
  return IsVertical() ? MakeRect(b.top + startInset, b.bottom - endInset, from, to)
                      : MakeRect(b.left + startInset, b.right - endInset, from, to);
}

// Both ends are positions that the thumb can take. A slider 113 long that begins at 0 has 6 to
// 106, which is 101 positions. One that is too short gets a single position, never a last before
// the first.
CCustomSlider::Range CTarvexSlider::GetTrackRange() const {
  const CRect& b = GetBounds();
  const std::int32_t first = (IsVertical() ? b.top : b.left) + GetMetrics().trackInset;
  const std::int32_t last = (IsVertical() ? b.bottom : b.right) - GetMetrics().trackInset - 1;
  return {first, std::max(first, last)};
}

CRect CTarvexSlider::GetTrackRect() const {
  const Metrics& m = GetMetrics();
  return GetEndsRect(m.grooveInset, m.grooveInset, m.grooveFrom, m.grooveTo);
}

CRect CTarvexSlider::GetThumbRect(std::int32_t position) const {
  const Metrics& m = GetMetrics();
  return MakeRect(position - m.thumbBack, position + m.thumbForward, m.thumbInset, m.thumbDepth);
}

CRect CTarvexSlider::GetTickRect(std::int32_t position) const {
  return MakeRect(position, position + 1, 0, GetMetrics().thumbDepth);
}

// The scale covers just the positions of the track, one pixel for each: 6 up to but not including
// 107 in a standard slider 113 long. So the colour under the thumb is the one that DrawThumb
// computes for its swatch.
CRect CTarvexSlider::GetFillRect() const {
  const Metrics& m = GetMetrics();
  return GetEndsRect(m.fillInset, m.fillInset, m.fillFrom, m.fillTo);
}

// Empty for the other styles, and DrawThumb takes that as a sign to draw no swatch.
CRect CTarvexSlider::GetSwatchRect(std::int32_t position) const {
  return style_ == kSlider_Block ? MakeRect(position - 1, position + 2, 4, 14) : CRect();
}

// A little more than the thumb is deep, along all of the slider.
bool CTarvexSlider::HitTrack(const CPoint& p) const {
  // The depth includes 2 more than the thumb, but the part outside the bounds is cut off, so a
  // slider just as deep as its thumb gains nothing.
  return GetEndsRect(0, 0, 0, GetMetrics().thumbDepth + 2).Intersect(GetBounds()).Contains(p);
}

// The colour scale and the tick mark

void CTarvexSlider::SetFill(std::uint32_t kind, CColor color1, CColor color2, bool redrawNow) {
  // Without a change the finished strip is kept and nothing is redrawn.
  if (kind == fill_ && color1 == color1_ && color2 == color2_) return;
  fill_ = kind;
  color1_ = color1;
  color2_ = color2;
  InvalidateFill(redrawNow);
}

// The hook is asked only while the kind is kSliderFill_Custom, which has to be set by SetFill;
// with another kind it is merely kept.
void CTarvexSlider::SetFillHook(FillHook hook, bool redrawNow) {
  fillHook_ = std::move(hook);
  InvalidateFill(redrawNow);
}

// Dropping the hook needs no redraw of its own: if the kind was none already, no scale is on show.
void CTarvexSlider::ClearFill(bool redrawNow) {
  fillHook_ = nullptr;
  SetFill(kSliderFill_None, kBlack, kWhite, redrawNow);
}

void CTarvexSlider::InvalidateFill(bool redrawNow) {
  // Has to come before the redraw, since DrawFill takes a strip of the right size as it is and
  // would show the old colours again.
  strip_.reset();
  RefreshAll(redrawNow);
}

// The tick is not part of the strip, so the strip can stay.
void CTarvexSlider::SetTicks(std::uint32_t ticks, const CNumber& location, bool redrawNow) {
  ticks_ = ticks;
  tickLocation_ = location;
  RefreshAll(redrawNow);
}

CColor CTarvexSlider::GetFillColor(double place) const {
  constexpr CColor kGrey(128, 128, 128);
  // The hook gets the place from 0 at the start of the scale to 1 at its end. Without a hook the
  // scale is grey.
  if (fill_ == kSliderFill_Custom) return fillHook_ ? fillHook_(place, *this) : kGrey;
  // This test and the next line depend on the order of the constants: the solid kinds first, then
  // the gradients, with nothing else between them.
  if (fill_ < kSliderFill_SolidRGB || fill_ > kSliderFill_GradientHSV) return kGrey;
  // A solid fill stays at 0 and so has color1 all along.
  const double t = fill_ >= kSliderFill_GradientRGB ? place : 0;
  // The parts are mixed as they stand and converted afterwards, so for HSV a gradient runs through
  // the hues in between. Hue is mixed like the rest and doesn't wrap round: 240 to 10 passes 125
  // half way.
  std::uint8_t a = Mix(color1_.GetRed(), color2_.GetRed(), t);
  std::uint8_t b = Mix(color1_.GetGreen(), color2_.GetGreen(), t);
  std::uint8_t c = Mix(color1_.GetBlue(), color2_.GetBlue(), t);
  switch (fill_) {
    case kSliderFill_SolidHSV:
    case kSliderFill_GradientHSV:
      // Converts in place; the three bytes hold red, green and blue from here on.
      HsvToRgb(a, b, c);
      break;
    case kSliderFill_SolidCMY:
    case kSliderFill_GradientCMY:
      // Each part is the complement of a light: 255, 0, 0 becomes 0, 255, 255.
      return {static_cast<std::uint8_t>(255 - a), static_cast<std::uint8_t>(255 - b),
              static_cast<std::uint8_t>(255 - c)};
    default:
      break;
  }
  return {a, b, c};
}

// Drawing

void CTarvexSlider::Draw(const CDrawRequest& request) {
  DrawBackground(request);
  DrawTrack(request, GetTrackRect());
  // A tick outside the range is left out, as it has no position on the track.
  if (ticks_ != kTicks_None && GetMinimum() <= tickLocation_ && tickLocation_ <= GetMaximum()) {
    DrawTick(request, GetTickRect(ValueToPosition(tickLocation_)));
  }
  // The thumb goes last, so it covers the tick when it stands on it.
  DrawThumb(request, GetThumbRect(GetThumbPosition()), GetThumbPosition());
}

void CTarvexSlider::DrawTrack(const CDrawRequest&, const CRect& track) {
  const Metrics& m = GetMetrics();
  // The length of each end piece, 2 in the standard look. A slider from 0 to 113 has its groove
  // from 4 to 109: the ends take 4 to 6 and 107 to 109, the middle what lies between.
  const std::int32_t cap = m.grooveMiddle - m.grooveInset;
  CRect start = track, middle = track, end = track;
  if (IsVertical()) {
    start.bottom = middle.top = track.top + cap;
    end.top = middle.bottom = track.bottom - cap;
  } else {
    start.right = middle.left = track.left + cap;
    end.left = middle.right = track.right - cap;
  }
  CDrawTools& tools = *CDrawTools::Get();
  const auto draw = [&](const PictureGetter(&pictures)[2], const CRect& rect) {
    // A short slider may have no middle left.
    if (!rect.IsEmpty()) GetPort()->DrawPicture(*(tools.*pictures[IsVertical()])(), rect);
  };
  draw(m.groove.start, start);
  draw(m.groove.middle, middle);
  draw(m.groove.end, end);

  if (fill_ != kSliderFill_None && !GetFillRect().IsEmpty()) DrawFill(GetFillRect());
}

// Expects a rectangle that isn't empty, which DrawTrack has checked. The strip is one pixel thick
// and is stretched across the groove when drawn. A hook is therefore asked once for each pixel of
// the length, not at each redraw of the scale.
void CTarvexSlider::DrawFill(const CRect& fill) {
  if (!CanAct()) return;
  const std::int32_t length = IsVertical() ? fill.GetHeight() : fill.GetWidth();
  const CPoint size = IsVertical() ? CPoint{1, length} : CPoint{length, 1};
  // A change of size is noticed here, so resizing needs no call of InvalidateFill.
  if (!strip_ || strip_->GetSize() != size) {
    auto strip = std::make_unique<CMemoryPixmap>(8, size.x, size.y, 3, 1);
    for (std::int32_t i = 0; i < length; ++i) {
      // In a scale of 101 pixels, pixel 25 has the place 0.25. A single pixel has no distance to
      // divide by and takes the first colour.
      const CColor color = GetFillColor(length < 2 ? 0 : double(i) / (length - 1));
      // Along a vertical strip the next pixel is a row further on, along a horizontal one a byte.
      std::uint8_t* sample =
          strip->GetBaseAddress() + (IsVertical() ? i * strip->GetRowBytes() : i);
      for (const std::uint8_t part : {color.GetRed(), color.GetGreen(), color.GetBlue()}) {
        *sample = part;
        // Red, green and blue lie in separate planes, so the next part of the same pixel is a
        // whole plane away.
        sample += strip->GetPlaneBytes();
      }
    }
    // Kept only once it is complete: if the hook throws, no half-filled strip is left behind.
    strip_ = std::move(strip);
  }
  GetPort()->DrawPixmap(*strip_, strip_->GetBounds(), fill);
}

void CTarvexSlider::DrawTick(const CDrawRequest&, const CRect& tick) {
  if (CanAct()) GetPort()->FillRect(tick, *CDrawTools::Get()->GetShadowBrush());
}

void CTarvexSlider::DrawThumb(const CDrawRequest&, const CRect& thumb, std::int32_t position) {
  // Matches the order of Metrics::thumbs: 0 up, 1 down, 2 left, 3 right.
  const int direction = 2 * IsVertical() + PointsRightOrDown();
  const CIcon& icon = *(CDrawTools::Get()->*GetMetrics().thumbs[direction])();
  GetPort()->DrawPicture(icon.GetStateImage(IsEnabledNow(), IsActive(), IsPressed(), IsRollover()),
                         thumb);

  // The block has a window in it that shows the colour.
  const CRect swatch = GetSwatchRect(position);
  if (fill_ == kSliderFill_None || swatch.IsEmpty() || !CanAct()) return;
  const auto [first, last] = GetTrackRange();
  // Position 56 on a track from 6 to 106 gives 0.5. A track with a single position would divide by
  // zero and counts as the start.
  const double place = last > first ? double(position - first) / (last - first) : 0;
  // Asks for the colour directly instead of reading the strip, so a hook is called here with each
  // drawing of the thumb.
  GetPort()->FillRect(swatch, CBrush(GetFillColor(place)));
}

// The builder

void CPaneBuilder<CTarvexSlider>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kSlider_Standard), NAMED(kSlider_Block), NAMED(kSlider_Lumbrel),
                          NAMED(kTicks_None), NAMED(kTicks_OneLoc), NAMED(kSliderFill_None),
                          NAMED(kSliderFill_Custom), NAMED(kSliderFill_SolidRGB),
                          NAMED(kSliderFill_SolidCMY), NAMED(kSliderFill_SolidHSV),
                          NAMED(kSliderFill_GradientRGB), NAMED(kSliderFill_GradientCMY),
                          NAMED(kSliderFill_GradientHSV)});
}

// The default style has to be the same as in the constructor, or the size would be reckoned for
// another look. A standard slider from 0 to 100 gets 113 by 12, a vertical one 12 by 113.
void CPaneBuilder<CTarvexSlider>::ResolveSize(CWindow* context, CViewParams& params) {
  const auto style = static_cast<std::uint32_t>(params.GetSliderStyle(kSlider_Standard));
  const auto size = static_cast<std::uint32_t>(params.GetControlSize(kControlSize_Normal));
  const std::int32_t length = CTarvexSlider::GetLayoutLength(params, style, size);
  const std::int32_t depth = CTarvexSlider::GetThumbDepth(style, size);
  const bool isVertical =
      IsVerticalOrient(static_cast<std::uint32_t>(params.GetControlOrient(kControlOrient_Default)));
  isVertical ? params.CompleteSize(depth, length) : params.CompleteSize(length, depth);
  CPaneBuilder<CCustomSlider>::ResolveSize(context, params);
}

CView* CPaneBuilder<CTarvexSlider>::Build(CView* parent, CViewParams& params) {
  return new CTarvexSlider(parent, params);
}

}  // namespace Vantor
