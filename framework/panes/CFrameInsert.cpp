/*
 * Puts a pane into one side of a frame and draws it so that the frame seems to be interrupted only
 * around the pane's children. The constructor finds the side from the layout's alignment and
 * widens the parent frame to hold the pane. When drawing, GetDrawRegions divides the bounds in
 * two: the open part gets the pane's own backdrop, and the part around the children shows the view
 * behind the frame.
 */
#include "framework/panes/CFrameInsert.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"
#include "framework/panes/CFramePane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CFrameInsert> builder("CFrameInsert");

constexpr CRect kGap = {2, 2, 2, 2};  // between a child and the frame's lines

// The vertical alignment is asked first, so an insert at the top left lies in the upper side. The
// upper side also serves when neither direction says start or end.
std::int32_t CRect::*FindSide(const CViewParams& params) {
  switch (params.GetField(LayoutField::kVertical)) {
    case kLayout_Start:
      return &CRect::top;
    case kLayout_End:
      return &CRect::bottom;
    default:
      break;
  }
  switch (params.GetField(LayoutField::kHorizontal)) {
    case kLayout_Start:
      return &CRect::left;
    case kLayout_End:
      return &CRect::right;
    default:
      return &CRect::top;
  }
}

}  // namespace

CFrameInsert::CFrameInsert(CView* parent, CViewParams& params) : CPane(parent, params) {
  auto* frame = dynamic_cast<CFramePane*>(parent);
  if (!frame) return;
  const auto side = FindSide(params);
  const bool lies = side == &CRect::top || side == &CRect::bottom;
  CRect sizes = frame->GetFrameSizes();
  // Only ever widens: of several inserts in one side, the largest decides.
  sizes.*side = std::max(sizes.*side, lies ? GetBounds().GetHeight() : GetBounds().GetWidth());
  frame->SetFrameSizes(sizes);
}

void CFrameInsert::GetDrawRegions(CRegion& open, CRegion& children) const {
  children.Clear();
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    const CView& child = *GetSubview(i);
    // A hidden child leaves no gap.
    if (!child.IsShown()) continue;
    const CRect around = GrowBy(child.GetFrame(), kGap);
    children.Union(around.Intersect(GetBounds()), children);
  }
  CRegion(GetBounds()).Subtract(children, open);
}

// That of the view behind the frame.
const CBrush* CFrameInsert::GetBackgroundBrush(CPoint& patternOrigin) const {
  const CView* frame = GetParentView();
  const CView* behind = frame ? frame->GetParentView() : nullptr;
  if (!behind) return CPane::GetBackgroundBrush(patternOrigin);
  const CBrush* brush = behind->GetBackgroundBrush(patternOrigin);
  // The origin comes in the coordinates of the view behind, so it is taken down two levels, first
  // into the frame and then into this pane.
  patternOrigin = ParentToLocal(frame->ParentToLocal(patternOrigin));
  return brush;
}

void CFrameInsert::Draw(const CDrawRequest& request) {
  CRegion open, children;
  GetDrawRegions(open, children);
  if (request.GetRegion().Intersect(open, open)) DrawBackdrop(CDrawRequest(request, open));
  CView* frame = GetParentView();
  CView* behind = frame ? frame->GetParentView() : nullptr;
  // Both regions are first cut to what was requested, and an empty one is skipped.
  if (behind && request.GetRegion().Intersect(children, children)) {
    DrawBehind(*behind, GetParentOffset() + frame->GetParentOffset(),
               CDrawRequest(request, children));
  }
}

CView* CPaneBuilder<CFrameInsert>::Build(CView* parent, CViewParams& params) {
  return new CFrameInsert(parent, params);  // the parent owns it
}

}  // namespace Vantor
