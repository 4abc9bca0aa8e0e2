// The window class "SCROLLBAR".
#include <algorithm>
#include <cstdint>
#include <utility>

#include "platform/Controls.h"
#include "platform/Rects.h"
#include "platform/controls/Control.h"
#include "platform/windows/WindowClasses.h"

using namespace Platform;

namespace {

// The calls for scroll bars reach one by these.
constexpr UINT kSetPosition = 0x00E0;  // wParam: the position; lParam: redraw
constexpr UINT kSetInfo = 0x00E9;      // wParam: redraw; lParam: const SCROLLINFO*
constexpr UINT kGetInfo = 0x00EA;      // lParam: SCROLLINFO*

constexpr UINT_PTR kRepeatTimer = 1;
// The longer first wait lets a short click make a single step.
constexpr UINT kFirstRepeat = 400;  // milliseconds
constexpr UINT kNextRepeat = 50;
constexpr int kShortestThumb = 12;

// A scroll bar as a control of its own. It does not scroll by itself for arrows and pages: it
// tells its parent, which answers by setting the position. During a drag the thumb follows
// info_.nTrackPos instead, and the parent hears of each new position.
class ScrollBar : public Control {
 public:
  explicit ScrollBar(HWND window) : Control(window) {}

 private:
  // Step() uses these values as indices into its table of codes, so the order must match there.
  enum class Part { kNone, kLineUp, kPageUp, kThumb, kPageDown, kLineDown };

  // Along the bar, from its start.
  struct Places {
    int trackStart;
    int trackEnd;
    int thumbStart;
    // Equal to thumbStart when there is no thumb; PartAt() and Paint() test for this.
    int thumbEnd;
  };

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  // SBS_HORZ is 0, so only the vertical style can be tested.
  bool IsVertical() const { return Style() & SBS_VERT; }
  // The last page must still be full: a range of 0 to 24 with a page of 10 ends at 15. A page of 0
  // or 1 lets the position reach nMax.
  int LastPosition() const { return info_.nMax - std::max(static_cast<int>(info_.nPage) - 1, 0); }
  bool CanScroll() const { return LastPosition() > info_.nMin; }
  // During a drag the thumb stays with the mouse even if the owner sets another position
  // meanwhile.
  int ShownPosition() const { return pressed_ == Part::kThumb ? info_.nTrackPos : info_.nPos; }

  int Along(POINT point) const { return IsVertical() ? point.y : point.x; }
  RECT Between(const RECT& client, int start, int end) const;
  Places GetPlaces() const;
  Part PartAt(POINT point) const;

  int Set(const SCROLLINFO& info, bool redraw);
  void Get(SCROLLINFO& info) const;
  int SetPosition(int position, bool redraw);

  void Press(POINT point);
  void Move(POINT point);
  void Repeat();
  void Step();
  void End();
  void Tell(WORD code, int position) const;

  void Paint(HDC context, const RECT& client) override;
  void PaintTrack(HDC context, const RECT& client) const;
  void PaintArrow(HDC context, const RECT& rect, Part part, UINT sign) const;
  void PaintThumb(HDC context, const RECT& thumb) const;
  Mood MoodOf(Part part) const {
    // Nothing else lights up while a part is pressed, and a pressed part looks so only while the
    // mouse is on it.
    const bool isHot = IsHot() && pressed_ == Part::kNone && hot_ == part;
    return Platform::MoodOf(!IsUsable() || !CanScroll(), pressed_ == part && isOnPart_, isHot);
  }

  SCROLLINFO info_{sizeof(SCROLLINFO), SIF_ALL, 0, 100, 0, 0, 0};
  Part pressed_ = Part::kNone;  // until the gesture ends
  bool isOnPart_ = false;       // the mouse has not left what it pressed
  Part hot_ = Part::kNone;
  POINT mouse_{};
  int grip_ = 0;  // where the thumb was taken, from its start
};

// ---- Places -------------------------------------------------------------------------------------

RECT ScrollBar::Between(const RECT& client, int start, int end) const {
  return IsVertical() ? RECT{client.left, start, client.right, end}
                      : RECT{start, client.top, end, client.bottom};
}

ScrollBar::Places ScrollBar::GetPlaces() const {
  const RECT client = Client();
  const int length = IsVertical() ? client.bottom : client.right;
  const int thickness = IsVertical() ? client.right : client.bottom;
  // On a very short bar the arrows share the length, so the track can't become negative.
  const int arrow = std::min(thickness, length / 2);
  const int track = length - 2 * arrow;
  // The empty thumb tells the callers that there is nothing to drag or page by.
  if (!CanScroll() || track < kShortestThumb) return {arrow, length - arrow, arrow, arrow};

  // 64 bits, because the range and the products below can exceed an int.
  const std::int64_t range = std::int64_t{info_.nMax} - info_.nMin + 1;
  const auto proportional = static_cast<int>(std::int64_t{track} * info_.nPage / range);
  const int thumb = std::clamp(proportional, kShortestThumb, track);
  const std::int64_t steps = std::int64_t{LastPosition()} - info_.nMin;
  const std::int64_t done = std::int64_t{ShownPosition()} - info_.nMin;
  // Adding half of steps rounds to the nearest pixel. A bar 180 long and 16 thick has a track of
  // 148; with 0 to 24 and a page of 10 the thumb is 148 * 10 / 25 = 59. Position 5 starts it at 16
  // + (5 * 89 + 7) / 15 = 46, and position 15 at 105, so that it ends at 164, where the arrow
  // begins.
  const int start = arrow + static_cast<int>((done * (track - thumb) + steps / 2) / steps);
  return {arrow, length - arrow, start, start + thumb};
}

ScrollBar::Part ScrollBar::PartAt(POINT point) const {
  if (!Holds(Client(), point)) return Part::kNone;
  const Places places = GetPlaces();
  const int place = Along(point);
  if (place < places.trackStart) return Part::kLineUp;
  if (place >= places.trackEnd) return Part::kLineDown;
  // Without a thumb there is no page before or after it, so the track takes no press.
  if (places.thumbStart == places.thumbEnd) return Part::kNone;
  if (place < places.thumbStart) return Part::kPageUp;
  return place < places.thumbEnd ? Part::kThumb : Part::kPageDown;
}

// ---- Values -------------------------------------------------------------------------------------

int ScrollBar::Set(const SCROLLINFO& info, bool redraw) {
  // Range and page are settled first and the position is clamped last, since its limits depend on
  // both. So a smaller range also pulls in a position that the caller did not mention.
  const SCROLLINFO before = info_;
  if (info.fMask & SIF_RANGE) {
    info_.nMin = info.nMin;
    // A reversed range shrinks to the single value nMin, as for an empty list with nMax -1.
    info_.nMax = std::max(info.nMin, info.nMax);
  }
  if (info.fMask & SIF_PAGE) info_.nPage = info.nPage;
  // Unsigned, since the distance between two ints may not fit an int. Adding 1 below can't wrap: a
  // page can't be greater than the largest UINT.
  const auto range = static_cast<UINT>(info_.nMax) - static_cast<UINT>(info_.nMin);
  if (info_.nPage > range) info_.nPage = range + 1;
  if (info.fMask & SIF_POS) info_.nPos = info.nPos;
  info_.nPos = std::clamp(info_.nPos, info_.nMin, std::max(LastPosition(), info_.nMin));
  const bool isSame = before.nMin == info_.nMin && before.nMax == info_.nMax &&
                      before.nPage == info_.nPage && before.nPos == info_.nPos;
  if (redraw && !isSame) Redraw();
  return info_.nPos;
}

void ScrollBar::Get(SCROLLINFO& info) const {
  if (info.fMask & SIF_RANGE) {
    info.nMin = info_.nMin;
    info.nMax = info_.nMax;
  }
  if (info.fMask & SIF_PAGE) info.nPage = info_.nPage;
  if (info.fMask & SIF_POS) info.nPos = info_.nPos;
  // The whole int, whereas the scroll messages carry only 16 bits of the position.
  if (info.fMask & SIF_TRACKPOS) info.nTrackPos = ShownPosition();
}

int ScrollBar::SetPosition(int position, bool redraw) {
  const int before = info_.nPos;
  // Set() returns the new position, but SetScrollPos() has to return the one before, so that is
  // kept first.
  Set({sizeof(SCROLLINFO), SIF_POS, 0, 0, 0, position, 0}, redraw);
  return before;
}

// ---- Gestures -----------------------------------------------------------------------------------

void ScrollBar::Tell(WORD code, int position) const {
  // Paints what is pending before the owner starts its own work, so that the bar does not lag
  // behind the mouse. The message is sent, not posted: the owner may already have set a new
  // position when this returns.
  UpdateWindow(Window());
  SendMessageW(GetParent(Window()), IsVertical() ? WM_VSCROLL : WM_HSCROLL,
               MAKELONG(code, static_cast<WORD>(position)), reinterpret_cast<LPARAM>(Window()));
}

void ScrollBar::Press(POINT point) {
  if (!CanScroll() || pressed_ != Part::kNone) return;
  const Part part = PartAt(point);
  if (part == Part::kNone) return;
  mouse_ = point;
  // Set before pressed_, because ShownPosition() turns to nTrackPos as soon as the thumb is
  // pressed, and an old value would make it jump.
  info_.nTrackPos = info_.nPos;
  // Keeps the thumb from jumping to put its start under the mouse when the drag begins.
  grip_ = Along(point) - GetPlaces().thumbStart;
  pressed_ = part;
  isOnPart_ = true;
  SetCapture(Window());
  Redraw();
  if (part == Part::kThumb) return;
  // Started before the first step: if the owner's handler ends the gesture, End() stops this timer
  // too.
  SetTimer(Window(), kRepeatTimer, kFirstRepeat, nullptr);
  Step();
}

void ScrollBar::Move(POINT point) {
  mouse_ = point;
  if (pressed_ == Part::kNone) {
    const Part part = PartAt(point);
    // Redraws only when the mouse passes from one part to another, not for every move.
    if (std::exchange(hot_, part) != part) Redraw();
    return;
  }
  if (pressed_ != Part::kThumb) {
    const bool isOnPart = PartAt(point) == pressed_;
    // Leaving the pressed part only lifts it; the gesture goes on, and coming back presses it
    // again.
    if (std::exchange(isOnPart_, isOnPart) != isOnPart) Redraw();
    return;
  }
  const Places places = GetPlaces();
  const int room = places.trackEnd - places.trackStart - (places.thumbEnd - places.thumbStart);
  // room is how far the thumb can travel. The clamp holds it at the ends of the track when the
  // mouse goes beyond them.
  const int way = std::clamp(Along(point) - grip_ - places.trackStart, 0, std::max(room, 0));
  const std::int64_t steps = std::int64_t{LastPosition()} - info_.nMin;
  const int position =
      info_.nMin + (room > 0 ? static_cast<int>((steps * way + room / 2) / room) : 0);
  // Several pixels can mean the same position; the owner hears of it once.
  if (std::exchange(info_.nTrackPos, position) == position) return;
  Redraw();
  Tell(SB_THUMBTRACK, position);
}

void ScrollBar::Repeat() {
  // KillTimer() does not remove a WM_TIMER that is already in the queue, so one may arrive after
  // the gesture.
  if (pressed_ == Part::kNone) return;
  // The same id replaces the first, longer wait with the short one. It runs on while the mouse is
  // elsewhere, so stepping resumes when it returns to the part.
  SetTimer(Window(), kRepeatTimer, kNextRepeat, nullptr);
  // The thumb comes to the mouse and stops there.
  isOnPart_ = PartAt(mouse_) == pressed_;
  if (isOnPart_) Step();
}

void ScrollBar::Step() {
  // Indexed by Part. The two SB_ENDSCROLL entries only fill the places of kNone and kThumb, which
  // have no step.
  constexpr WORD kCodes[] = {SB_ENDSCROLL, SB_LINEUP,   SB_PAGEUP,
                             SB_ENDSCROLL, SB_PAGEDOWN, SB_LINEDOWN};
  Tell(kCodes[static_cast<std::size_t>(pressed_)], info_.nPos);
}

// However a drag ends, what it has scrolled to holds.
void ScrollBar::End() {
  if (pressed_ == Part::kNone) return;
  const int position = info_.nTrackPos;
  // pressed_ is cleared before the capture is released, because ReleaseCapture() sends
  // WM_CAPTURECHANGED, which calls End() again; the test at the top then stops it.
  const bool wasDrag = std::exchange(pressed_, Part::kNone) == Part::kThumb;
  KillTimer(Window(), kRepeatTimer);
  // Parts are found by nPos again from here on, since the drag is over.
  hot_ = PartAt(mouse_);
  Redraw();
  if (GetCapture() == Window()) ReleaseCapture();
  if (wasDrag) Tell(SB_THUMBPOSITION, position);
  // Read only now, so it includes what the owner set on SB_THUMBPOSITION.
  Tell(SB_ENDSCROLL, info_.nPos);
}

LRESULT ScrollBar::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case kSetInfo:
      return Set(*reinterpret_cast<const SCROLLINFO*>(lParam), wParam != 0);
    case kGetInfo:
      Get(*reinterpret_cast<SCROLLINFO*>(lParam));
      return TRUE;
    case kSetPosition:
      return SetPosition(static_cast<int>(wParam), lParam != 0);

    case WM_LBUTTONDOWN:
      Press(PointOf(lParam));
      return 0;
    case WM_MOUSEMOVE:
      // Somebody may have kept the release for himself.
      if (pressed_ != Part::kNone && !(wParam & MK_LBUTTON)) End();
      Move(PointOf(lParam));
      return 0;
    case WM_TIMER:
      Repeat();
      return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
    case WM_CANCELMODE:
      // A release, a lost capture and a cancelled mode may follow one another; the first ends the
      // gesture, and the others find nothing pressed.
      End();
      return 0;
    default:
      return Control::Handle(message, wParam, lParam);
  }
}

// ---- Look ---------------------------------------------------------------------------------------

void ScrollBar::PaintTrack(HDC context, const RECT& client) const {
  // Sunk: a little darker along its first edge.
  constexpr COLORREF kShades[] = {RGB(206, 211, 218), RGB(214, 218, 224), RGB(220, 224, 229)};
  FillWith(context, client, RGB(224, 228, 233));
  for (int i = 0; i < 3; ++i) {
    const RECT line = IsVertical() ? RECT{i, client.top, i + 1, client.bottom}
                                   : RECT{client.left, i, client.right, i + 1};
    FillWith(context, line, kShades[i]);
  }
}

void ScrollBar::PaintArrow(HDC context, const RECT& rect, Part part, UINT sign) const {
  const Mood mood = MoodOf(part);
  // At rest an arrow has no face and lies directly on the track.
  if (mood == Mood::kHot || mood == Mood::kPressed) DrawFace(context, rect, mood);
  DrawArrow(context, rect, sign, InkOn(mood));
}

void ScrollBar::PaintThumb(HDC context, const RECT& thumb) const {
  const Mood mood = MoodOf(Part::kThumb);
  DrawFace(context, thumb, mood);
  const int length = IsVertical() ? thumb.bottom - thumb.top : thumb.right - thumb.left;
  // Too short for the three grip lines. Returning here, before the brush is made, leaves nothing
  // to delete.
  if (length < 20) return;
  const HBRUSH brush = CreateSolidBrush(EdgeOf(mood));
  // Three lines across the thumb's middle, three pixels apart and six long.
  for (const int way : {-3, 0, 3}) {
    const int x = (thumb.left + thumb.right) / 2;
    const int y = (thumb.top + thumb.bottom) / 2;
    const RECT line = IsVertical() ? RECT{x - 3, y + way, x + 3, y + way + 1}
                                   : RECT{x + way, y - 3, x + way + 1, y + 3};
    FillRect(context, &line, brush);
  }
  DeleteObject(brush);
}

void ScrollBar::Paint(HDC context, const RECT& client) {
  PaintTrack(context, client);
  const Places places = GetPlaces();
  const int length = IsVertical() ? client.bottom : client.right;
  PaintArrow(context, Between(client, 0, places.trackStart), Part::kLineUp,
             IsVertical() ? DFCS_SCROLLUP : DFCS_SCROLLLEFT);
  PaintArrow(context, Between(client, places.trackEnd, length), Part::kLineDown,
             IsVertical() ? DFCS_SCROLLDOWN : DFCS_SCROLLRIGHT);
  // A disabled bar keeps its arrows but shows no thumb.
  if (places.thumbStart == places.thumbEnd || !IsUsable()) return;
  PaintThumb(context, Between(client, places.thumbStart, places.thumbEnd));
}

}  // namespace

// The result is not limited: a page up from row 4 with a page of 10 gives -6, and the caller has
// to clamp it. SB_ENDSCROLL changes nothing.
int Platform::FirstRowAfter(WORD code, int position, int first, int page) {
  switch (code) {
    case SB_LINEUP:
      return first - 1;
    case SB_LINEDOWN:
      return first + 1;
    case SB_PAGEUP:
      return first - page;
    case SB_PAGEDOWN:
      return first + page;
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION:
      return position;
    default:
      return first;
  }
}

void Platform::RegisterScrollBarClass() {
  Control::Register<ScrollBar>(u"SCROLLBAR", 0, IDC_ARROW);
}

int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw) {
  // Only bars that are controls are served; a window's own SB_HORZ and SB_VERT bars give 0.
  if (bar != SB_CTL || !info) return 0;
  return static_cast<int>(
      SendMessageW(window, kSetInfo, static_cast<WPARAM>(redraw), reinterpret_cast<LPARAM>(info)));
}

BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info) {
  if (bar != SB_CTL || !info) return FALSE;
  return SendMessageW(window, kGetInfo, 0, reinterpret_cast<LPARAM>(info)) != 0;
}

int SetScrollPos(HWND window, int bar, int position, BOOL redraw) {
  if (bar != SB_CTL) return 0;
  return static_cast<int>(
      SendMessageW(window, kSetPosition, static_cast<WPARAM>(position), redraw));
}
