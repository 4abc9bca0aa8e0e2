// The process's part in following the mouse while a button is held.
#include <algorithm>
#include <iterator>

#include "framework/foundation/CIdleTask.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTimer.h"
#include "framework/window/CTracker.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

// The other two buttons can't be tracked.
struct TrackedButton {
  const CNamedObjID& id;
  bool (*isDown)(bool messageTime);
  UINT release;
};
const TrackedButton kTrackedButtons[] = {
    {kMouseButtonPrimary, IsPrimaryButtonDown, WM_LBUTTONUP},
    {kMouseButtonContext, IsSecondaryButtonDown, WM_RBUTTONUP},
    {kMouseButtonTertiary, IsMiddleButtonDown, WM_MBUTTONUP},
};

struct MessageRange {
  UINT first;
  UINT last;
};
constexpr MessageRange kMouse{WM_MOUSEFIRST, WM_MOUSELAST};
constexpr MessageRange kKeys{WM_KEYFIRST, WM_KEYLAST};
constexpr MessageRange kPaint{WM_PAINT, WM_PAINT};
constexpr MessageRange kTimer{WM_TIMER, WM_TIMER};

bool Find(MessageRange range, MSG& message, UINT remove = PM_NOREMOVE) {
  return PeekMessageW(&message, nullptr, range.first, range.last, remove) > 0;
}

// Takes the next message: the older one of a key and the mouse, else a paint, else a timer.
bool TakeTrackingMessage(const MSG* mouse, MSG& message) {
  MSG key;
  if (Find(kKeys, key) &&
      (!mouse || GetSecondsBetween(MessageTimeSeconds(*mouse), MessageTimeSeconds(key)) < 0)) {
    return Find(kKeys, message, PM_REMOVE);
  }
  if (mouse) return Find(kMouse, message, PM_REMOVE);
  return Find(kPaint, message, PM_REMOVE) || Find(kTimer, message, PM_REMOVE);
}

// Tracking goes on while the mouse rests, since a view may scroll then; its pace must not be that
// of the processor. Messages that a tracking step leaves in the queue don't end the wait.
void WaitForTrackingMessage() {
  constexpr double kLongestWait = 0.01;
  const double start = GetTickSeconds();
  MSG message;
  while (!Find(kMouse, message) && !Find(kKeys, message) && !Find(kPaint, message) &&
         !Find(kTimer, message) && GetSecondsBetween(start, GetTickSeconds()) < kLongestWait) {
    Sleep(1);
  }
}

}  // namespace

bool CProcess::DoTrackingStep(CTracker& tracker) {
  const auto* button = std::ranges::find_if(kTrackedButtons, [&tracker](const TrackedButton& one) {
    return one.id == tracker.GetButton();
  });
  MSG mouse;
  const bool isHeld = button != std::end(kTrackedButtons) && button->isDown(false);
  const bool mouseWaits = isHeld && Find(kMouse, mouse);
  if (!isHeld || (mouseWaits && mouse.message == button->release)) {
    tracker.Stop();
    return true;
  }

  MSG message;
  const bool taken = TakeTrackingMessage(mouseWaits ? &mouse : nullptr, message);
  const CEventInfo event = GetPresentEvent();
  const bool didSomething = tracker.Step(event);
  if (taken) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
    if (message.message != WM_TIMER && message.message != WM_PAINT) return true;
  }

  if (!didSomething && tracker.WantsIdle()) tracker.IdleStep(event);
  RunIdleTask();
  CTimer::FireDueTimers(GetTickSeconds());
  if (!taken) WaitForTrackingMessage();
  return false;
}

}  // namespace Vantor
