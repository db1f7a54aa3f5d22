#include "imaging/walk/pix_process.h"

namespace Velmar {

bool CPixProcess::StepCell(int32_t column, int32_t row, const PixProgressProc& progress)
{
    const uint32_t state = GetState(column, row);
    if (state >= m_stepCount)
        return true;
    DoStep(column, row, state);
    SetState({column, row, 1, 1}, state + 1);
    return !progress || progress(1);
}

bool CPixProcess::RunCell(int32_t column, int32_t row, const PixProgressProc& progress)
{
    while (GetState(column, row) < m_stepCount) {
        if (!StepCell(column, row, progress))
            return false;
    }
    return true;
}

bool CPixProcess::RunCells(const CellRange& cells, const PixProgressProc& progress)
{
    for (int32_t row = cells.row; row < cells.row + cells.rows; ++row) {
        for (int32_t column = cells.column; column < cells.column + cells.columns; ++column) {
            if (!RunCell(column, row, progress))
                return false;
        }
    }
    return true;
}

bool CPixProcess::StepNextCell(const CellRange& cells)
{
    for (int32_t row = cells.row; row < cells.row + cells.rows; ++row) {
        for (int32_t column = cells.column; column < cells.column + cells.columns; ++column) {
            if (GetState(column, row) < m_stepCount) {
                StepCell(column, row);
                return true;
            }
        }
    }
    return false;
}

uint64_t CPixProcess::SumStates(const CellRange& cells) const
{
    uint64_t sum = 0;
    ForEachCell(cells, [&](int32_t column, int32_t row) { sum += GetState(column, row); });
    return sum;
}

uint64_t CPixProcess::SumStepCounts(const CellRange& cells) const
{
    return cells.IsEmpty() ? 0 : static_cast<uint64_t>(cells.columns) * cells.rows * m_stepCount;
}

}  // namespace Velmar
