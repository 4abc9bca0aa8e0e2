// How far a long operation is.
//
// A range stands for an operation from 0 to 1; a child range for a share of its parent, so that a
// step can report its own 0 to 1 without knowing where it sits in the whole. Ranges live on the
// stack of whoever does the work, children inside their parent's lifetime.
#pragma once

#include <cstdint>

namespace Calvora {

// Where the outermost range is shown: the editor's dialog, while it runs.
class ProgressDisplay {
 public:
  virtual ~ProgressDisplay() = default;

  virtual void ShowProgress(double fraction) noexcept = 0;
  // True once an operation has taken more than a second, false when that operation has ended.
  virtual void SetBusy(bool busy) noexcept = 0;
  virtual std::uint32_t GetMilliseconds() noexcept = 0;
};

class Progress {
 public:
  Progress();                                // a whole operation
  Progress(Progress* parent, double share);  // a part of one; without a parent, a whole operation
  ~Progress();                               // the range is done
  Progress(const Progress&) = delete;
  Progress& operator=(const Progress&) = delete;

  void SetValue(double value);  // 0 to 1

  // Null, as at the start: nothing is shown. Not owned.
  static void SetDisplay(ProgressDisplay* display);

  // The display's clock, for work that is cut into slices. It stands still without a display.
  static std::uint32_t GetMilliseconds();

 private:
  void BecomeBusyWhenLong();

  double share_ = 1;
  double value_ = 0;
  double offset_ = 0;  // the parent's value when this range began
  Progress* parent_ = nullptr;
  std::uint32_t start_;  // milliseconds
  bool busy_ = false;
};

}  // namespace Calvora
