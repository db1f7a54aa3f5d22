#include "filters/tiles/globals.h"

#include <algorithm>

namespace Project {

namespace {

constexpr int32_t kSmallestPiece = 5;  // what is left of a tile at the area's edge

int16_t Cut(int32_t edge, int16_t limit)
{
    return static_cast<int16_t>(std::min<int32_t>(edge, limit));
}

}  // namespace

TilesWalk::TilesWalk(const Rect16& area, int32_t step, int32_t spread, uint32_t seed)
    : m_area(area)
    , m_step(step)
    , m_spread(spread)
    , m_random(seed)
    , m_top(step > 1 ? area.top : area.bottom)  // a single pixel leaves no tile
    , m_left(area.left)
{
}

TilesWalk::Shift TilesWalk::DrawShift()
{
    const int32_t right = m_random.Next() % m_spread;
    const int32_t down = m_random.Next() % m_spread;
    return {right, down};
}

void TilesWalk::StartNextRow()
{
    m_left = m_area.left;
    m_top += m_step;
}

// A pixel narrower and lower than the step.
ShiftedTile TilesWalk::CurrentTile(const Shift& shift) const
{
    const int32_t right = m_left + m_step - 1;
    const int32_t bottom = m_top + m_step - 1;
    return {
        .from = {Cut(m_top, m_area.bottom), Cut(m_left, m_area.right), Cut(bottom, m_area.bottom),
                 Cut(right, m_area.right)},
        .to = {Cut(m_top + shift.down, m_area.bottom), Cut(m_left + shift.right, m_area.right),
               Cut(bottom + shift.down, m_area.bottom), Cut(right + shift.right, m_area.right)},
    };
}

ShiftedTile TilesWalk::First()
{
    const Shift shift = DrawShift();
    return m_top < m_area.bottom ? CurrentTile(shift) : ShiftedTile();
}

ShiftedTile TilesWalk::Next()
{
    const Shift shift = DrawShift();
    m_left += m_step;
    if (m_left > m_area.right - shift.right - kSmallestPiece)
        StartNextRow();
    for (; m_top < m_area.bottom; StartNextRow()) {
        const ShiftedTile tile = CurrentTile(shift);
        if (tile.to.right - tile.to.left < kSmallestPiece)
            continue;
        return tile.to.bottom - tile.to.top < kSmallestPiece ? ShiftedTile() : tile;
    }
    return {};
}

}  // namespace Project
