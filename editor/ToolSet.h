// The tool palette: the framework's tools that stand for those of the engine. A click on a tool
// button changes the document's tool, and whatever else changes that is shown by the buttons. Tools
// that have nothing to work on are disabled.
#pragma once

#include <memory>
#include <vector>

#include "engine/document/Document.h"
#include "framework/window/CTool.h"

namespace Project {

// The tool's button, and its case of the options bar.
Vantor::CObjID GetToolViewID(Calvora::ToolID tool);

class ToolSet final : public Vantor::CToolSet,
                      private Calvora::Listener<Calvora::ToolID const>,
                      private Calvora::Listener<Calvora::MultiUndoer::UndoerNotifyState> {
 public:
  explicit ToolSet(Calvora::Document& document);
  ~ToolSet() override;

 private:
  void ToolChanged(Vantor::CToolGroup* group, Vantor::CTool* tool, Vantor::CToolGroup* formerGroup,
                   Vantor::CTool* formerTool) override;
  void HandleMessage(Calvora::ToolID const tool) override;
  void HandleMessage(Calvora::MultiUndoer::UndoerNotifyState) override { UpdateTools(); }
  void UpdateTools();  // also leaves a tool that has just lost what it works on

  Calvora::DocumentData& data_;
  Vantor::CToolGroup group_;
  std::vector<std::unique_ptr<Vantor::CTool>> tools_;
};

}  // namespace Project
