// A tracker that finds out at the press, or at a hover, which other tracker the place and the keys
// call for. That one then gets all that this one gets.
#pragma once

#include <memory>
#include <utility>

#include "engine/tools/Tracker.h"

namespace Calvora {

class ToolTracker : public Tracker {
 public:
  using Tracker::Tracker;

  void Start(int modifiers, const Point<double>& point, bool hover) final {
    last_ = anchor_ = point;
    tracker_ = Choose(modifiers, point, hover);
    if (tracker_) tracker_->Start(modifiers, point, hover);
  }
  void Track(int modifiers, const Point<double>& point) final {
    if (tracker_) tracker_->Track(modifiers, point);
  }
  void Finish(int modifiers, const Point<double>& point) final {
    if (tracker_) tracker_->Finish(modifiers, point);
  }

 protected:
  // Null when nothing more is to happen. Then this function has set the cursor.
  virtual std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point,
                                          bool hover) = 0;

 private:
  std::unique_ptr<Tracker> tracker_;
};

}  // namespace Calvora
