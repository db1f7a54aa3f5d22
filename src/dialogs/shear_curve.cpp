#include "dialogs/shear_curve.h"

#include <algorithm>
#include <cstdlib>

namespace Project {

namespace {

constexpr int32_t kPickDistance = 4;
constexpr int32_t kLeastDistance = 5;  // of two points' rows
constexpr int32_t kHalfWidth = 64;

}  // namespace

int32_t ShearCurve::FindPoint(int32_t row) const
{
    for (int32_t point = 0; point < m_parameters.points; ++point) {
        if (std::abs(m_parameters.rows[point] - row) <= kPickDistance)
            return point;
    }
    return kNoPoint;
}

int32_t ShearCurve::InsertPoint(int32_t column, int32_t row)
{
    const int32_t* rows = m_parameters.rows;
    const auto point =
        static_cast<int32_t>(std::upper_bound(rows + 1, rows + m_parameters.points, row) - rows);
    if (IsFull() || point == m_parameters.points)
        return kNoPoint;
    const RowRange range = GetRowsBetween(point - 1, point);
    if (range.first > range.last)
        return kNoPoint;

    SetPointCount(m_parameters.points + 1);
    const int32_t last = m_parameters.last;
    std::copy_backward(m_parameters.rows + point, m_parameters.rows + last, m_parameters.rows + last + 1);
    std::copy_backward(m_parameters.offsets + point, m_parameters.offsets + last,
                       m_parameters.offsets + last + 1);
    m_parameters.rows[point] = std::clamp(row, range.first, range.last);
    SetColumn(point, column);
    return point;
}

bool ShearCurve::MovePoint(int32_t point, int32_t column, int32_t row)
{
    if (IsEnd(point)) {
        SetColumn(point, std::clamp(column, 0, kShearGridRows - 1));
        return true;
    }
    if (std::abs(column - kMiddleColumn) > kHalfWidth) {
        RemovePoint(point);
        return false;
    }
    const RowRange range = GetRowsBetween(point - 1, point + 1);
    if (range.first <= range.last)
        m_parameters.rows[point] = std::clamp(row, range.first, range.last);
    SetColumn(point, column);
    return true;
}

ShearCurve::RowRange ShearCurve::GetRowsBetween(int32_t above, int32_t below) const
{
    return {m_parameters.rows[above] + kLeastDistance, m_parameters.rows[below] - kLeastDistance};
}

void ShearCurve::SetColumn(int32_t point, int32_t column)
{
    m_parameters.offsets[point] = (column - kMiddleColumn) * kFixedOne;
}

void ShearCurve::RemovePoint(int32_t point)
{
    std::copy(m_parameters.rows + point + 1, m_parameters.rows + m_parameters.points,
              m_parameters.rows + point);
    std::copy(m_parameters.offsets + point + 1, m_parameters.offsets + m_parameters.points,
              m_parameters.offsets + point);
    SetPointCount(m_parameters.points - 1);
}

void ShearCurve::SetPointCount(int32_t points)
{
    m_parameters.points = static_cast<uint16_t>(points);
    m_parameters.last = static_cast<uint16_t>(points - 1);
}

}  // namespace Project
