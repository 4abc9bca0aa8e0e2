/*
 * Counts steps per grid cell and runs cells, blocks or the whole grid until no steps are left.
 * Work goes down from RunAll through RunBlock, RunCell and StepCell to CountStep, which adds to
 * the cell's count and to the caller's counter. False from the callback travels back up through
 * the loops and stops the run. The variants without a callback use the counter to tell how many
 * steps were taken.
 */
#include "framework/draw/CPixProcess.h"

namespace Vantor {

void CPixState::Reset() {
  CPixGrid::Reset();
  counts_.clear();
}

void CPixState::SetGrid(const CRect& bounds, const CRect& cell) {
  // The base must set the grid first, as the counts are sized by its columns and rows. All
  // progress starts again from 0.
  CPixGrid::SetGrid(bounds, cell);
  counts_.assign(static_cast<std::size_t>(GetColumns()) * GetRows(), 0);
}

bool CPixProcess::CountStep(std::int32_t column, std::int32_t row, std::int32_t& counter,
                            const Callback& callback) {
  // Counted before the callback is asked, so a step that stops the run still counts.
  ++GetCount(column, row);
  ++counter;
  return !callback || callback(1);
}

bool CPixProcess::StepCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
                           const Callback& callback) {
  return GetCellLeft(column, row) < 1 || CountStep(column, row, counter, callback);
}

bool CPixProcess::RunCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
                          const Callback& callback) {
  // The loop relies on StepCell lowering what is left.
  while (GetCellLeft(column, row) > 0) {
    if (!StepCell(column, row, counter, callback)) return false;
  }
  return true;
}

std::int32_t CPixProcess::StepCellOnce(std::int32_t column, std::int32_t row) {
  std::int32_t steps = 0;
  StepCell(column, row, steps, nullptr);
  return steps;
}

std::int32_t CPixProcess::FinishCell(std::int32_t column, std::int32_t row) {
  std::int32_t steps = 0;
  RunCell(column, row, steps, nullptr);
  return steps;
}

bool CPixProcess::RunBlock(const CRect& cells, std::int32_t& counter, const Callback& callback) {
  for (std::int32_t row = cells.top; row < cells.bottom; ++row) {
    for (std::int32_t column = cells.left; column < cells.right; ++column) {
      if (!RunCell(column, row, counter, callback)) return false;
    }
  }
  return true;
}

bool CPixProcess::StepAnyInBlock(const CRect& cells) {
  for (std::int32_t row = cells.top; row < cells.bottom; ++row) {
    for (std::int32_t column = cells.left; column < cells.right; ++column) {
      // The first cell with work left takes one step; finished cells answer 0 and are passed over.
      if (StepCellOnce(column, row)) return true;
    }
  }
  return false;
}

std::int32_t CPixProcess::FinishBlock(const CRect& cells) {
  std::int32_t steps = 0;
  RunBlock(cells, steps, nullptr);
  return steps;
}

std::int32_t CPixProcess::SumDoneInBlock(const CRect& cells) const {
  std::int32_t steps = 0;
  for (std::int32_t row = cells.top; row < cells.bottom; ++row) {
    for (std::int32_t column = cells.left; column < cells.right; ++column) {
      steps += GetCellDone(column, row);
    }
  }
  return steps;
}

bool CPixProcess::RunAll(std::int32_t& counter, const Callback& callback) {
  // The hook runs only when the callback has not stopped the cells.
  return RunBlock(GetAllCells(), counter, callback) && OnRunAll(counter, callback);
}

// Here the hook runs only when no cell had a step left.
bool CPixProcess::StepAny() { return StepAnyInBlock(GetAllCells()) || OnStepAnyNone(); }

std::int32_t CPixProcess::FinishAll() { return FinishBlock(GetAllCells()) + OnFinishAll(); }

std::int32_t CPixProcess::SumDone() const { return SumDoneInBlock(GetAllCells()) + OnSumDone(); }

std::int32_t CPixProcess::SumLeft() const { return SumLeftInBlock(GetAllCells()) + OnSumLeft(); }

std::int32_t CPixProcess::SumSteps() const { return SumStepsInBlock(GetAllCells()) + OnSumSteps(); }

}  // namespace Vantor
