// The screen as a whole: its monitors, and how many modal and full-screen windows are up.
//
//   CServiceT<CDesktop>::Get(true)->GetBestMonitor(frame).GetWorkArea();
#pragma once

#include <cstdint>
#include <vector>

#include "framework/draw/CRegion.h"
#include "framework/foundation/CMonitor.h"
#include "framework/foundation/CService.h"

namespace Vantor {

class CWindow;

class CDesktop {
 public:
  CDesktop();
  CDesktop(const CDesktop&) = delete;
  CDesktop& operator=(const CDesktop&) = delete;
  virtual ~CDesktop() = default;

  // ---- Monitors ----

  void Refresh();  // looks at the screen again
  std::uint32_t GetMonitorCount() const { return static_cast<std::uint32_t>(monitors_.size()); }
  CMonitor GetMonitor(std::uint32_t index) const { return monitors_[index]; }
  CMonitor GetMainMonitor() const;
  CMonitor GetMonitorOfKind(std::uint32_t) const { return GetMainMonitor(); }

  // Over all monitors. The usable area is the work area here.
  CRect GetBounds() const;
  CRect GetWorkBounds() const;
  CRect GetUsableBounds() const;
  CRegion GetRegion() const;
  CRegion GetWorkRegion() const;
  CRegion GetUsableRegion() const;

  // Among the monitors that show a part of the rectangle: the one that shows most of it, the
  // largest, the one with most colours. The main monitor when none shows any.
  std::uint32_t CountMonitorsIn(const CRect& rect) const;
  CMonitor GetBestMonitor(const CRect& rect) const;
  CMonitor GetBiggestMonitor(const CRect& rect) const;
  CMonitor GetDeepestMonitor(const CRect& rect) const;

  // ---- Modal windows, system message boxes included ----

  void BeginModal();
  void EndModal();
  bool IsModal() const { return modalCount_ > 0; }

  // ---- Windows that fill a monitor ----

  void BeginFullScreen();
  void EndFullScreen();
  bool IsFullScreen() const { return fullScreen_; }  // off while the application is inactive

  void SetAppActive(bool active);

  // The framework window that something is being dragged over, or null. It sets its own cursor.
  CWindow* GetDragWindow() const { return dragWindow_; }
  void SetDragWindow(CWindow* window) { dragWindow_ = window; }

 protected:
  // For a program's own desktop, which it chooses with CServiceT<CDesktop>::Use.
  // The first modal window has come up, the last one has gone; and after either, which the process
  // is told.
  virtual void ModalStarted() {}
  virtual void ModalEnded() {}
  virtual void NotifyModalChange();
  // The same for windows that fill a monitor.
  virtual void FullScreenStarted();
  virtual void FullScreenEnded();

 private:
  using Area = const CRect& (CMonitor::*)() const;
  CRect UniteBounds(Area area) const;
  CRegion UniteRegions(Area area) const;
  template <typename Measure>
  CMonitor FindMonitor(const CRect& rect, Measure measure) const;
  void SetFullScreen(bool on);
  static void ActivateFrontWindow();

  std::vector<CMonitor> monitors_;  // the main one first, never empty
  CWindow* dragWindow_ = nullptr;
  std::uint32_t modalCount_ = 0;
  std::uint32_t fullScreenCount_ = 0;
  bool appActive_;
  bool fullScreen_ = false;
};

}  // namespace Vantor
