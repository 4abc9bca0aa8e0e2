// A canvas without a screen: it takes the place of the program's view, drawer, cursors and help
// line. It paints into memory, only where it was asked to, and plays a user's mouse and keys.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "engine/tools/HelperText.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "tests/support/Picture.h"

namespace Calvora {

// Keeps a picture in an array of pixels and lets a test drive the view that paints it. Mouse and
// key calls go on to the view, and rectangles reported as outdated wait in a list until Paint
// takes them one by one, sets the clip and has the layers draw through a TestDrawer made for that
// clip. Apart from immediate drawing, the picture stays as it was until Paint is called, so a test
// can look at the list first. Drawer and canvas share one TestScreen, whose scroll offset turns
// view positions into array positions.
struct TestCursors final : PlatformCursors {
  void ShowCursor(CursorID id) override { shown = id; }
  std::unique_ptr<WaitCursor> MakeWaitCursor() override { return nullptr; }
  CursorID shown = CursorID::kArrow;
};

struct TestHelperText final : HelperText {
  void Show(std::uint32_t id, const Parameters& parameters) override {
    shown = id;
    shownParameters = parameters;
    // Counts repeats too, so a text shown twice can be told from one that stayed.
    ++showCount;
  }
  std::uint32_t shown = 0;
  Parameters shownParameters;
  int showCount = 0;
};

// The part of the canvas that is visible, as 32-bit pixels, blue first.
struct TestScreen {
  IntSize size;
  IntPoint scroll;  // the view position of the screen's first pixel
  std::vector<std::uint32_t> pixels;

  // Checks no bounds: the position has to be on the screen. With a scroll of (100, 50) and a width
  // of 200, view position (103, 52) is pixel 2 * 200 + 3 = 403.
  std::uint32_t* Find(int viewX, int viewY) {
    return &pixels[static_cast<std::size_t>(viewY - scroll.y) * size.width + viewX - scroll.x];
  }
  void Set(std::int64_t viewX, std::int64_t viewY, const IntRect& clip, std::uint32_t value) {
    const std::int64_t x = viewX - scroll.x;
    const std::int64_t y = viewY - scroll.y;
    // Comes before the clip test because that one narrows to int; a position that passed here
    // fits.
    if (x < 0 || y < 0 || x >= size.width || y >= size.height) return;
    if (!clip.Contains(static_cast<int>(viewX), static_cast<int>(viewY))) return;
    pixels[static_cast<std::size_t>(y * size.width + x)] = value;
  }
  IntRect GetViewRect() const { return {scroll.x, scroll.y, size.width, size.height}; }
};

class TestDrawer final : public PlatformDrawer {
 public:
  static constexpr Color kBackground{255, 96, 96, 96};

  // The clip is cut to the screen here. FillRect and DrawPixels depend on it, as they write
  // through Find, and BeginImmediateDrawing may pass a rectangle that reaches beyond the screen.
  TestDrawer(TestScreen& screen, const IntRect& clip)
      : screen_(screen), clip_(clip.Intersect(screen.GetViewRect())) {}

  void SetColor(const Color& color) override {
    // The alpha of the color is dropped and every pixel is written opaque: red 1, green 2, blue 3
    // gives 0xff010203.
    color_ =
        0xff000000U | std::uint32_t{color.red} << 16 | std::uint32_t{color.green} << 8 | color.blue;
  }
  void SetPenWidth(unsigned width) override { penWidth_ = static_cast<int>(width); }
  void SetDotted(bool dotted) override { dotted_ = dotted; }

  // Walks the longer axis one pixel at a time. Steps are counted from the line's own start, not
  // from the clip, so repainting a part hits the same pixels as painting the whole; CountLeftovers
  // needs that. A line of length 0 gives one dot.
  void DrawLine(const IntPoint& from, const IntPoint& to) override {
    const double dx = double{1} * to.x - from.x;
    const double dy = double{1} * to.y - from.y;
    const double length = std::max(std::abs(dx), std::abs(dy));
    double first = 0;
    double last = 1;
    // Narrows the range of t, 0 to 1 along the line, to what lies between low and high on one
    // axis. A line from x = 0 to 1000 with a clip from 100 to 200 and a margin of 2 keeps t from
    // 0.098 to 0.202, about 100 steps instead of 1000. Without a delta there is nothing to divide
    // by: the line is wholly in, or last = -1 drops it.
    const auto cut = [&](double start, double delta, double low, double high) {
      if (delta == 0) {
        if (start < low || start > high) last = -1;
        return;
      }
      const auto [near, far] = std::minmax({(low - start) / delta, (high - start) / delta});
      first = std::max(first, near);
      last = std::min(last, far);
    };
    // A wide pen whose center is outside the clip can still reach into it.
    const double margin = penWidth_ + 1;
    cut(from.x, dx, clip_.x - margin, clip_.Right() + margin);
    cut(from.y, dy, clip_.y - margin, clip_.Bottom() + margin);
    if (first > last) return;
    for (double i = std::floor(first * length); i <= std::ceil(last * length); ++i) {
      const double t = length > 0 ? i / length : 0;
      DrawPenAt(std::lround(from.x + t * dx), std::lround(from.y + t * dy));
    }
  }
  void FrameRect(const IntRect& rect) override {
    if (rect.IsEmpty()) return;
    // The last pixel inside, as the rectangle's right and bottom are exclusive: x = 10 with a
    // width of 5 ends at 14.
    const int right = rect.x + rect.width - 1;
    const int bottom = rect.y + rect.height - 1;
    DrawPolyline(
        {{rect.x, rect.y}, {right, rect.y}, {right, bottom}, {rect.x, bottom}, {rect.x, rect.y}});
  }
  void FillRect(const IntRect& rect) override {
    const IntRect area = rect.Intersect(clip_);
    for (int y = area.y; y < area.Bottom(); ++y) {
      std::fill_n(screen_.Find(area.x, y), area.width, color_);
    }
  }
  void FillFrameRect(const IntRect& rect, const Color& frame, const Color& fill) override {
    SetColor(fill);
    FillRect({rect.x + 1, rect.y + 1, rect.width - 2, rect.height - 2});
    SetColor(frame);
    FrameRect(rect);
  }
  void FrameOval(const IntRect& rect) override { DrawOval(rect, false); }
  void FillOval(const IntRect& rect) override { DrawOval(rect, true); }
  void FillFrameOval(const IntRect& rect, const Color& frame, const Color& fill) override {
    SetColor(fill);
    // Fills first, since the filling covers the edge pixels as well and would hide a frame drawn
    // before it.
    FillOval(rect);
    SetColor(frame);
    FrameOval(rect);
  }
  void FrameQuad(const std::array<IntPoint, 4>& c) override {
    // The corners come as two pairs, 0-1 and 2-3, so the way round is 0, 1, 3, 2. In plain order
    // the sides would cross.
    DrawPolyline({c[0], c[1], c[3], c[2], c[0]});
  }
  void DrawPolyline(const std::vector<IntPoint>& points) override {
    for (std::size_t i = 1; i < points.size(); ++i) DrawLine(points[i - 1], points[i]);
  }
  // Copies without scaling or blending: the size comes from the source, and the destination gives
  // just the corner, with its fraction cut off. If the clip takes 10 columns off the left, the
  // copy starts 10 columns further into the source.
  void DrawPixels(const PixelBuffer& buffer, const IntRect& source,
                  const XYRect& destination) override {
    if (source.IsEmpty() || destination.IsEmpty()) return;
    const IntPoint to{static_cast<int>(destination.x), static_cast<int>(destination.y)};
    const IntRect area = IntRect{to.x, to.y, source.width, source.height}.Intersect(clip_);
    for (int y = area.y; y < area.Bottom(); ++y) {
      const std::uint8_t* row = buffer.GetData() + (source.y + y - to.y) * buffer.GetRowBytes();
      std::memcpy(screen_.Find(area.x, y), row + (source.x + area.x - to.x) * 4, area.width * 4);
    }
  }

  // Texts are boxes of their size.
  IntSize MeasureText(std::u16string_view text) override {
    // Counts UTF-16 units, so "abcd" is 24 by 11 and a surrogate pair is 12 wide.
    return {static_cast<int>(text.size()) * 6, 11};
  }
  void DrawText(const IntPoint& center, std::u16string_view text) override {
    const IntSize size = MeasureText(text);
    FrameRect({center.x - size.width / 2, center.y - size.height / 2, size.width, size.height});
  }

  Color GetCanvasBackgroundColor(int kind) const override {
    return kind == 1 ? kBackground : kBlack;
  }

 private:
  // An even pen has its extra pixel on the right and below: width 3 covers x - 1 to x + 1, width 2
  // covers x and x + 1.
  void DrawPenAt(std::int64_t x, std::int64_t y) {
    const std::int64_t left = x - (penWidth_ - 1) / 2;
    const std::int64_t top = y - (penWidth_ - 1) / 2;
    for (std::int64_t py = top; py < top + penWidth_; ++py) {
      for (std::int64_t px = left; px < left + penWidth_; ++px) {
        // Four diagonals on, four off. The pattern hangs on the view position, not on the start of
        // the line, so pieces painted separately join up.
        if (!dotted_ || ((px + py) & 7) < 4) screen_.Set(px, py, clip_, color_);
      }
    }
  }
  // Tests pixel centers against the ellipse. An edge pixel is inside with at least one of its four
  // neighbors outside, so the frame is one pixel thick whatever the pen. The neighbors are judged
  // by the formula, not by the clip, or a partial repaint would draw an outline along the clip.
  void DrawOval(const IntRect& rect, bool fill) {
    const double rx = rect.width * 0.5;
    const double ry = rect.height * 0.5;
    const auto isInside = [&](std::int64_t x, std::int64_t y) {
      const double dx = (x + 0.5 - rect.x - rx) / rx;
      const double dy = (y + 0.5 - rect.y - ry) / ry;
      return dx * dx + dy * dy <= 1;
    };
    const IntRect area = rect.Intersect(clip_);
    for (std::int64_t y = area.y; y < area.Bottom(); ++y) {
      for (std::int64_t x = area.x; x < area.Right(); ++x) {
        if (!isInside(x, y)) continue;
        const bool isEdge = !isInside(x - 1, y) || !isInside(x + 1, y) || !isInside(x, y - 1) ||
                            !isInside(x, y + 1);
        if (fill || isEdge) screen_.Set(x, y, clip_, color_);
      }
    }
  }

  TestScreen& screen_;
  IntRect clip_;
  std::uint32_t color_ = 0xff000000U;
  int penWidth_ = 1;
  bool dotted_ = false;
};

class TestCanvas final : public FrameworkView {
 public:
  TestCanvas(int width, int height) : view_(std::make_unique<CanvasViewBase>(*this)) {
    layeredView_ = view_.get();
    screen_.size = {width, height};
    screen_.pixels.assign(static_cast<std::size_t>(width) * height, 0xffff00ffU);  // never painted
  }
  ~TestCanvas() override {
    // The tracker goes first, while the view still exists. The view is then released by hand
    // because it is declared first: left to itself it would outlive the screen and the pending
    // list, which its calls to the canvas use.
    tracker_.reset();
    view_.reset();
  }

  LayeredView& GetView() { return *view_; }

  // --- The user. Points are image coordinates ---

  void Press(const Point<double>& point, int modifiers = 0) {
    // Set before the event is passed on, so that GetMouseImagePoint already gives the new place to
    // whoever asks while handling it. The base class has to be named below, as this overload hides
    // its Press.
    mouse_ = point;
    FrameworkView::Press(modifiers, point);
  }
  // A drag while the button is down, else a hover.
  void Move(const Point<double>& point, int modifiers = 0) {
    mouse_ = point;
    IsTracking() ? FrameworkView::Move(modifiers, point) : Hover(modifiers, point);
  }
  void Release(const Point<double>& point, int modifiers = 0) {
    mouse_ = point;
    FrameworkView::Release(modifiers, point);
  }
  void Click(const Point<double>& point, int modifiers = 0) {
    Move(point, modifiers);
    Press(point, modifiers);
    Release(point, modifiers);
  }
  // Stops halfway, so the tracker sees a move before the last one: from (0, 0) to (40, 20) it
  // passes (20, 10).
  void Drag(const Point<double>& from, const Point<double>& to, int modifiers = 0) {
    Move(from, modifiers);
    Press(from, modifiers);
    Move((from + to) * 0.5, modifiers);
    Move(to, modifiers);
    Release(to, modifiers);
  }
  bool Key(int key, int modifiers = 0, KeyEvent::Kind kind = KeyEvent::kPressed) {
    return view_->DispatchKey({key, modifiers, kind});
  }
  void Tick() {
    if (isIdleTimerOn_) view_->IdleLayers();
  }

  // --- The screen ---

  // Paints what was asked for since the last time.
  void Paint() {
    // The list is taken away before drawing, so whatever is invalidated by the drawing itself
    // waits for the next Paint and doesn't disturb this loop.
    const std::vector<XYRect> pending = std::move(pending_);
    pending_.clear();
    for (const XYRect& rect : pending) {
      // Set before DrawLayers, since MakeDrawer reads it. The area for the layers is worked back
      // from the clipped pixels, so both speak of the same part of the screen.
      clip_ = view_->GetViewRect(rect).Intersect(screen_.GetViewRect());
      XYRect area{double(clip_.x), double(clip_.y), double(clip_.width), double(clip_.height)};
      view_->ViewToImageRect(area);
      if (!clip_.IsEmpty()) view_->DrawLayers(area);
    }
    clip_ = screen_.GetViewRect();
  }
  // How many pixels a complete painting changes after all that was asked for has been painted.
  int CountLeftovers() {
    Paint();
    const std::vector<std::uint32_t> before = screen_.pixels;
    InvalidateImageRect(GetVisibleRect());
    Paint();
    int count = 0;
    for (std::size_t i = 0; i < before.size(); ++i) {
      // Leaves the alpha byte out. A count above 0 means that something changed its look without
      // invalidating its place.
      count += ((before[i] ^ screen_.pixels[i]) & 0xffffffU) != 0;
    }
    return count;
  }
  void Save(const std::string& name) const {
    SavePicture(name, screen_.size.width, screen_.size.height, screen_.pixels.data(),
                screen_.size.width * 4);
  }
  // Of a pixel of the screen, 0xRRGGBB.
  std::uint32_t GetPixel(int x, int y) const {
    return screen_.pixels[static_cast<std::size_t>(y) * screen_.size.width + x] & 0xffffffU;
  }
  const std::vector<XYRect>& GetPending() const { return pending_; }
  void ForgetPending() { pending_.clear(); }
  void SetMouse(const Point<double>& point) { mouse_ = point; }
  void Resize(int width, int height) {
    screen_.size = {width, height};
    screen_.pixels.assign(static_cast<std::size_t>(width) * height, 0xffff00ffU);
    // Pulls the scroll back into its new range: in a view 1000 wide scrolled to 600, a screen that
    // grows to 700 leaves at most 300.
    UpdateScrollSize(false);
    view_->UpdateOrigin();
    InvalidateImageRect(GetVisibleRect());
  }

  // --- FrameworkView ---

  Point<double> GetVisibleOrigin() const override {
    Point<double> point{double(screen_.scroll.x), double(screen_.scroll.y)};
    view_->ViewToImage(point);
    return point;
  }
  Point<double> GetVisibleSize() const override {
    const Point<double> zoom = view_->GetZoom();
    // In image units: 400 pixels at a zoom of 2 show 200.
    return {screen_.size.width / zoom.x, screen_.size.height / zoom.y};
  }
  void ScrollTo(const Point<double>& topLeft, bool) override {
    Point<double> target = topLeft;
    view_->ImageToView(target);
    SetScroll({static_cast<int>(std::lround(target.x)), static_cast<int>(std::lround(target.y))});
  }
  // Looks idle but clamps the present scroll again, which matters when the image's size in the
  // view or the screen has changed.
  void UpdateScrollSize(bool) override { SetScroll(screen_.scroll); }
  void ScrolledUnderMouse(const Point<double>& point) override { mouse_ = point; }
  void InvalidateImageRect(const XYRect& rect) override { pending_.push_back(rect); }
  // Removes exact matches, duplicates included; a rectangle that merely overlaps stays pending.
  void ValidateImageRect(const XYRect& rect) override { std::erase(pending_, rect); }
  std::unique_ptr<PlatformDrawer> MakeDrawer() override {
    return std::make_unique<TestDrawer>(screen_, clip_);
  }
  bool BeginImmediateDrawing(const XYRect& rect) override {
    clip_ = view_->GetViewRect(rect);
    return true;
  }
  void EndImmediateDrawing() override {}
  Point<double> GetMouseImagePoint() const override { return mouse_; }
  void ViewToScreen(IntPoint& point) const override { point = point - screen_.scroll; }
  void ScreenToView(IntPoint& point) const override { point = point + screen_.scroll; }
  Color GetScreenColor(const IntPoint&) const override { return {}; }
  void StartIdleTimer(int) override { isIdleTimerOn_ = true; }
  void StopIdleTimer() override { isIdleTimerOn_ = false; }

 private:
  // An image smaller than the screen is held at 0, and the inner max keeps the upper bound from
  // falling below the lower one. When the scroll changes, the pixels aren't shifted: the whole
  // visible part replaces the list, as it covers whatever of the older requests can still be seen.
  void SetScroll(const IntPoint& wanted) {
    const IntSize size = view_->GetImageViewSize();
    const IntPoint scroll{std::clamp(wanted.x, 0, std::max(0, size.width - screen_.size.width)),
                          std::clamp(wanted.y, 0, std::max(0, size.height - screen_.size.height))};
    if (scroll == screen_.scroll) return;
    screen_.scroll = scroll;
    pending_ = {GetVisibleRect()};
  }

  std::unique_ptr<CanvasViewBase> view_;
  TestScreen screen_;
  IntRect clip_;  // of the painting under way
  std::vector<XYRect> pending_;
  Point<double> mouse_;
  bool isIdleTimerOn_ = false;
};

}  // namespace Calvora
