// One run of mouse tracking: from a press until the button is released.
//
//   CButtonTracker tracker(this);
//   tracker.Track(press);  // comes back after the release
//
// While it runs, the tracker is the current one: its loop follows the mouse, keys and other buttons
// go to it if it wants them, and it may draw the tracked view in the view's place. A hook that
// answers false ends the run, and so does the end of the view. A tracker is used once.
#pragma once

#include <cstdint>

#include "framework/draw/CDrawRequest.h"
#include "framework/foundation/Events.h"

namespace Vantor {

class CContext;
class CKeyboardMessage;
class CView;

enum ETrackOption : std::uint32_t {
  kTrack_AutoScrollX = 0x1,  // scrolls while the mouse is outside, if the view scrolls at all
  kTrack_AutoScrollY = 0x2,
  kTrack_Keys = 0x4,
  kTrack_OtherClicks = 0x8,
  kTrack_Idle = 0x10,  // Idle runs whenever nothing has changed
  kTrack_Clamp = 0x20  // points stay inside the view's content
};

class CTracker {
 public:
  explicit CTracker(CView* view, std::uint32_t options = 0);
  CTracker(std::uint32_t options, CContext* context);  // of no view, in screen coordinates
  CTracker(const CTracker&) = delete;
  CTracker& operator=(const CTracker&) = delete;
  virtual ~CTracker();

  static CTracker* GetCurrent();                   // null when none runs
  static CTracker* GetCurrent(const CView* view);  // the current one if it tracks this view
  static void ForgetView(const CView* view);

  virtual bool Track(const CMouseButtonEvent& press);  // answers what Finish does

  CView* GetView() const { return view_; }
  CContext* GetContext() const { return context_; }  // the window that it runs in
  virtual CObjID GetButton() const { return start_.button; }
  const CMouseButtonEvent& GetStart() const { return start_; }
  const CEventInfo& GetEvent() const { return event_; }
  const CEventInfo& GetPrevious() const { return previous_; }

  void SetOptions(std::uint32_t options);
  void SetAcceptKeys(bool on) { SetOption(kTrack_Keys, on); }
  void SetAcceptClicks(bool on) { SetOption(kTrack_OtherClicks, on); }
  void SetIdleSteps(bool on) { SetOption(kTrack_Idle, on); }
  void SetMinimumStep(const CPoint& step) { minimumStep_ = step; }

  bool IsTracking() const { return tracking_; }
  bool WantsKeys() const;  // only while the view holds the keyboard
  bool WantsClicks() const { return (options_ & kTrack_OtherClicks) && tracking_; }
  virtual bool WantsIdle() const { return (options_ & kTrack_Idle) && tracking_; }

  // Called while it is current. Locations are on the screen. Step answers whether anything changed.
  virtual bool Step(const CEventInfo& event);
  void KeyStep(const CKeyboardMessage& message);
  void ClickStep(const CMouseButtonEvent& event);
  virtual void IdleStep(const CEventInfo& event);
  virtual void Stop() { tracking_ = false; }  // after the current step
  void Abort();
  virtual void ReleaseMouse();

  bool WouldAutoScroll(const CPoint& screenPoint) const;

  // The drawing of the tracked view.
  virtual void DrawOuter(const CDrawRequest& request);   // with its border
  virtual void DrawBorder(const CDrawRequest& request);  // only that
  virtual void DrawTree(const CDrawRequest& request);    // the view and its subviews
  virtual void DrawSelf(const CDrawRequest& request);
  virtual void DrawWhole(const CDrawRequest& request);
  virtual void DrawContentPart(const CDrawRequest& request);
  virtual void DrawFramePart(const CDrawRequest& request);

 protected:
  virtual void Begin() {}
  virtual bool Start() { return true; }
  virtual bool Moved(bool /*moved*/, bool /*modifiersChanged*/) { return true; }
  virtual bool Key(const CKeyboardMessage&) { return true; }
  virtual bool OtherClick(const CMouseButtonEvent&) { return true; }
  virtual bool Idle(const CEventInfo&) { return true; }
  virtual void End(bool /*aborted*/) {}    // once after a Start that answered true
  virtual bool Finish() { return false; }  // once after Begin

  virtual bool IsOutside(const CPoint& p) const;
  virtual void WillAutoScroll(const CPoint&) {}
  virtual void DidAutoScroll(const CPoint&) {}
  virtual void PointsShifted(const CPoint&) {}  // the view's coordinates have moved

  // Scrolls the tracked view, and what the tracker knows of it along. False: the view has gone.
  bool ScrollView(const CPoint& d);

 private:
  void SetOption(std::uint32_t bit, bool on) { options_ = on ? options_ | bit : options_ & ~bit; }
  void Run(const CMouseButtonEvent& press);
  void Leave();
  void SavePort();
  void RestorePort();
  void EndRun(bool aborted);
  CPoint Clamp(const CPoint& p) const;
  CPoint GetAutoScroll(const CPoint& p) const;
  bool AutoScroll(const CPoint& p);
  void StopUnless(bool goOn) {
    if (!goOn) Stop();
  }

  CView* view_;
  CContext* context_;
  std::uint32_t options_ = 0;
  CPoint minimumStep_;  // of the automatic scroll

  // What is still owed to the hooks and the window.
  bool tracking_ = false;
  bool begun_ = false;
  bool started_ = false;
  bool captured_ = false;
  bool result_ = false;
  bool aborted_ = false;       // no longer the current one, but its loop still has to end
  CTracker* outer_ = nullptr;  // the run that this one interrupts

  CPoint portOrigin_;  // as the view had it when the press came
  CRegion portClip_;
  CRegion trackingClip_;  // the same with the subviews

  CMouseButtonEvent start_;
  CEventInfo event_;
  CEventInfo previous_;
};

// Lets the view itself do the tracking, through its Track... operations.
class CViewTracker : public CTracker {
 public:
  explicit CViewTracker(CView* view, std::uint32_t options = 0, std::int32_t part = 0)
      : CTracker(view, options), part_(part) {}

  bool TrackPart(const CMouseButtonEvent& press, std::int32_t part);
  std::int32_t GetPart() const { return part_; }  // which part of itself the view tracks

 protected:
  void Begin() override;
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  bool Key(const CKeyboardMessage& message) override;
  bool OtherClick(const CMouseButtonEvent& event) override;
  bool Idle(const CEventInfo& event) override;
  void End(bool aborted) override;
  bool Finish() override;

 private:
  std::int32_t part_;
};

// Tells a click from a drag or a long press: true when the mouse has moved as far as the threshold,
// or the delay (in seconds) is over, before the button was released.
class CMouseWait : public CTracker {
 public:
  explicit CMouseWait(CView* view);

  bool Wait(const CMouseButtonEvent& press);  // for the release only
  bool WaitForDrag(const CMouseButtonEvent& press, const CPoint& threshold);
  bool WaitForDelay(const CMouseButtonEvent& press, double delay);
  bool WaitForDragOrDelay(const CMouseButtonEvent& press, const CPoint& threshold, double delay);

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  bool Idle(const CEventInfo& event) override;
  void End(bool aborted) override;
  bool Finish() override { return result_; }

 private:
  CView* origin_;
  CPoint threshold_;
  double delay_ = 0;
  bool useThreshold_ = false;
  bool useDelay_ = false;
  bool result_ = false;
};

}  // namespace Vantor
