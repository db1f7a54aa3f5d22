#include "imaging/walk/pix_state.h"

namespace Velmar {

void CPixState::Reset()
{
    m_states.Free();
    m_regions.Free();
    CPixGrid::Reset();
}

void CPixState::SetGrid(const CRectI& bounds, const CRectI& cell)
{
    CPixGrid::SetGrid(bounds, cell);
    const uint64_t count = GetCellCount();
    try {
        m_states.Fill(count * sizeof(uint32_t), 0);
        m_regions.Fill(m_tracksRegions ? count * sizeof(CRectI) : 0, 0);
    } catch (...) {
        Reset();  // no cells without their states
        throw;
    }
}

uint32_t CPixState::GetState(int32_t column, int32_t row) const
{
    return m_states.As<uint32_t>()[row * GetColumnCount() + column];
}

// function(state)
template <class Function>
void CPixState::ChangeStates(const CellRange& cells, Function function)
{
    const auto states = m_states.As<uint32_t>();
    ForEachCell(cells, [&](int32_t column, int32_t row) {
        uint32_t& state = states[row * GetColumnCount() + column];
        state = function(state);
    });
}

void CPixState::SetState(const CellRange& cells, uint32_t value)
{
    ChangeStates(cells, [=](uint32_t) { return value; });
}

void CPixState::ComplementState(const CellRange& cells, uint32_t value)
{
    ChangeStates(cells, [=](uint32_t state) { return value - std::min(state, value); });
}

void CPixState::LimitState(const CellRange& cells, uint32_t value)
{
    ChangeStates(cells, [=](uint32_t state) { return std::min(state, value); });
}

void CPixState::RaiseState(const CellRange& cells, uint32_t value)
{
    ChangeStates(cells, [=](uint32_t state) { return std::max(state, value); });
}

void CPixState::SetRegionTracking(bool tracksRegions)
{
    if (tracksRegions == m_tracksRegions)
        return;
    m_regions.Fill(tracksRegions ? GetCellCount() * sizeof(CRectI) : 0, 0);
    m_tracksRegions = tracksRegions;
}

CRectI CPixState::GetRegion(int32_t column, int32_t row) const
{
    return m_tracksRegions ? m_regions.As<CRectI>()[row * GetColumnCount() + column] : CRectI{};
}

// function(region, the cell's rectangle)
template <class Function>
void CPixState::ChangeRegions(const CellRange& cells, Function function)
{
    if (!m_tracksRegions)
        return;
    const auto regions = m_regions.As<CRectI>();
    ForEachCell(cells, [&](int32_t column, int32_t row) {
        CRectI& region = regions[row * GetColumnCount() + column];
        region = function(region, GetCellRect(column, row));
    });
}

void CPixState::FillRegion(const CellRange& cells)
{
    ChangeRegions(cells, [](const CRectI&, const CRectI& cell) { return cell; });
}

void CPixState::SetRegion(const CellRange& cells, const CRectI& rect)
{
    ChangeRegions(cells, [&](const CRectI&, const CRectI& cell) { return IntersectRects(cell, rect); });
}

void CPixState::ClipRegion(const CellRange& cells, const CRectI& rect)
{
    ChangeRegions(cells, [&](const CRectI& region, const CRectI&) { return IntersectRects(region, rect); });
}

void CPixState::AddRegion(const CellRange& cells, const CRectI& rect)
{
    ChangeRegions(cells, [&](const CRectI& region, const CRectI& cell) {
        return UniteRects(region, IntersectRects(cell, rect));
    });
}

void CPixState::ClearRegion(const CellRange& cells)
{
    ChangeRegions(cells, [](const CRectI&, const CRectI&) { return CRectI{}; });
}

}  // namespace Velmar
