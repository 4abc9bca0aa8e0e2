#include "framework/controls/CButtonTracker.h"

#include <utility>

#include "framework/foundation/Clock.h"

namespace Vantor {

void ShowProgramPress(const std::function<void(bool pressed)>& show) {
  constexpr double kSeconds = 0.2;
  show(true);
  SleepSeconds(kSeconds);
  show(false);
}

CButtonTracker::CButtonTracker(CView* view, Inside isInside, Show show)
    : CTracker(view), isInside_(std::move(isInside)), show_(std::move(show)) {}

bool CButtonTracker::Start() {
  show_(true, true, true);
  return true;
}

bool CButtonTracker::Moved(bool, bool) {
  if (!GetView()) return false;
  const bool inside = isInside_(GetEvent().location);
  if (inside != std::exchange(inside_, inside)) show_(true, inside, true);
  return true;
}

void CButtonTracker::End(bool aborted) {
  if (aborted) inside_ = false;
  if (GetView()) show_(false, false, !inside_);
}

}  // namespace Vantor
