// Follows a press on something that looks pressed as long as the mouse is on it:
//
//   CButtonTracker tracker(this, isInside, show);
//   if (tracker.Track(press)) Click(tracker.GetEvent().modifiers, tracker.GetEvent().time);
//
// Track answers whether the button was released inside. It wasn't when the press was broken off or
// the view has gone.
#pragma once

#include <functional>

#include "framework/window/CTracker.h"

namespace Vantor {

// The look of a click that the program makes: pressed for a moment.
void ShowProgramPress(const std::function<void(bool pressed)>& show);

class CButtonTracker : public CTracker {
 public:
  using Inside = std::function<bool(const CPoint&)>;
  // Whether the press goes on, and whether the mouse is inside. Without `redrawNow` the click that
  // follows redraws.
  using Show = std::function<void(bool tracking, bool pressed, bool redrawNow)>;

  CButtonTracker(CView* view, Inside isInside, Show show);

 protected:
  bool Start() override;
  bool Moved(bool moved, bool modifiersChanged) override;
  void End(bool aborted) override;
  bool Finish() override { return inside_ && GetView(); }

 private:
  Inside isInside_;
  Show show_;
  bool inside_ = true;
};

}  // namespace Vantor
