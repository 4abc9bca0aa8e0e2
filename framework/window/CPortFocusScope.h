// Lets what runs in a scope draw at once on a view of a window: in the view's coordinates, and only
// where it shows. Afterwards the port is as it was, with its usual pen and brush; scopes may nest.
#pragma once

#include "framework/window/CPortScope.h"
#include "framework/window/CView.h"

namespace Vantor {

class CPortFocusScope {
 public:
  explicit CPortFocusScope(CView& view) : port_(*view.GetPort()), outer_(port_) {
    view.FocusPort();
    view.ClipPortToVisible();
  }
  CPortFocusScope(const CPortFocusScope&) = delete;
  CPortFocusScope& operator=(const CPortFocusScope&) = delete;
  ~CPortFocusScope() { port_.ResetDrawState(); }

 private:
  CSystemPort& port_;  // the context's, which outlives the view
  CPortScope outer_;
};

}  // namespace Vantor
