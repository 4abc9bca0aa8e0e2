// Prepares the window's port for drawing in a pane from outside a paint, and leaves it as it was.
#pragma once

#include "editor/VantorFrameworkView.h"
#include "framework/draw/CSystemPort.h"

namespace Project {

class VantorFrameworkView::PortFocus {
 public:
  explicit PortFocus(VantorFrameworkView& view) : port_(*view.GetPort()) {
    port_.GetOriginAndClip(origin_, clip_);
    view.FocusPort();
    view.ClipPortToVisible();
  }
  PortFocus(const PortFocus&) = delete;
  PortFocus& operator=(const PortFocus&) = delete;
  ~PortFocus() {
    port_.SetOriginAndClip(origin_, clip_);
    port_.ResetDrawState();
  }

 private:
  Vantor::CSystemPort& port_;
  Vantor::CPoint origin_;
  Vantor::CRegion clip_;
};

}  // namespace Project
