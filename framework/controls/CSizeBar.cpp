/*
 * Moves a bar between two neighbouring views and resizes them with it, by dragging or by a double
 * click that snaps the bar to one side and back. Movements start from an Arrangement, a snapshot
 * of the views and frames, and apply the whole distance from there, so that steps of one movement
 * don't build on each other. HandlePrimaryDown and ToggleSnap share snapped_ and savedSize_, so a
 * bar dragged to its edge can be brought back by a double click. GetNear and GetFar let both
 * orientations use the same arithmetic.
 */
#include "framework/controls/CSizeBar.h"

#include <algorithm>
#include <cstdlib>

#include "framework/controls/CSizeBarTracker.h"
#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

constexpr std::int32_t kAttraction = 10;  // pixels around a soft limit
constexpr double kSnapSeconds = 0.1;

const CPaneBuilder<CSizeBar> builder("CSizeBar");
const CPaneBuilder<CVerticalSizeBar> verticalBuilder("CVerticalSizeBar");
const CPaneBuilder<CHorizontalSizeBar> horizontalBuilder("CHorizontalSizeBar");

}  // namespace

CSizeBar::CSizeBar(CView* parent, CViewParams& params)
    : CSizeBar(parent, params, params.GetFlags("orientation", kSizeBar_Vertical),
               {"left_id", "right_id", "left_min", "right_min"}, 0) {}

CSizeBar::CSizeBar(CView* parent, CViewParams& params, std::uint32_t orientation, const Keys& keys,
                   std::uint32_t moreOptions)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, moreOptions), params.GetViewBinding(0),
            params.GetViewID({})),
      orientation_(orientation),
      snap_(params.GetFlags("snap_direction", kSizeBar_SnapNone)),
      limit_(params.GetFlags("limit_kind", kSizeBar_LimitNone)),
      leftID_(params.GetObjID(keys.leftID, {})),
      rightID_(params.GetObjID(keys.rightID, {})),
      leftMinimum_(params.GetInt(keys.leftMinimum, 0)),
      rightMinimum_(params.GetInt(keys.rightMinimum, 0)),
      animated_(params.GetBool("animated", false)) {}

CVerticalSizeBar::CVerticalSizeBar(CView* parent, CViewParams& params)
    : CSizeBar(parent, params, kSizeBar_Vertical, {"left_id", "right_id", "left_min", "right_min"},
               kView_InvalidOnActivate) {}

// The neighbour above is stored as the left one and the neighbour below as the right one, so the
// code for movements needs only one set of names.
CHorizontalSizeBar::CHorizontalSizeBar(CView* parent, CViewParams& params)
    : CSizeBar(parent, params, kSizeBar_Horizontal,
               {"top_id", "bottom_id", "top_min", "bottom_min"}, kView_InvalidOnActivate) {}

// Movements

CSizeBar::Arrangement CSizeBar::GetArrangement() const {
  // Gives null for an identifier that isn't set, which leaves that side without a neighbour.
  const auto find = [this](CObjID id) -> CView* {
    const CView* root = GetContext();
    return root && !id.IsNull() ? root->FindSubview(id, true) : nullptr;
  };
  // A missing neighbour keeps the parent's interior as its frame, so LimitToRoom lets the bar go
  // as far as the parent's edge on that side.
  Arrangement now{find(leftID_), find(rightID_), GetFrame(), GetParentInterior(),
                  GetParentInterior()};
  if (now.left) now.leftFrame = now.left->GetFrame();
  if (now.right) now.rightFrame = now.right->GetFrame();
  return now;
}

// The distance from the bar to the outer edge of the neighbour it snaps over. With the left frame
// from 0 to 100, the bar from 100 to 106 and the right frame from 106 to 300, it is 100 for the
// left and 300 - 106 = 194 for the right. kSizeBar_SnapNone would count as right, so the callers
// here rule it out first.
std::int32_t CSizeBar::GetSnapSize(const Arrangement& now) const {
  return snap_ == kSizeBar_SnapLeft ? GetNear(now.bar) - GetNear(now.leftFrame)
                                    : GetFar(now.rightFrame) - GetFar(now.bar);
}

std::int32_t CSizeBar::LimitToRoom(const Arrangement& start, std::int32_t delta) const {
  // For a bar from 100 to 106 between 0 and 300, the range is -100 to 194. Comparing with 0 keeps
  // the bounds in order, as std::clamp needs, even if the bar lies outside a neighbour's frame.
  const std::int32_t back = std::min(GetNear(start.leftFrame) - GetNear(start.bar), 0);
  const std::int32_t ahead = std::max(GetFar(start.rightFrame) - GetFar(start.bar), 0);
  return std::clamp(delta, back, ahead);
}

// Adjusts a distance to the least sizes of the neighbours. A hard limit stops at the minimum;
// otherwise sizes within 10 pixels of the minimum or of 0 are drawn to it. With a left size of 100
// and a minimum of 50, a delta of -45 wants 55 and becomes -50, -95 wants 5 and becomes -100, and
// -70 stays, as 30 is near neither.
std::int32_t CSizeBar::LimitToSizes(const Arrangement& start, std::int32_t delta) const {
  const struct {
    const CView* view;
    std::int32_t size;
    std::int32_t minimum;
    std::int32_t direction;  // in which the size grows
  } sides[] = {
      {start.left, GetFar(start.leftFrame) - GetNear(start.leftFrame), leftMinimum_, 1},
      {start.right, GetFar(start.rightFrame) - GetNear(start.rightFrame), rightMinimum_, -1}};
  for (const auto& [view, size, minimum, direction] : sides) {
    // A minimum below 1 means that this side has no limit.
    if (!view || minimum < 1) continue;
    const std::int32_t wanted = size + direction * delta;
    const auto setSize = [&](std::int32_t allowed) { delta = direction * (allowed - size); };
    // This branch goes on to the other side with the corrected delta, so if both minimums don't
    // fit, the right one wins. The attraction below stops at the first side that matches.
    if (limit_ == kSizeBar_LimitHard) {
      if (wanted < minimum) setSize(minimum);
    } else if (std::abs(wanted - minimum) <= kAttraction) {
      setSize(minimum);
      break;
    } else if (wanted <= kAttraction) {
      setSize(0);
      break;
    }
  }
  return delta;
}

// A drag may end between nothing and the least size of a neighbour, but nothing stays there.
std::int32_t CSizeBar::LeaveForbiddenSize(const Arrangement& start, std::int32_t delta) const {
  const std::int32_t left = GetFar(start.leftFrame) - GetNear(start.leftFrame);
  const std::int32_t right = GetFar(start.rightFrame) - GetNear(start.rightFrame);
  // The nearer end wins: with a minimum of 50, a size of 30 becomes 50 and one of 20 becomes 0.
  const auto choose = [](std::int32_t size, std::int32_t minimum) {
    return size >= minimum / 2 ? minimum : 0;
  };
  // With a left size of 100, a minimum of 50 and a delta of -70, 30 would be left; choose makes
  // that 50 and delta becomes 50 - 100 = -50. The right side is looked at only if the left one is
  // fine.
  if (start.left && left + delta > 0 && left + delta < leftMinimum_) {
    delta = choose(left + delta, leftMinimum_) - left;
  } else if (start.right && right - delta > 0 && right - delta < rightMinimum_) {
    delta = right - choose(right - delta, rightMinimum_);
  }
  // Growing a neighbour back to its minimum may push the bar past the other one, so the room is
  // checked last.
  return LimitToRoom(start, delta);
}

// Only reckons and moves nothing. A frame that would turn inside out stops at no width or height:
// a left frame from 0 to 100 with a delta of -120 ends at 0, not at -20.
CSizeBar::Arrangement CSizeBar::GetMoved(const Arrangement& start, std::int32_t delta) const {
  Arrangement moved = start;
  CRect& left = moved.leftFrame;
  CRect& right = moved.rightFrame;
  if (IsVertical()) {
    moved.bar.Offset(delta, 0);
    left.right = std::max(left.right + delta, left.left);
    right.left = std::min(right.left + delta, right.right);
  } else {
    moved.bar.Offset(0, delta);
    left.bottom = std::max(left.bottom + delta, left.top);
    right.top = std::min(right.top + delta, right.bottom);
  }
  return moved;
}

void CSizeBar::MoveBy(const Arrangement& start, std::int32_t delta) {
  const Arrangement moved = GetMoved(start, delta);
  SetFrame(moved.bar);
  ApplyNeighbourFrame(moved.left, moved.leftFrame);
  ApplyNeighbourFrame(moved.right, moved.rightFrame);
}

void CSizeBar::ApplyNeighbourFrame(CView* view, const CRect& frame) {
  if (!view) return;
  // A view that shrinks to nothing is hidden before it gets the empty frame, and one that comes
  // back is shown only after it has its new frame, so neither is seen at a wrong size.
  if (frame.IsEmpty()) view->Hide();
  view->SetFrame(frame);
  if (!frame.IsEmpty()) view->Show();
}

// Snapping

void CSizeBar::ToggleSnap() {
  const Arrangement start = GetArrangement();
  if (snap_ == kSizeBar_SnapNone || !start.left || !start.right) return;
  const std::int32_t towards = snap_ == kSizeBar_SnapLeft ? -1 : 1;
  std::int32_t delta = 0;
  // Snapping left from a size of 100 saves 100 and moves by -100; the way back is 100 again.
  // LimitToRoom matters there because the room may have shrunk since the size was saved.
  if (snapped_) {
    delta = LimitToRoom(start, -towards * savedSize_);
  } else {
    savedSize_ = GetSnapSize(start);
    delta = LimitToRoom(start, towards * savedSize_);
  }
  snapped_ = !snapped_;
  if (delta == 0) return;
  if (animated_ && IsShown()) Animate(start, delta);
  // The animation ends before the full distance is reached, so this step is what puts the bar
  // exactly in place.
  MoveBy(start, delta);
}

// Blocks until kSnapSeconds have passed. Each step is placed by the time gone by and not by a
// count, so slow drawing means fewer steps and not a longer movement. The easing works on the bare
// distance, and the sign is put back afterwards.
void CSizeBar::Animate(const Arrangement& start, std::int32_t delta) {
  const double begin = GetTickSeconds();
  for (double part = 0; part < 1;
       part = GetSecondsBetween(begin, GetTickSeconds()) / kSnapSeconds) {
    const std::int32_t distance = EaseOutSine(0, std::abs(delta), part);
    MoveBy(start, delta < 0 ? -distance : distance);
    GetContext()->RedrawContent();
    constexpr double kFrameSeconds = 0.01;
    SleepSeconds(kFrameSeconds);
  }
}

// The mouse

void CSizeBar::AdjustCursor(const CEventInfo&) {
  if (!CanAct()) return CSystemCursor::GetArrow().Set();
  constexpr std::int32_t kSizeColumns = 25021;
  constexpr std::int32_t kSizeRows = 25022;
  IsVertical() ? CSystemCursor::Get<kSizeColumns>().Set() : CSystemCursor::Get<kSizeRows>().Set();
}

std::unique_ptr<CSizeBarTracker> CSizeBar::MakeTracker(const CMouseButtonEvent&) {
  return std::make_unique<CSizeBarTracker>(*this);
}

void CSizeBar::HandlePrimaryDown(const CMouseButtonEvent& event) {
  // Taken before tracking, because the tracker moves the bar and the code below compares the two
  // arrangements.
  const Arrangement start = GetArrangement();
  if (!CanAct() || (!start.left && !start.right)) return;
  CMouseButtonEvent press = event;
  // The bar moves during the drag and its local coordinates move with it, so the press is handed
  // over in screen coordinates.
  press.location = LocalToScreen(event.location);
  const std::unique_ptr<CSizeBarTracker> tracker = MakeTracker(press);
  tracker->Track(press);
  if (!tracker->IsComplete()) return;

  const Arrangement end = GetArrangement();
  if (end.bar != start.bar) {
    // The bar has moved with the mouse, but the next click counts by its place on the screen.
    press.location = ScreenToLocal(press.location);
    RecordClick(press);
  }
  if (snap_ == kSizeBar_SnapNone) return;
  // Dragging the bar to its snap edge counts as snapping, with the size before the drag as the one
  // to return to. The start size must be above 0, or a press on a bar already at the edge would
  // overwrite the saved size with 0. Any other move ends the snapped state.
  if (start.left && start.right && GetSnapSize(end) == 0 && GetSnapSize(start) > 0) {
    snapped_ = true;
    savedSize_ = GetSnapSize(start);
  } else if (end.bar != start.bar) {
    snapped_ = false;
  }
}

bool CSizeBar::HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t count) {
  if (count != 2 || !CanAct()) return false;
  ToggleSnap();
  return true;
}

// Drawing

void CSizeBar::Draw(const CDrawRequest&) {
  CDrawTools& tools = *CDrawTools::Get();
  const CRect& b = GetBounds();
  const CPoint center = GetMiddle(b);
  const std::int32_t near = GetNear(b);
  const std::int32_t far = GetFar(b);
  const std::int32_t middle = IsVertical() ? center.x : center.y;
  const auto fill = [&](std::int32_t from, std::int32_t to, const CBrush* brush) {
    GetPort()->FillRect(
        IsVertical() ? CRect{from, b.top, to, b.bottom} : CRect{b.left, from, b.right, to}, *brush);
  };
  // Five strips side by side: for a bar from 0 to 6 with its middle at 3, they cover pixel 0,
  // pixels 1 and 2, pixel 3, pixel 4 and pixel 5.
  fill(near, near + 1, tools.GetDarkShadowBrush());
  fill(near + 1, middle, tools.GetHighlightBrush());
  fill(middle, middle + 1, tools.GetLightBrush());
  fill(middle + 1, far - 1, tools.GetFaceColorBrush());
  fill(far - 1, far, tools.GetDarkShadowBrush());
  if (!IsEnabledNow()) return;

  constexpr std::int32_t kHalfGrip = 5;
  // The grip is two lines, each 5 + 1 + 5 = 11 pixels long, one on either side of the middle
  // strip. A disabled bar has none.
  for (const std::int32_t line : {middle - 1, middle + 1}) {
    GetPort()->FillRect(IsVertical()
                            ? CRect{line, center.y - kHalfGrip, line + 1, center.y + kHalfGrip + 1}
                            : CRect{center.x - kHalfGrip, line, center.x + kHalfGrip + 1, line + 1},
                        *tools.GetShadowBrush());
  }
}

// The builders

void CPaneBuilder<CSizeBar>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kSizeBar_LimitNone), NAMED(kSizeBar_LimitHard),
                          NAMED(kSizeBar_LimitSoft), NAMED(kSizeBar_SnapNone),
                          NAMED(kSizeBar_SnapLeft), NAMED(kSizeBar_SnapRight),
                          NAMED(kSizeBar_Vertical), NAMED(kSizeBar_Horizontal)});
}

void CPaneBuilder<CVerticalSizeBar>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({{"kVerticalSizeBar_SnapNone", kSizeBar_SnapNone},
                          {"kVerticalSizeBar_SnapLeft", kSizeBar_SnapLeft},
                          {"kVerticalSizeBar_SnapRight", kSizeBar_SnapRight}});
}

// Up and down stand for left and right, matching the way the constructor stores the neighbours.
void CPaneBuilder<CHorizontalSizeBar>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({{"kHorizontalSizeBar_SnapNone", kSizeBar_SnapNone},
                          {"kHorizontalSizeBar_SnapUp", kSizeBar_SnapLeft},
                          {"kHorizontalSizeBar_SnapDown", kSizeBar_SnapRight}});
}

void CPaneBuilder<CSizeBar>::ResolveSize(CWindow* context, CViewParams& params) {
  // The size is needed before the bar exists, so the orientation is read here as well, with the
  // same default as in the constructor.
  CompleteSize(params, params.GetFlags("orientation", kSizeBar_Vertical) != kSizeBar_Horizontal);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

void CPaneBuilder<CVerticalSizeBar>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteSize(params, true);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

void CPaneBuilder<CHorizontalSizeBar>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteSize(params, false);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

void CPaneBuilder<CSizeBar>::CompleteSize(CViewParams& params, bool isVertical) {
  const CPoint size = CSizeBar::GetSize(isVertical);
  params.CompleteSize(size.x, size.y);
}

CView* CPaneBuilder<CSizeBar>::Build(CView* parent, CViewParams& params) {
  return new CSizeBar(parent, params);
}

CView* CPaneBuilder<CVerticalSizeBar>::Build(CView* parent, CViewParams& params) {
  return new CVerticalSizeBar(parent, params);
}

CView* CPaneBuilder<CHorizontalSizeBar>::Build(CView* parent, CViewParams& params) {
  return new CHorizontalSizeBar(parent, params);
}

}  // namespace Vantor
