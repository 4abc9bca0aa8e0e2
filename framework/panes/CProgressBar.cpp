/*
 * Shows progress as a bar in two colours, or as stripes while the value is negative.
 * UpdateProgress stores each report and calls ProgressChanged only when the value differs or the
 * stripes move on; that refreshes the bar, or the whole pane if it is hidden before or after. Draw
 * then splits the requested region between DrawOutside and DrawBar, and both rest on GetBarRegion.
 */
#include "framework/panes/CProgressBar.h"

#include <algorithm>
#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/Numeric.h"
#include "framework/panes/StripePattern.h"

namespace Vantor {
namespace {

const CPaneBuilder<CProgressBar> builder("CProgressBar");

}  // namespace

CProgressBar::CProgressBar(CView* parent, CViewParams& params)
    : CPane(parent, params),
      autoHide_(params.GetProgressAutoHide(false)),
      lastPhaseTime_(GetTickSeconds()) {}

CProgressBar::CProgressBar(CView* parent, const CRect& frame, std::uint32_t options,
                           std::uint32_t binding, CObjID id, bool autoHide)
    : CPane(parent, frame, options | kView_InvalidOnActivate, binding, id),
      autoHide_(autoHide),
      lastPhaseTime_(GetTickSeconds()) {}

void CProgressBar::UpdateProgress(double value, bool redrawNow) {
  // Anything above 1 counts as complete; negative values pass unchanged.
  value = std::min(value, 1.0);
  const double former = std::exchange(value_, value);
  const double now = GetTickSeconds();
  // The stripes move only if the former value was negative too and more than kStripeInterval has
  // passed, so frequent reports don't speed them up.
  const bool advances =
      former < 0 && value < 0 && GetSecondsBetween(lastPhaseTime_, now) > kStripeInterval;
  if (advances) {
    ++phase_;
    lastPhaseTime_ = now;
  }
  if (advances || value != former) ProgressChanged(former, value, redrawNow);
}

void CProgressBar::ProgressChanged(double oldValue, double newValue, bool redrawNow) {
  if (IsHiddenAt(oldValue) || IsHiddenAt(newValue)) return RefreshAll(redrawNow);
  RefreshInContent(GetBarRegion(), redrawNow);
}

void CProgressBar::Draw(const CDrawRequest& request) {
  if (IsHiddenAt(value_)) return DrawParentBackground(request);
  const CRegion bar = GetBarRegion();
  CRegion part;
  if (request.GetRegion().Subtract(bar, part)) {
    // The clip keeps each of the two drawings out of the other's area.
    GetPort()->SetClip(part);
    DrawOutside(CDrawRequest(request, part));
  }
  if (request.GetRegion().Intersect(bar, part)) {
    GetPort()->SetClip(part);
    DrawBar(CDrawRequest(request, part));
  }
}

const CBrush& CProgressBar::GetRestBrush() const { return *CDrawTools::Get()->GetTrackBrush(); }

void CProgressBar::DrawBar(const CDrawRequest&) {
  CDrawTools& tools = *CDrawTools::Get();
  const CRect bar = GetBarRegion().GetBounds();
  if (value_ < 0) {
    CBrush stripes(GetStripePattern(phase_));
    stripes.SetColor(*tools.GetSelectionColor());
    return GetPort()->FillRect(bar, stripes);
  }
  CRect done = bar;
  CRect rest = bar;
  // One rounded edge serves both parts, so they neither overlap nor leave a gap: with left 10,
  // width 200 and value 0.25 it lies at 60.
  done.right = rest.left = bar.left + RoundToInt(bar.GetWidth() * value_);
  if (!done.IsEmpty()) GetPort()->FillRect(done, *tools.GetSelectionBrush());
  if (!rest.IsEmpty()) GetPort()->FillRect(rest, GetRestBrush());
}

CView* CPaneBuilder<CProgressBar>::Build(CView* parent, CViewParams& params) {
  return new CProgressBar(parent, params);  // the parent owns it
}

}  // namespace Vantor
