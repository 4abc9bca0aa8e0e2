// The tools that work with the selection. At the press they find out what the drag is going to be.
#pragma once

#include "engine/document/Document.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/tools/ToolTracker.h"

namespace Calvora {

// What the marquee tool and the transform tool do alike.
class SelectionTool : public ToolTracker {
 protected:
  SelectionTool(Document& document, LayeredView& view) : ToolTracker(view), document_(document) {}

  Document& GetDocument() const { return document_; }
  MarqueeModeManager& GetMarquee() const { return *document_.GetData().GetMarqueeModeManager(); }
  bool MovesSource() const { return GetMarquee().GetMoveMode() == MoveMode::kSource; }

  // Lifts a copy of the selection, which the drag then moves: with fill the source under the copy,
  // else the copy. Hovering, tells about it.
  std::unique_ptr<Tracker> Lift(bool fill, bool hover);

  template <class T>
  std::unique_ptr<Tracker> Make() {
    return std::make_unique<T>(document_, GetView());
  }

 private:
  Document& document_;
};

class MarqueeTool final : public SelectionTool {
 public:
  MarqueeTool(Document& document, LayeredView& view) : SelectionTool(document, view) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  std::unique_ptr<Tracker> ChooseNewSelection(const Point<double>& point, bool hover);
};

class TransformTool final : public SelectionTool {
 public:
  TransformTool(Document& document, LayeredView& view) : SelectionTool(document, view) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;
};

}  // namespace Calvora
