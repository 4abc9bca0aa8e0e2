// A scale pane that the user zooms and pans. With Control a click zooms in and a drag zooms to what
// it has marked; Alt zooms out, and with the wheel in fine steps; the space bar pans.
//
// A zoom ends the fit mode. Without one the zoom is whatever scale that mode finds.
#pragma once

#include <optional>

#include "framework/panes/CScalePane.h"

namespace Vantor {

class CZoomPane : public CScalePane {
 public:
  using Anchor = std::optional<CPoint>;  // in base units; comes to lie in the middle

  CZoomPane(CView* parent, CViewParams& params);
  ~CZoomPane() override;

  double GetZoom() const { return zoom_; }
  double GetMinimumZoom() const { return minimumZoom_; }
  double GetMaximumZoom() const { return maximumZoom_; }
  virtual void SetZoom(double zoom, const Anchor& anchor = {});
  virtual void ZoomIn(const Anchor& anchor = {});
  virtual void ZoomOut(const Anchor& anchor = {});
  virtual void ZoomToRect(const CRect& rect, bool noEnlarge);  // in the pane's coordinates
  virtual double NextZoomIn(double zoom) const;                // the next one of the fixed steps
  virtual double NextZoomOut(double zoom) const;

  virtual double GetFitZoom() const;
  virtual void FitInView() { ZoomToRect(GetContent(), false); }
  virtual void FitInViewNoEnlarge() { ZoomToRect(GetContent(), true); }
  virtual void SetPrintSize(bool on);
  virtual void ActualPixels();

  // After the document's size has changed.
  virtual void UpdateZoomLimits();

  void DrawContent(const CDrawRequest& request) override;
  void DrawFrame(const CDrawRequest& request) override;
  void MouseEnter(const CEventInfo& event) override;
  void MouseLeave() override;
  void AdjustCursor(const CEventInfo& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override;

 protected:
  virtual void ZoomChanged() {}
  virtual void ZoomTrack(const CMouseButtonEvent& event, bool zoomOut);
  virtual void Pan(const CMouseButtonEvent& event);
  virtual void PlainClick(const CMouseButtonEvent&) {}

  void ScaleChanged() override;

 private:
  bool WantsToPan(const CEventInfo& event) const;

  double zoom_ = 1;
  double minimumSetting_;
  double maximumSetting_;
  double minimumZoom_ = 0;
  double maximumZoom_ = 0;
  bool printSize_ = false;
  bool mouseInside_ = false;  // and so the space bar is not for buttons
};

template <>
class CPaneBuilder<CZoomPane> : public CPaneBuilder<CScalePane> {
 public:
  using CPaneBuilder<CScalePane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
