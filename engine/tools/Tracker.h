// One use of the mouse on the canvas, from the press to the release, or one step of hovering.
#pragma once

#include "engine/geometry/Lines.h"
#include "engine/tools/KeyEvent.h"

namespace Calvora {

class IdleLayer;
class LayeredView;

// Points are image coordinates; modifiers are a sum of Modifier.
class Tracker {
 public:
  explicit Tracker(LayeredView& view) : view_(view) {}
  Tracker(const Tracker&) = delete;
  Tracker& operator=(const Tracker&) = delete;
  virtual ~Tracker() = default;

  // The button went down. Or, hovering, the mouse moved without it: show by the cursor and the
  // helper text what a press would do here, and change nothing.
  virtual void Start(int modifiers, const Point<double>& point, bool hover) = 0;

  // The mouse moved with the button down. Called once right after Start, too. The base scrolls the
  // canvas when the mouse comes to its edge.
  virtual void Track(int modifiers, const Point<double>& point);

  virtual void Finish(int modifiers, const Point<double>& point) = 0;

  // The drag was broken off after its last move, which was here. What it has done so far stays, as
  // one step that can be undone.
  virtual void Abort(int modifiers, const Point<double>& point) { Finish(modifiers, point); }

 protected:
  LayeredView& GetView() const { return view_; }

  // Leaves the larger of two parts of a way, for a drag in one direction only.
  static void KeepLarger(double& first, double& second);

  Point<double> last_;    // where the last move was handled
  Point<double> anchor_;  // where the button went down

 private:
  LayeredView& view_;
};

// Of a point seen from a centre, in eighths of a turn, clockwise from the right.
int GetOctant(const Point<double>& point, const Point<double>& centre);

// A tracker that gets on with its work while the mouse rests.
class IdleTracker : public Tracker {
 public:
  IdleTracker(LayeredView& view, IdleLayer& layer);
  ~IdleTracker() override;

  virtual void Idle() = 0;

 private:
  IdleLayer& layer_;
};

}  // namespace Calvora
