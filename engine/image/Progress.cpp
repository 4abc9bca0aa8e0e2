/*
 * Carries a step's progress up through its parents, scaling it into each one's share, until the
 * outermost range shows it whenever the whole percentage changes.
 */
#include "engine/image/Progress.h"

#include <algorithm>

namespace Calvora {
namespace {

ProgressDisplay* theDisplay = nullptr;

int GetPercent(double value) {
  return value > 0 ? static_cast<int>(std::min(value, 1.0) * 100) : 0;
}

}  // namespace

void Progress::SetDisplay(ProgressDisplay* display) { theDisplay = display; }

std::uint32_t Progress::GetMilliseconds() {
  return theDisplay ? theDisplay->GetMilliseconds() : 0;
}

Progress::Progress() : start_(GetMilliseconds()) {}

Progress::Progress(Progress* parent, double share) : Progress() {
  if (!parent) return;
  parent_ = parent;
  share_ = share;
  // A child of share 0.25 begun at 0.5 turns its own 0.4 into 0.4 * 0.25 + 0.5 = 0.6.
  offset_ = parent->value_;
}

Progress::~Progress() {
  if (parent_) {
    // Completes the share even if the child reported nothing, so the next sibling starts from
    // there.
    parent_->SetValue(offset_ + share_);
    return;
  }
  SetValue(1);
  if (busy_ && theDisplay) theDisplay->SetBusy(false);
}

void Progress::SetValue(double value) {
  const int before = GetPercent(value_);
  value_ = value;
  if (parent_) {
    parent_->SetValue(value * share_ + offset_);
  } else if (theDisplay && GetPercent(value) != before) {
    theDisplay->ShowProgress(value);
    BecomeBusyWhenLong();
  }
}

void Progress::BecomeBusyWhenLong() {
  // Unsigned subtraction stays right when the clock wraps. The caller has already checked
  // theDisplay.
  if (busy_ || GetMilliseconds() - start_ <= 1000) return;
  busy_ = true;
  theDisplay->SetBusy(true);
}

}  // namespace Calvora
