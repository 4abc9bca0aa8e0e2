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

  void UpdateScrollSize(bool keep) override;  // and the dialog's zoom field
};

}  // namespace Project

namespace Vantor {

template <>
class CPaneBuilder<Project::CanvasViewPane> : public CPaneBuilder<CScrollPane> {
 public:
  using CPaneBuilder<CScrollPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
