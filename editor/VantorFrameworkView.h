// The canvas: the framework's pane in which the engine's layers live. It draws them, and turns the
// mouse and the keyboard into what the engine asks of a FrameworkView.
#pragma once

#include <memory>
#include <optional>

#include "editor/EditorHost.h"
#include "engine/tools/LayeredView.h"
#include "framework/panes/CScrollPane.h"
#include "framework/window/CPortFocusScope.h"
#include "framework/window/CTimer.h"

namespace Project {

class VantorFrameworkView : public Vantor::CScrollPane, public Calvora::FrameworkView {
 public:
  VantorFrameworkView(Vantor::CView* parent, Vantor::CViewParams& params);
  ~VantorFrameworkView() override;

  // ---- Zoom. Nothing happens before the canvas has a picture ----

  virtual void SetZoom(double zoom);  // about the middle of the picture
  virtual double GetZoom() const;     // 1 without a picture
  double GetMinZoom() const;
  double GetMaxZoom() const;
  void ZoomIn();
  void ZoomOut();
  void ZoomToFitOrActual();  // the whole picture, but no larger than it is

  // ---- The drag under way ----

  // The mouse has moved, or the modifier keys have changed.
  void FollowMouse(Vantor::CKeyModifiers modifiers);
  // The button has been released. False when there was no drag.
  virtual bool EndTracking();

  // ---- As a pane ----

  void ResizeWithParent(const Vantor::CRect& delta) override;
  void Draw(const Vantor::CDrawRequest& request) override;
  void AdjustCursor(const Vantor::CEventInfo& event) override;
  void MouseLeave() override;
  void HandlePrimaryDown(const Vantor::CMouseButtonEvent& event) override;
  bool HandleMultiPrimary(const Vantor::CMouseButtonEvent& event, std::uint32_t count) override;
  bool HandleKey(const Vantor::CKeyboardMessage& message) override;
  // A character that was typed elsewhere and is meant for the canvas.
  bool HandleTyped(const Vantor::CKeyboardMessage& message) { return OfferKey(message, true); }

  // ---- As the engine's view ----

  Calvora::Point<double> GetVisibleOrigin() const override;
  Calvora::Point<double> GetVisibleSize() const override;
  void ScrollTo(const Calvora::Point<double>& topLeft, bool live) override;
  void UpdateScrollSize(bool keep) override;
  void ScrolledUnderMouse(const Calvora::Point<double>&) override {}
  void InvalidateImageRect(const Calvora::XYRect& rect) override;
  void ValidateImageRect(const Calvora::XYRect& rect) override;
  std::unique_ptr<Calvora::PlatformDrawer> MakeDrawer() override;
  bool BeginImmediateDrawing(const Calvora::XYRect& rect) override;
  void EndImmediateDrawing() override;
  Calvora::Point<double> GetMouseImagePoint() const override;
  void ViewToScreen(Calvora::IntPoint& point) const override;
  void ScreenToView(Calvora::IntPoint& point) const override;
  Calvora::Color GetScreenColor(const Calvora::IntPoint&) const override { return {}; }
  void StartIdleTimer(int milliseconds) override;
  void StopIdleTimer() override;

 protected:
  Calvora::Document& GetDocument() const { return host_.GetDocument(); }

  // Makes the engine's side of the canvas, still without layers and zoom.
  Calvora::LayeredView& MakeLayeredView();

  void OnDeactivate() override;

 private:
  bool HasPicture() const { return view_ && view_->GetZoom().x > 0; }
  Calvora::Point<double> ToImage(const Vantor::CPoint& local) const;
  Vantor::CRect ToShownRect(const Calvora::XYRect& imageRect) const;
  void ChooseTemporaryTool();
  bool OfferKey(const Vantor::CKeyboardMessage& message, bool typed);
  static void OnIdleTimer(Vantor::CTimer*, double now, double elapsed, void* view);

  EditorHost& host_;
  std::unique_ptr<Calvora::LayeredView> view_;
  Vantor::CTimer idleTimer_;
  std::optional<Vantor::CPoint> hoverPosition_;  // handled last; none: whatever comes is news
  Vantor::CKeyModifiers hoverModifiers_;
  std::unique_ptr<Vantor::CPortFocusScope> immediateDrawing_;
};

}  // namespace Project
