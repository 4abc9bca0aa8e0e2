// Where a window lies and how large it is: by the program, by the user, and from the last time. A
// window has one of these and hands its questions and orders on to it; CWindow.h tells them.
#pragma once

#include <cstdint>

#include "framework/foundation/StandardIDs.h"
#include "framework/window/CWindowState.h"
#include "platform/Windows.h"

namespace Vantor {

class CWindow;

class CWindowPlacement {
 public:
  CWindowPlacement(CWindow& window, const CWindowState& state) : window_(window), state_(state) {}
  CWindowPlacement(const CWindowPlacement&) = delete;
  CWindowPlacement& operator=(const CWindowPlacement&) = delete;

  // ---- Questions ----

  CPoint GetClientOrigin() const;
  CRect GetFrameRect() const;
  CRect GetPlacedFrame() const;
  CRect GetPlacedClientRect() const;
  const CRect& UpdateFrameInsets();  // the same as before while the window is minimized

  CRect GetMonitorRect(std::uint32_t monitor) const;
  CRect GetNearestWorkArea() const;
  CRect GetWorkArea() const;
  bool ConstrainClientRect(CRect& rect);

  // ---- Moving and sizing ----

  void SetClientRect(const CRect& rect);
  void SetFrameRect(const CRect& rect);
  void AdjustClientRect(const CRect& delta);
  void MoveClientTo(CPoint p);
  void EnforceSizeLimits();
  void FitOnScreen(bool shrink);
  void CenterIn(const CRect& area);
  void PlaceOnScreen(double fractionX, double fractionY);
  void ShowUnzoomed(int showCommand);

  bool IsScreenZoomed() const { return screenZoomed_; }
  void ZoomToScreen();
  void LeaveScreenZoom();

  bool GetRedrawOnResize() const { return redrawOnResize_; }
  void SetRedrawOnResize(bool on) { redrawOnResize_ = on; }

  // ---- The saved place ----

  const CWindowState& GetState() const { return state_; }
  void SetState(const CWindowState& state) { state_ = state; }
  void ApplyState();
  void SaveState();
  void Forget();  // the native window has gone; the saved place stays

  // ---- Changes, and telling of them ----

  bool IsResizing() const { return resizing_.inProgress; }
  bool IsMoving() const { return moving_.inProgress; }
  void SetResizing(bool on) { SetInProgress(resizing_, on); }
  void SetMoving(bool on) { SetInProgress(moving_, on); }

  void AdaptViewToClient();  // the views fill the client area
  void BeginUserChange() { changedByUser_ = true; }
  void EndUserChange();
  void Moved() { TellStep(moving_); }  // the native window has been
  void Resized() { TellStep(resizing_); }
  void LimitSize(MINMAXINFO& info, CPoint least, CPoint most) const;

 private:
  CRect GetMDIArea() const;
  void MoveFrame(const CRect& frame);

  struct Change {
    const CNamedObjID& message;
    bool inProgress = false;
  };
  void SendNotice(const Change& change, std::uint32_t code);
  void SetInProgress(Change& change, bool on);
  void TellStep(Change& change);

  CWindow& window_;
  CWindowState state_;
  CRect insets_;
  CRect unzoomedRect_;  // what the screen zoom goes back to
  Change resizing_{kMessageWindowResize};
  Change moving_{kMessageWindowMove};
  bool changedByUser_ = false;  // in the system's loop for it
  bool redrawOnResize_ = false;
  bool screenZoomed_ = false;
  bool coversMainMonitor_ = false;
};

}  // namespace Vantor
