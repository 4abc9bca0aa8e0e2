/*
 * Keeps the pane's content rectangle in step with a document's base rectangle. On a scrolling axis
 * the content is as long as the base times local resolution, divided by base resolution, times
 * scale. Later changes of scale go through SetScale, which collects the new numbers, lets fit mode
 * replace the scale, and has the content placed around an anchor point. On an axis that doesn't
 * scroll it goes the other way: ContentChanged copies the content's edges into the base.
 * Conversions between pane and base units map from one of these rectangles to the other.
 */
#include "framework/panes/CScalePane.h"

#include <algorithm>

#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

const CPaneBuilder<CScalePane> builder("CScalePane");

constexpr double kUsualResolution = 72;
// Two lengths of this size still add up to less than the 32-bit limit.
constexpr double kMostPixels = 0x3FFFFFFF;  // of the content

// The resolutions end up as divisors, so zero must not get through. NaN fails the comparison too
// and gives the fallback.
double PositiveOr(double value, double fallback) { return value > 0 ? value : fallback; }

// Limits the number while it is still a double: 5e9 would not fit the integer that comes out.
std::int32_t ToPixels(double size) { return RoundToInt(std::clamp(size, 0.0, kMostPixels)); }

struct LayoutScales {
  explicit LayoutScales(const CViewParams& params)
      : size{std::max(params.GetViewBoundsWidth(0), 0), std::max(params.GetViewBoundsHeight(0), 0)},
        scale{PositiveOr(params.GetScaleX(1), 1), PositiveOr(params.GetScaleY(1), 1)},
        baseResolution{PositiveOr(params.GetBaseResolutionX(kUsualResolution), kUsualResolution),
                       PositiveOr(params.GetBaseResolutionY(kUsualResolution), kUsualResolution)},
        localResolution{
            PositiveOr(params.GetLocalResolutionX(kUsualResolution), kUsualResolution),
            PositiveOr(params.GetLocalResolutionY(kUsualResolution), kUsualResolution)} {}

  CPoint size;
  CScalePair scale;
  CScalePair baseResolution;
  CScalePair localResolution;
};

std::int32_t GetScaledWidth(const LayoutScales& s) {
  // For 600 units at base resolution 72, local resolution 96 and scale 1.5, this gives 600 * 96 /
  // 72 * 1.5 = 1200 pixels.
  return ToPixels(s.size.x * s.localResolution.x / s.baseResolution.x * s.scale.x);
}

std::int32_t GetScaledHeight(const LayoutScales& s) {
  return ToPixels(s.size.y * s.localResolution.y / s.baseResolution.y * s.scale.y);
}

}  // namespace

CScalePane::CScalePane(CView* parent, CViewParams& params)
    : CScrollPane(parent, params, params.GetFrameInterior(parent),
                  params.GetViewOptions(0, 0, kView_Target), params.GetViewBinding(0),
                  GetScaledWidth(LayoutScales(params)), GetScaledHeight(LayoutScales(params)),
                  params.GetViewID(CObjID())),
      base_(GetContent()),
      baseResolution_{kUsualResolution, kUsualResolution},
      localResolution_{kUsualResolution, kUsualResolution},
      fitCushion_(params.GetFitInViewCushion(0)) {
  const LayoutScales layout(params);
  if (IsXScrollable()) {
    base_.left = 0;
    base_.right = layout.size.x;
    scale_.x = layout.scale.x;
    baseResolution_.x = layout.baseResolution.x;
    localResolution_.x = layout.localResolution.x;
  }
  if (IsYScrollable()) {
    base_.top = 0;
    base_.bottom = layout.size.y;
    scale_.y = layout.scale.y;
    baseResolution_.y = layout.baseResolution.y;
    localResolution_.y = layout.localResolution.y;
  }
  // Comes last, as fitting reads the base and the resolutions set above. During construction the
  // call to ScaleChanged doesn't reach a subclass.
  if (params.GetFitInView(false)) CScalePane::StartFitInView();
}

// The scale

void CScalePane::SetScale(const Change& change) {
  // The new numbers are gathered in copies, because the old members are still needed to find the
  // anchor.
  CRect base = base_;
  CScalePair scale = scale_;
  CScalePair baseResolution = baseResolution_;
  CScalePair localResolution = localResolution_;
  // Run once for each axis, which the member pointer selects. A scale of {2, 0} changes x and
  // leaves y alone.
  const auto take = [&](bool scrolls, double CScalePair::*axis) {
    if (!scrolls) return;
    const auto copy = [axis](const std::optional<CScalePair>& from, CScalePair& to) {
      if (from && (*from).*axis > 0) to.*axis = (*from).*axis;
    };
    copy(change.scale, scale);
    copy(change.baseResolution, baseResolution);
    copy(change.localResolution, localResolution);
  };
  take(IsXScrollable(), &CScalePair::x);
  take(IsYScrollable(), &CScalePair::y);
  if (change.base && IsXScrollable()) {
    base.left = change.base->left;
    base.right = change.base->right;
  }
  if (change.base && IsYScrollable()) {
    base.top = change.base->top;
    base.bottom = change.base->bottom;
  }
  if (IsFitInView()) {
    // The fit overrides a scale that the caller asked for. If there is no fit, the scale gathered
    // above stands.
    if (const auto fit = FindFit(base, baseResolution, localResolution)) scale = {*fit, *fit};
  }
  // With the same numbers the content isn't placed again, so an anchor that comes with them has no
  // effect.
  if (base == base_ && scale == scale_ && baseResolution == baseResolution_ &&
      localResolution == localResolution_) {
    return ScaleChanged();
  }

  CPoint anchor = GetMiddle(GetBounds());
  if (change.anchor) {
    anchor = *change.anchor;
  } else {
    // Must come before the members are replaced: it maps from the present content to the present
    // base.
    ImageToBase(anchor, Floor);
  }
  base_ = base;
  scale_ = scale;
  baseResolution_ = baseResolution;
  localResolution_ = localResolution;

  // Reads the members stored just above.
  const CRect content = ScaleBase();
  // The new base may be smaller and no longer contain the old anchor.
  anchor = PinTo(base, anchor);
  // MapRect takes rectangles, so the point travels as an empty one. With a base of 0 to 600 and a
  // content of 0 to 1200, anchor 150 lands on 300.
  CRect place = {anchor.x, anchor.y, anchor.x, anchor.y};
  MapRect(place, base, content, Floor);
  PlaceImage(content, place.GetTopLeft(), change.anchor ? change.fractionX : 0.5,
             change.anchor ? change.fractionY : 0.5, change.round, true);
  ScaleChanged();
}

CRect CScalePane::ScaleBase() const {
  CRect content = GetContent();
  // The content starts at 0 wherever the base starts; only the length of the base counts.
  if (IsXScrollable()) {
    content.left = 0;
    content.right =
        ToPixels(base_.GetWidth() * (localResolution_.x / baseResolution_.x * scale_.x));
  }
  if (IsYScrollable()) {
    content.top = 0;
    content.bottom =
        ToPixels(base_.GetHeight() * (localResolution_.y / baseResolution_.y * scale_.y));
  }
  return content;
}

void CScalePane::SetFixedScale(const CScalePair& scale) {
  // Has to come first, or SetScale would put the fitting scale in place of this one.
  StopFitInView();
  SetScale({.scale = scale});
}

// Fitting

bool CScalePane::IsFitInView() const { return fitInView_ && IsXScrollable() && IsYScrollable(); }

void CScalePane::StartFitInView() {
  if (fitInView_ || !IsXScrollable() || !IsYScrollable()) return;
  // Set before the call, since SetScale looks for a fit only in fit mode. The empty change is
  // enough to start that.
  fitInView_ = true;
  SetScale({});
}

// The largest scale at which all can be seen. None while there is no room, or nothing to show.
std::optional<double> CScalePane::FindFit(const CRect& base, const CScalePair& baseResolution,
                                          const CScalePair& localResolution) const {
  const double width = GetBounds().GetWidth() - 2.0 * fitCushion_;
  const double height = GetBounds().GetHeight() - 2.0 * fitCushion_;
  if (width <= 0 || height <= 0 || base.IsEmpty()) return {};
  const double fullWidth = base.GetWidth() * localResolution.x / baseResolution.x;
  const double fullHeight = base.GetHeight() * localResolution.y / baseResolution.y;
  const double byHeight = height / fullHeight;
  // Height decides unless the width then comes out too large, after rounding, so a fraction of a
  // pixel doesn't matter. In a free area of 400 by 300, a document of 800 by 400 pixels gets 0.75
  // by height; that makes it 600 wide, so the result is 400 / 800 = 0.5.
  return RoundNearest(byHeight * fullWidth) > width ? width / fullWidth : byHeight;
}

void CScalePane::ScaleToFit(bool noEnlarge) {
  std::optional<double> fit = FindFit(base_, baseResolution_, localResolution_);
  if (!fit) return;
  if (noEnlarge && *fit > 1) {
    const CRect& image = GetContent();
    const bool fits = image.Intersect(GetBounds()) == image;
    // A document already at full size or above on one axis, and wholly in sight, is left alone.
    // With a fit of 1.6, scale 1.2 can stay, while 0.5 becomes 1.
    if (fits && (scale_.x >= 1 || scale_.y >= 1)) return;
    fit = 1;
  }
  SetScale({.scale = CScalePair{*fit, *fit}});
}

double CScalePane::FitScaleX(std::int32_t available) const {
  if (available < 1 || base_.GetWidth() <= 0) return 1;
  // ScaleBase solved for the scale: 1200 pixels for 600 units at resolutions 96 and 72 give 1200 /
  // 800 = 1.5. The check above keeps the divisor from being 0.
  return available / (localResolution_.x / baseResolution_.x * base_.GetWidth());
}

double CScalePane::FitScaleY(std::int32_t available) const {
  if (available < 1 || base_.GetHeight() <= 0) return 1;
  return available / (localResolution_.y / baseResolution_.y * base_.GetHeight());
}

double CScalePane::FitScaleSmaller(std::int32_t available) const {
  // The same length is used for both axes, so the document fits a square with that side. For 200
  // pixels and a document of 800 by 400 at equal resolutions, this is 0.25, and FitScaleLarger
  // gives 0.5.
  return std::min(FitScaleX(available), FitScaleY(available));
}

double CScalePane::FitScaleLarger(std::int32_t available) const {
  return std::max(FitScaleX(available), FitScaleY(available));
}

void CScalePane::ResizeWithParent(const CRect& delta) {
  // The base class goes first, so that the fit is measured on the new bounds.
  CScrollPane::ResizeWithParent(delta);
  if (IsFitInView()) SetScale({});
}

void CScalePane::ContentChanged(const CRect& oldContent) {
  // Base and content stay equal on such an axis, so mapping between them changes nothing there.
  if (!IsXScrollable()) {
    base_.left = GetContent().left;
    base_.right = GetContent().right;
  }
  if (!IsYScrollable()) {
    base_.top = GetContent().top;
    base_.bottom = GetContent().bottom;
  }
  CScrollPane::ContentChanged(oldContent);
}

// Between the pane's and base units

void CScalePane::ImageToBase(CPoint& point, Rounding round) const {
  CRect rect = {point.x, point.y, point.x, point.y};
  MapRect(rect, GetContent(), base_, round);
  point = rect.GetTopLeft();
}

CRect CScalePane::ImageRectToBase(CRect& image) const {
  CRect base = image;
  MapRect(base, GetContent(), base_, Floor);
  // Rounding down can lose part of a unit at the edges, hence one more on each side, but not
  // beyond the document. At scale 2, pixels 101 to 201 give units 50 to 100, then 49 to 101, and
  // the image becomes 98 to 202.
  base = GrowBy(base, {1, 1, 1, 1}).Intersect(base_);
  image = base;
  MapRect(image, base_, GetContent(), Floor);
  return base;
}

void CScalePane::InvalidateBase(const CRect& base, bool now) {
  CRect rect = base;
  MapRect(rect, base_, GetContent(), Floor);
  // The extra pixel on each side makes up for the rounding down, which could leave an edge
  // undrawn.
  RefreshInContentRect(GrowBy(rect, {1, 1, 1, 1}), now);
}

CView* CPaneBuilder<CScalePane>::Build(CView* parent, CViewParams& params) {
  return new CScalePane(parent, params);  // the parent owns it
}

}  // namespace Vantor
