// The editor's canvas: the view with the layers that the editor has.
#pragma once

#include "editor/VantorFrameworkView.h"

namespace Project {

class CanvasViewPane final : public VantorFrameworkView {
 public:
  using VantorFrameworkView::VantorFrameworkView;
  ~CanvasViewPane() override;

  // Opens with the whole picture, or with as many pixels as it has when that is less.
  void FinishCreate() override;

  // During a drag only those keys arrive that are meant for it.
  bool HandleKey(const Vantor::CKeyboardMessage& message) override;
};

}  // namespace Project
