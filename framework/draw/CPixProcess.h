// Work on a grid that is done in steps: a number of them for each cell, in any order that the owner
// chooses, reported one by one and stopped between any two.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "framework/draw/CPixGrid.h"

namespace Vantor {

// A grid that counts the steps done in each cell.
class CPixState : public CPixGrid {
 public:
  void Reset() override;
  void SetGrid(const CRect& bounds, const CRect& cell) override;

 protected:
  std::int32_t GetCount(std::int32_t column, std::int32_t row) const {
    return counts_[static_cast<std::size_t>(row) * GetColumns() + column];
  }
  std::int32_t& GetCount(std::int32_t column, std::int32_t row) {
    return counts_[static_cast<std::size_t>(row) * GetColumns() + column];
  }

 private:
  std::vector<std::int32_t> counts_;
};

// Run... reports to a callback and answers whether it was let through to the end; stopped work goes
// on where it was with the next run. Finish... answers how many steps were left to do.
class CPixProcess : public CPixState {
 public:
  using Callback = std::function<bool(std::int32_t steps)>;  // false stops; null never does

  std::int32_t GetStepsPerCell() const { return stepsPerCell_; }

  // One cell. `counter` grows by every step done.
  virtual bool StepCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
                        const Callback& callback);
  bool RunCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
               const Callback& callback);
  std::int32_t StepCellOnce(std::int32_t column, std::int32_t row);  // 0 when it is done
  std::int32_t FinishCell(std::int32_t column, std::int32_t row);
  std::int32_t GetCellDone(std::int32_t column, std::int32_t row) const {
    return GetCount(column, row);
  }
  std::int32_t GetCellLeft(std::int32_t column, std::int32_t row) const {
    return stepsPerCell_ - GetCount(column, row);
  }

  // A block of cells, row by row; the rectangle counts columns and rows.
  virtual bool RunBlock(const CRect& cells, std::int32_t& counter, const Callback& callback);
  bool StepAnyInBlock(const CRect& cells);  // one step; false when nothing is left to do
  std::int32_t FinishBlock(const CRect& cells);
  std::int32_t SumDoneInBlock(const CRect& cells) const;
  std::int32_t SumLeftInBlock(const CRect& cells) const {
    return SumStepsInBlock(cells) - SumDoneInBlock(cells);
  }
  std::int32_t SumStepsInBlock(const CRect& cells) const {
    return cells.GetWidth() * cells.GetHeight() * stepsPerCell_;
  }

  // The whole grid, and whatever a process has to do besides its cells.
  CRect GetAllCells() const { return {0, 0, GetColumns(), GetRows()}; }
  bool RunAll(std::int32_t& counter, const Callback& callback);
  bool StepAny();
  std::int32_t FinishAll();
  std::int32_t SumDone() const;
  std::int32_t SumLeft() const;
  std::int32_t SumSteps() const;

 protected:
  void SetStepsPerCell(std::int32_t steps) { stepsPerCell_ = steps; }

  // Counts a step of a cell as done and reports it.
  bool CountStep(std::int32_t column, std::int32_t row, std::int32_t& counter,
                 const Callback& callback);

  virtual bool OnRunAll(std::int32_t&, const Callback&) { return true; }
  virtual bool OnStepAnyNone() { return false; }
  virtual std::int32_t OnFinishAll() { return 0; }
  virtual std::int32_t OnSumDone() const { return 0; }
  virtual std::int32_t OnSumLeft() const { return 0; }
  virtual std::int32_t OnSumSteps() const { return 0; }

 private:
  std::int32_t stepsPerCell_ = 0;
};

}  // namespace Vantor
