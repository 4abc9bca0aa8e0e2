/*
 * Turns wheel and delta input into pixel scrolls and keeps the scroller around the pane informed.
 * Each constructor climbs the parents for a scroller and gives it the pane's ID. From then on the
 * two talk in two ways: placing the image calls the scroller directly so that it recomputes its
 * bars, while a scroll that is told goes up as a message with position, delta, range and visible
 * size.
 */
#include "framework/panes/CScrollPane.h"

#include <algorithm>

#include "framework/window/CScrollMessage.h"

namespace Vantor {
namespace {

constexpr std::int32_t kLine = 16;  // pixels

const CPaneBuilder<CScrollPane> builder("CScrollPane");

}  // namespace

CScrollPane::CScrollPane(CView* parent, CViewParams& params) : CPane(parent, params) {
  // A derived class isn't built yet here, so virtual calls that the scroller makes back into the
  // pane reach the versions of this class or its bases.
  AttachToScroller();
}

CScrollPane::CScrollPane(CView* parent, CViewParams& params, const CRect& frame,
                         std::uint32_t options, std::uint32_t binding, std::int32_t imageWidth,
                         std::int32_t imageHeight, CObjID id)
    : CPane(parent, params, frame, options, binding, imageWidth, imageHeight, id) {
  AttachToScroller();
}

CScrollPane::CScrollPane(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight,
                         CObjID id)
    : CPane(parent, frame, options, binding, imageWidth, imageHeight, id) {
  AttachToScroller();
}

// The scroller around another scrolling pane is that one's.
CScrollerAccess* CScrollPane::FindScroller(bool climb) const {
  for (CView* view = GetParentView(); view; view = view->GetParentView()) {
    if (auto* scroller = dynamic_cast<CScrollerAccess*>(view)) return scroller;
    if (!climb || dynamic_cast<CScrollPane*>(view)) break;
  }
  return nullptr;
}

void CScrollPane::AttachToScroller() {
  if (CScrollerAccess* scroller = FindScroller(true)) scroller->SetScrollPane(GetID());
}

void CScrollPane::GetScrollUnits(CPoint& line, CPoint& page) const {
  line = {kLine, kLine};
  // A page is one line short of the visible size, so that a line stays in view as a landmark, and
  // at least one line: a height of 200 gives 184, a height of 20 gives 16.
  page = {std::max(GetBounds().GetWidth() - kLine, kLine),
          std::max(GetBounds().GetHeight() - kLine, kLine)};
}

void CScrollPane::PlaceImage(const CRect& content, const CPoint& anchor, double fractionX,
                             double fractionY, Rounding round, bool invalidate) {
  // The base goes first, because the scroller reads content, position and range back from the
  // pane.
  CPane::PlaceImage(content, anchor, fractionX, fractionY, round, invalidate);
  if (CScrollerAccess* scroller = FindScroller(true)) scroller->UpdateScrollBars();
}

// Opaque: what scrolls must not show the parent through.
const CBrush* CScrollPane::GetBackgroundBrush(CPoint& patternOrigin) const {
  return CView::GetBackgroundBrush(patternOrigin);
}

bool CScrollPane::DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) {
  if (!CanAct()) return false;
  CPoint line, page;
  GetScrollUnits(line, page);
  const CPoint unit = event.modifiers.HasWheelPage() ? page : line;
  // Both axes are filled in before the hook, which may change the delta and the axis; the unwanted
  // one is cleared only afterwards. Three lines on a vertical axis start as {48, 48} and end as
  // {0, 48}.
  CPoint delta = {unit.x * lines, unit.y * lines};
  AdjustWheelScroll(delta, axis, lines, event.modifiers);
  if (axis == 1) delta.y = 0;
  if (axis != 1 && axis != 3) delta.x = 0;
  ScrollTo(GetScrollPosition() + delta, true);
  return true;
}

bool CScrollPane::DoScrollDelta(const CEventInfo&, const CPoint& delta) {
  if (!CanAct()) return false;
  // A zero delta counts as handled but scrolls nothing.
  if (delta != CPoint{}) ScrollTo(GetScrollPosition() + delta, true);
  return true;
}

void CScrollPane::ScrollChanged(const CPoint& position, const CPoint& delta,
                                const CPoint& visibleSize, const CPoint& range) {
  PassUp(CScrollMessage(
      this, GetID(), {.position = position, .delta = delta, .range = range, .page = visibleSize}));
}

CView* CPaneBuilder<CScrollPane>::Build(CView* parent, CViewParams& params) {
  return new CScrollPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
