// Work for when there is nothing else to do. The event step runs one task at a time, the highest
// priority first; tasks of equal priority take turns.
#pragma once

#include <cstdint>

namespace Vantor {

class CIdleTask {
 public:
  explicit CIdleTask(std::int16_t priority = 0) : priority_(priority) {}
  CIdleTask(const CIdleTask&) = delete;
  CIdleTask& operator=(const CIdleTask&) = delete;
  virtual ~CIdleTask() { Dequeue(); }

  void Enqueue();  // behind all tasks of equal or higher priority
  void Dequeue();
  bool IsQueued() const { return queued_; }

  virtual bool Run() = 0;     // true: keep the task queued
  virtual void Finished() {}  // after the last run; may delete the task

 private:
  friend bool HasIdleTask();
  friend bool RunIdleTask();

  CIdleTask* previous_ = nullptr;
  CIdleTask* next_ = nullptr;
  bool queued_ = false;
  std::int16_t priority_;

  static CIdleTask* head_;
  static CIdleTask* tail_;
};

bool HasIdleTask();

// Runs the first task, if any, and returns whether tasks are still queued. What a task throws is
// reported to the user.
bool RunIdleTask();

}  // namespace Vantor
