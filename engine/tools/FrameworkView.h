// The view on the screen that the canvas lives in, as the tools see it. The program implements it
// and hands on what happens there: the mouse to the operations below, double clicks, keys, idle
// ticks and paint requests to the LayeredView. A double click that nobody takes is a press.
//
// Image coordinates are pixels of the picture, view coordinates those of the view's scrollable
// content: see LayeredView.
#pragma once

#include <memory>

#include "engine/image/Color.h"
#include "engine/image/IntRect.h"
#include "engine/tools/PlatformDrawer.h"
#include "engine/tools/Tracker.h"

namespace Calvora {

class LayeredView;

class FrameworkView {
 public:
  FrameworkView() = default;
  FrameworkView(const FrameworkView&) = delete;
  FrameworkView& operator=(const FrameworkView&) = delete;
  virtual ~FrameworkView() = default;

  // --- The mouse ---

  // The button goes down: starts what the current tool does there. False: nothing. A drag whose end
  // has been missed is aborted first.
  bool Press(int modifiers, const Point<double>& point);
  bool IsTracking() const { return tracker_ != nullptr; }
  void Move(int modifiers, const Point<double>& point);     // with the button down
  bool Release(int modifiers, const Point<double>& point);  // false: there was no drag
  void Hover(int modifiers, const Point<double>& point);    // without the button

  void AbortDrag();  // nobody will hear of the button's release

  // --- The part of the picture that the view shows, in image coordinates ---

  virtual Point<double> GetVisibleOrigin() const = 0;
  virtual Point<double> GetVisibleSize() const = 0;  // the view's size divided by the zoom
  XYRect GetVisibleRect() const;

  // Brings an image point to the top left corner, as far as the content reaches. Unless live, the
  // view is hidden meanwhile and painted whole afterwards.
  virtual void ScrollTo(const Point<double>& topLeft, bool live) = 0;

  // The picture's size in the view has changed. The content is as large as that, and at least as
  // large as the view. The flag is for the program's own scrolling.
  virtual void UpdateScrollSize(bool keep) = 0;

  // After an auto-scroll: what lies under the mouse now.
  virtual void ScrolledUnderMouse(const Point<double>& imagePoint) = 0;

  // --- Drawing ---

  virtual void InvalidateImageRect(const XYRect& rect) = 0;  // paint it soon
  virtual void ValidateImageRect(const XYRect& rect) = 0;    // it needs no painting any more
  virtual std::unique_ptr<PlatformDrawer> MakeDrawer() = 0;

  // Bracket drawing outside a paint request, which changes nothing beyond `rect`. Begin returns
  // whether it is possible; End doesn't throw. Use ImmediateDrawing.
  virtual bool BeginImmediateDrawing(const XYRect& rect) = 0;
  virtual void EndImmediateDrawing() = 0;

  // --- The rest of the screen ---

  virtual Point<double> GetMouseImagePoint() const = 0;
  virtual void ViewToScreen(IntPoint& point) const = 0;
  virtual void ScreenToView(IntPoint& point) const = 0;
  virtual Color GetScreenColor(const IntPoint& screenPoint) const = 0;

  virtual void StartIdleTimer(int milliseconds) = 0;
  virtual void StopIdleTimer() = 0;

 protected:
  // An implementation destroys the tracker first, then the layered view, in its own destructor:
  // both still call it.
  LayeredView* layeredView_ = nullptr;
  std::unique_ptr<Tracker> tracker_;  // of the press under way

 private:
  int lastModifiers_ = 0;  // of the drag
  Point<double> lastPoint_;
};

// Draws outside a paint request for as long as it exists.
class ImmediateDrawing {
 public:
  ImmediateDrawing(FrameworkView& view, const XYRect& imageRect)
      : view_(view), begun_(view.BeginImmediateDrawing(imageRect)) {}
  ImmediateDrawing(const ImmediateDrawing&) = delete;
  ImmediateDrawing& operator=(const ImmediateDrawing&) = delete;
  ~ImmediateDrawing() {
    if (begun_) view_.EndImmediateDrawing();
  }
  explicit operator bool() const { return begun_; }

 private:
  FrameworkView& view_;
  bool begun_;
};

}  // namespace Calvora
