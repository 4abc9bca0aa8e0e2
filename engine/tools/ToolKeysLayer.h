// The letters that choose the tools, and what a double click on a tool's button does.
#pragma once

#include "engine/document/Document.h"
#include "engine/tools/LayeredView.h"

namespace Calvora {

class ToolKeysLayer final : public Layer, public Listener<ToolID const> {
 public:
  ToolKeysLayer(Document& document, LayeredView& view);

  bool HandleKey(const KeyEvent& event) override;

  void HandleMessage(ToolID const tool) override;  // a double click

 private:
  void CoverPictureWithPlane();

  Document& document_;
  LayeredView& view_;
};

}  // namespace Calvora
