// The swatch with the colour of the paint brush. A click opens the host's colour picker; a choice
// is told as a CValMsg<CColor>.
#pragma once

#include "editor/EditorHost.h"
#include "framework/panes/CPane.h"

namespace Calvora {

class CLEColorPane final : public Vantor::CPane {
 public:
  CLEColorPane(Vantor::CView* parent, Vantor::CViewParams& params);

  Vantor::CColor GetColor() const { return color_; }
  void SetColor(Vantor::CColor color, bool now);  // tells nobody

  void Draw(const Vantor::CDrawRequest& request) override;
  void HandlePrimaryDown(const Vantor::CMouseButtonEvent& event) override;

 private:
  Project::EditorHost& host_;
  Vantor::CColor color_{0, 0, 0};
  bool isPicking_ = false;
};

}  // namespace Calvora

namespace Vantor {

template <>
class CPaneBuilder<Calvora::CLEColorPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
