// The keyboard in the view tree: which views may hold it, and how the Tab key moves it on.
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CView.h"

namespace Vantor {

// Keeps track of which views can hold the keyboard and finds the next one for Tab. The levels set
// here and the view's shown and enabled state decide whether its messenger is active, and the
// searches skip an inactive view with everything in it. Tab searches the tree forward, Shift-Tab
// backward, and the stop found is asked to become the target.
void CView::SetTargetLevels(bool target, bool bullseye, bool tabStop) {
  Set(kTabStopLevel, tabStop);
  // The levels nest: a tab stop is also a bullseye, and a bullseye also a target.
  Set(kBullseyeLevel, bullseye || tabStop);
  Set(kTargetLevel, target || bullseye || tabStop);
  UpdateMessengerState();
}

void CView::UpdateMessengerState() {
  const bool usable = IsShown() && IsEnabledNow();
  CMessenger::SetActive(usable && HasTarget());
  CMessenger::SetEnabled(usable && HasBullseye());
}

// The order of tab stops is that of the tree, each view before its subviews.

CView* CView::FindFirstTabStop() {
  if (!CMessenger::IsActive()) return nullptr;
  if (IsTabStopNow()) return this;
  for (CView* view : subviews_) {
    if (CView* stop = view->FindFirstTabStop()) return stop;
  }
  return nullptr;
}

// The exact reverse of FindFirstTabStop: last subview first, the view itself at the end.
CView* CView::FindLastTabStop() {
  if (!CMessenger::IsActive()) return nullptr;
  for (std::size_t i = subviews_.size(); i-- > 0;) {
    if (CView* stop = subviews_[i]->FindLastTabStop()) return stop;
  }
  return IsTabStopNow() ? this : nullptr;
}

CView* CView::FindTabStopBeside(const CView* from, bool forward) {
  // An unknown view gives the number of subviews as its place, and then neither direction finds
  // anything here.
  const std::size_t place = IndexOfSubview(from);
  if (forward) {
    for (std::size_t i = from ? place + 1 : 0; i < subviews_.size(); ++i) {
      if (CView* stop = subviews_[i]->FindFirstTabStop()) return stop;
    }
    return nullptr;
  }
  if (!from || place == subviews_.size()) return nullptr;
  for (std::size_t i = place; i-- > 0;) {
    if (CView* stop = subviews_[i]->FindLastTabStop()) return stop;
  }
  // Going back, the view itself comes after its subviews, since it stands before them in the tree.
  return IsTabStopNow() ? this : nullptr;
}

CView* CView::FindNextTabStop(CView* from, bool forward) {
  if (!CMessenger::IsActive()) return nullptr;
  if (CView* stop = FindTabStopBeside(from, forward)) return stop;
  // Wraps round. With stops in subviews 0 to 2, going forward from 2 finds nothing beside it and
  // starts again at 0.
  return forward ? FindFirstTabStop() : FindLastTabStop();
}

bool CView::FocusFirstTabStop(bool forward) {
  CView* stop = FindNextTabStop(nullptr, forward);
  return stop && stop->BecomeTarget(forward);
}

bool CView::HandleTabKey(const CKeyboardMessage& message) {
  const CKeyModifiers modifiers = message.GetModifiers();
  if (!IsUsable() || HasNoTabNavigate()) return false;
  if (!message.IsChar('\t')) return false;
  // Tab with Control, Alt or Command isn't navigation and is left to others.
  if (modifiers.HasControl() || modifiers.HasAlt() || modifiers.HasCommand()) return false;
  // The key counts as handled even if no stop takes the target.
  FocusFirstTabStop(!modifiers.HasShift());
  return true;
}

}  // namespace Vantor
