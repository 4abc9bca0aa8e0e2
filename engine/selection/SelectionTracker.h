// What the trackers of the marquee have in common.
//
// Whatever becomes of a drag, it ends as if the button had been let go: a tracker that is destroyed
// before its Finish does that first.
#pragma once

#include "engine/document/Transaction.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

class SelectionTracker : public Tracker {
 public:
  void Finish(int modifiers, const Point<double>& point) final;

 protected:
  SelectionTracker(Document& document, LayeredView& view) : Tracker(view), document_(document) {}

  void BeginDrag(int modifiers, const Point<double>& point);
  virtual void EndDrag() = 0;         // at the release
  void EndUnfinishedDrag() noexcept;  // for the destructors

  // Whether mouse or keys differ from the last call. Scrolls the canvas when the mouse comes to its
  // edge.
  bool FollowMouse(int modifiers, const Point<double>& point);

  // Makes the outlines visible for as long as the tracker lives.
  void ShowEdges();

  Document& GetDocument() const { return document_; }
  MarqueeModeManager& GetMarquee() const { return *document_.GetData().GetMarqueeModeManager(); }
  FloatingCopy& GetFloating() const { return GetMarquee().GetFloatingCopy(); }
  double GetZoom() const { return GetView().GetZoom().x; }

  // The plane under the mouse becomes the only selected one, unless it is the current one. Null,
  // and nothing selected, where there is none.
  Surface* SelectSurfaceAt(const Point<double>& point, const Surface* current) const;

  static Point<double> MapPoint(const Point<double>& point, const Matrix3& matrix);

  // Leaves a move only its larger part, as Shift demands.
  static Point<double> KeepStraight(const Point<double>& point, const Point<double>& from);

 private:
  Document& document_;
  int modifiers_ = 0;
  bool dragging_ = false;
  bool hidesEdges_ = false;
};

// The planes of the document, in the order in which the mouse finds them; null for none.
Surface* FindSurfaceAt(const Document& document, const Point<double>& point);
void SelectOnly(const Document& document, Surface* surface);

}  // namespace Calvora
