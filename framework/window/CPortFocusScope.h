// Lets what runs in a scope draw at once on a view: in its coordinates, and only where it shows.
// The port is neutral afterwards.
#pragma once

#include "framework/draw/CSystemPort.h"
#include "framework/window/CView.h"

namespace Vantor {

class CPortFocusScope {
 public:
  explicit CPortFocusScope(CView& view) : port_(view.GetPort()) {
    if (!port_) return;
    view.FocusPort();
    view.ClipPortToVisible();
  }
  CPortFocusScope(const CPortFocusScope&) = delete;
  CPortFocusScope& operator=(const CPortFocusScope&) = delete;
  ~CPortFocusScope() {
    if (port_) port_->Reset();
  }

 private:
  CSystemPort* port_;  // the context's, which outlives the view
};

}  // namespace Vantor
