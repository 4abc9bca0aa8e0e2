/*
 * Passes idle ticks to one borrowed tracker, and runs the framework view's timer, at 100
 * milliseconds, from its registration until it is taken off again.
 */
#include "engine/tools/Layer.h"

#include "engine/tools/LayeredView.h"

namespace Calvora {

void IdleLayer::Idle() {
  if (tracker_) tracker_->Idle();
}

void IdleLayer::SetIdleTracker(bool on, IdleTracker* tracker) {
  constexpr int kMilliseconds = 100;
  if (on) {
    if (!tracker) return;
    view_.GetFrameworkView().StartIdleTimer(kMilliseconds);
    tracker_ = tracker;
  } else if (tracker == tracker_) {  // the next one may be there already
    view_.GetFrameworkView().StopIdleTimer();
    tracker_ = nullptr;
  }
}

}  // namespace Calvora
