#pragma once
// Work on the cells of a grid, done step by step so that it can be shown, spread over idle moments, or
// stopped. A cell's state is the number of steps that are done in it.

#include "imaging/walk/pix_state.h"

#include <cstdint>
#include <functional>

namespace Velmar {

// Hears of steps that are done. False stops.
using PixProgressProc = std::function<bool(uint32_t steps)>;

class CPixProcess : public CPixState {
public:
    // These answer false as soon as the progress does. What was done stays done, and the next run goes on
    // there.
    bool StepCell(int32_t column, int32_t row, const PixProgressProc& progress = {});
    bool RunCell(int32_t column, int32_t row, const PixProgressProc& progress = {});
    bool RunCells(const CellRange& cells, const PixProgressProc& progress = {});
    bool RunTail(const PixProgressProc& progress = {});
    bool RunAll(const PixProgressProc& progress = {});

    // One step in the first cell that isn't finished, or of the tail; false when there is none left.
    bool StepNextCell(const CellRange& cells);
    bool StepTail();
    bool StepNext() { return StepNextCell(GetAllCells()) || StepTail(); }

    uint64_t SumStates(const CellRange& cells) const;
    uint64_t SumStepCounts(const CellRange& cells) const;
    uint64_t GetDoneSteps() const { return SumStates(GetAllCells()) + m_tailDone; }
    uint64_t GetTotalSteps() const { return SumStepCounts(GetAllCells()) + GetTailSteps(); }
    uint64_t GetRemainingSteps() const { return GetTotalSteps() - GetDoneSteps(); }

    virtual uint32_t GetCellStepCount(int32_t /*column*/, int32_t /*row*/) const { return m_stepCount; }
    // The tail is work outside of the cells, which comes after them.
    virtual uint32_t GetTailSteps() const { return 0; }

    void Reset() override;
    void SetGrid(const CRectI& bounds, const CRectI& cell) override;

protected:
    // Does a step, counted from 0. When it throws, the step isn't done.
    virtual void DoStep(int32_t column, int32_t row, uint32_t step) = 0;
    virtual void DoTailStep(uint32_t /*step*/) {}

    uint32_t m_stepCount = 0;  // of every cell, unless the class has its own counts

private:
    uint32_t m_tailDone = 0;
};

}  // namespace Velmar
