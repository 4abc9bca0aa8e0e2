#include "framework/foundation/CIdleTask.h"

#include "framework/foundation/CReporter.h"

namespace Vantor {

constinit CIdleTask* CIdleTask::head_ = nullptr;
constinit CIdleTask* CIdleTask::tail_ = nullptr;

void CIdleTask::Enqueue() {
  if (queued_) return;
  next_ = head_;
  while (next_ && next_->priority_ >= priority_) next_ = next_->next_;
  previous_ = next_ ? next_->previous_ : tail_;
  (previous_ ? previous_->next_ : head_) = this;
  (next_ ? next_->previous_ : tail_) = this;
  queued_ = true;
}

void CIdleTask::Dequeue() {
  if (!queued_) return;
  (previous_ ? previous_->next_ : head_) = next_;
  (next_ ? next_->previous_ : tail_) = previous_;
  previous_ = next_ = nullptr;
  queued_ = false;
}

bool HasIdleTask() { return CIdleTask::head_; }

bool RunIdleTask() {
  CIdleTask* task = CIdleTask::head_;
  if (!task) return false;
  task->Dequeue();
  task->Enqueue();  // behind those of its own priority
  try {
    if (!task->Run() && task->queued_) {
      task->Dequeue();
      task->Finished();
    }
  } catch (...) {
    ReportCurrentException();
  }
  return HasIdleTask();
}

}  // namespace Vantor
