#include "imaging/walk/pix_process.h"

namespace Velmar {

void CPixProcess::Reset()
{
    CPixState::Reset();
    m_tailDone = 0;
}

void CPixProcess::SetGrid(const CRectI& bounds, const CRectI& cell)
{
    CPixState::SetGrid(bounds, cell);
    m_tailDone = 0;
}

bool CPixProcess::StepCell(int32_t column, int32_t row, const PixProgressProc& progress)
{
    const uint32_t state = GetState(column, row);
    if (state >= GetCellStepCount(column, row))
        return true;
    DoStep(column, row, state);
    SetState({column, row, 1, 1}, state + 1);
    return !progress || progress(1);
}

bool CPixProcess::RunCell(int32_t column, int32_t row, const PixProgressProc& progress)
{
    while (GetState(column, row) < GetCellStepCount(column, row)) {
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

bool CPixProcess::RunTail(const PixProgressProc& progress)
{
    while (StepTail()) {
        if (progress && !progress(1))
            return false;
    }
    return true;
}

bool CPixProcess::RunAll(const PixProgressProc& progress)
{
    return RunCells(GetAllCells(), progress) && RunTail(progress);
}

bool CPixProcess::StepNextCell(const CellRange& cells)
{
    for (int32_t row = cells.row; row < cells.row + cells.rows; ++row) {
        for (int32_t column = cells.column; column < cells.column + cells.columns; ++column) {
            if (GetState(column, row) < GetCellStepCount(column, row)) {
                StepCell(column, row);
                return true;
            }
        }
    }
    return false;
}

bool CPixProcess::StepTail()
{
    if (m_tailDone >= GetTailSteps())
        return false;
    DoTailStep(m_tailDone);
    ++m_tailDone;
    return true;
}

uint64_t CPixProcess::SumStates(const CellRange& cells) const
{
    uint64_t sum = 0;
    ForEachCell(cells, [&](int32_t column, int32_t row) { sum += GetState(column, row); });
    return sum;
}

uint64_t CPixProcess::SumStepCounts(const CellRange& cells) const
{
    uint64_t sum = 0;
    ForEachCell(cells, [&](int32_t column, int32_t row) { sum += GetCellStepCount(column, row); });
    return sum;
}

}  // namespace Velmar
