// The builders of window classes. This one serves every class whose constructor takes what that of
// CDialog takes.
#pragma once

#include <memory>

#include "framework/layout/CViewBuilder.h"
#include "framework/window/CWindow.h"

namespace Vantor {

// Where the layout wants the window. A size that it leaves open will be that of the views.
CWindowState ReadWindowState(const CViewParams& params);

// What is common to all windows from layouts.
CWindow* FinishWindow(std::unique_ptr<CWindow> window, const CViewParams& params);

template <typename Window>
class CWindowBuilder : public CWindowBuilder<CWindow> {
 public:
  using CWindowBuilder<CWindow>::CWindowBuilder;
  CWindow* Build(CWindow* parent, CViewParams& params) override {
    return FinishWindow(
        std::make_unique<Window>(parent, params.GetWindowFeatures(0), ReadWindowState(params),
                                 params.GetViewID(CObjID())),
        params);
  }
};

}  // namespace Vantor
