#pragma once
// A grid that remembers a number, and on request a region, for each of its cells. Operations take a range of
// cells; GetCellRange finds those that a rectangle touches.

#include "foundation/memory/block.h"
#include "imaging/walk/pix_grid.h"

#include <cstdint>

namespace Velmar {

class CPixState : public CPixGrid {
public:
    explicit CPixState(bool tracksRegions = false)
        : m_tracksRegions(tracksRegions)
    {
    }

    // A new grid has states of 0 and empty regions.
    void Reset() override;
    void SetGrid(const CRectI& bounds, const CRectI& cell) override;

    uint32_t GetState(int32_t column, int32_t row) const;
    void SetState(const CellRange& cells, uint32_t value);
    void ComplementState(const CellRange& cells, uint32_t value);  // what lacks to the value, or 0
    void LimitState(const CellRange& cells, uint32_t value);       // to the value at most
    void RaiseState(const CellRange& cells, uint32_t value);       // to the value at least

    // A region is a rectangle within its cell. Without tracking these do nothing, and a region is empty.
    void SetRegionTracking(bool tracksRegions);
    CRectI GetRegion(int32_t column, int32_t row) const;
    void FillRegion(const CellRange& cells);  // with the whole cell
    void SetRegion(const CellRange& cells, const CRectI& rect);
    void ClipRegion(const CellRange& cells, const CRectI& rect);
    void AddRegion(const CellRange& cells, const CRectI& rect);
    void ClearRegion(const CellRange& cells);

private:
    template <class Function>
    void ChangeStates(const CellRange& cells, Function function);
    template <class Function>
    void ChangeRegions(const CellRange& cells, Function function);

    CMemoryBlock m_states;
    CMemoryBlock m_regions;
    bool m_tracksRegions;
};

// function(column, row), row by row.
template <class Function>
void ForEachCell(const CellRange& cells, Function function)
{
    for (int32_t row = cells.row; row < cells.row + cells.rows; ++row) {
        for (int32_t column = cells.column; column < cells.column + cells.columns; ++column)
            function(column, row);
    }
}

}  // namespace Velmar
