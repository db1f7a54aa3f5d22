#include "filters/common/fixed_point.h"
#include "filters/shear/globals.h"

#include <algorithm>
#include <functional>
#include <limits>

namespace Project {

namespace {

// Fixed-point numbers whose sums may leave the 32-bit range. They are pinned to it as factors.
using WideFixed = int64_t;

WideFixed Product(WideFixed a, WideFixed b)
{
    return FixMul(PinTo32Bits(a), PinTo32Bits(b));
}

WideFixed Quotient(WideFixed dividend, WideFixed divisor)
{
    return FixDiv(PinTo32Bits(dividend), PinTo32Bits(divisor));
}

// A natural cubic spline through the points from the first to the last, which must differ.
class Spline {
public:
    explicit Spline(const ShearParameters& parameters)
        : m_parameters(parameters)
        , m_first(parameters.first)
        , m_last(parameters.last)
    {
        EstimateSlopes();
        if (m_last - m_first > 1)
            SolveSlopes();
    }

    void Evaluate(Fixed* offsets) const
    {
        for (int32_t point = m_first; point < m_last; ++point) {
            for (int32_t row = Row(point); row <= Row(point + 1); ++row)
                offsets[row] = PinTo32Bits(Between(point, row));
        }
    }

private:
    int32_t Row(int32_t point) const { return m_parameters.rows[point]; }
    WideFixed Offset(int32_t point) const { return m_parameters.offsets[point]; }
    int32_t Rows(int32_t point) const { return Row(point + 1) - Row(point); }  // to the next
    WideFixed Length(int32_t point) const { return int64_t{Rows(point)} * kFixedOne; }
    WideFixed Chord(int32_t point) const
    {
        return Quotient(Offset(point + 1) - Offset(point), Length(point));
    }

    void EstimateSlopes()
    {
        m_slopes[m_first] = Chord(m_first);
        for (int32_t point = m_first + 1; point < m_last; ++point)
            m_slopes[point] =
                Quotient(Product(Chord(point), Length(point - 1)) + Product(Chord(point - 1), Length(point)),
                         Length(point - 1) + Length(point));
        m_slopes[m_last] = 2 * Chord(m_last - 1) - m_slopes[m_last - 1];
        m_slopes[m_first] = 2 * m_slopes[m_first] - m_slopes[m_first + 1];
    }

    WideFixed EndSide(int32_t end, int32_t neighbour) const
    {
        return m_slopes[neighbour] - ((m_slopes[neighbour] + m_slopes[end]) >> 2) + m_slopes[end];
    }

    // Each slope depends on the next and the last one: a tridiagonal system.
    void SolveSlopes()
    {
        constexpr WideFixed half = 32767;
        constexpr WideFixed one = 65535;
        WideFixed lower[kMostShearPoints];
        WideFixed upper[kMostShearPoints];
        WideFixed sides[kMostShearPoints];
        upper[m_first] = half;
        sides[m_first] = EndSide(m_first, m_first + 1);
        for (int32_t point = m_first + 1; point < m_last; ++point) {
            const int32_t rows = 2 * (Rows(point - 1) + Rows(point));
            lower[point] = Quotient(Rows(point), rows);
            upper[point] = Quotient(Rows(point - 1), rows);
            sides[point] = m_slopes[point] + (m_slopes[point] >> 1);
        }
        lower[m_last] = half;
        upper[m_last] = 0;
        sides[m_last] = EndSide(m_last, m_last - 1);

        for (int32_t point = m_first + 1; point <= m_last; ++point) {
            const WideFixed divisor = one - Product(upper[point - 1], lower[point]);
            upper[point] = Quotient(upper[point], divisor);
            sides[point] = Quotient(sides[point] - Product(sides[point - 1], lower[point]), divisor);
        }
        for (int32_t point = m_last - 1; point >= m_first; --point)
            sides[point] -= Product(upper[point], sides[point + 1]);
        std::copy(sides + m_first, sides + m_last + 1, m_slopes + m_first);
    }

    WideFixed Between(int32_t point, int32_t row) const
    {
        constexpr WideFixed two = 0x1FFFE;
        const WideFixed t = Quotient(row - Row(point), Rows(point));
        const WideFixed u = Quotient(Row(point + 1) - row, Rows(point));
        const WideFixed towardsNext =
            Product(Offset(point + 1), u - t + two) - Product(Product(m_slopes[point + 1], Length(point)), u);
        const WideFixed fromThis =
            Product(m_slopes[point], Product(Length(point), t)) + Product(Offset(point), t - u + two);
        return Product(towardsNext, Product(t, t)) + Product(fromThis, Product(u, u));
    }

    const ShearParameters& m_parameters;
    int32_t m_first;
    int32_t m_last;
    WideFixed m_slopes[kMostShearPoints];  // at the points, per row
};

// Images of at least as many rows as the grid have a curve of their own, from their first row to the last.
ShearParameters ScaleToImage(ShearParameters parameters, int32_t height)
{
    for (int32_t point = 0; point < parameters.points; ++point) {
        parameters.rows[point] = height * parameters.rows[point] / kShearGridRows;
        const int64_t offset = int64_t{parameters.offsets[point] >> 8} * height / kShearGridRows;
        parameters.offsets[point] = PinTo32Bits(-offset * 256);
    }
    parameters.rows[0] = 1;
    parameters.rows[parameters.points - 1] = height;
    return parameters;
}

// Smaller ones take their shifts from between the grid's rows.
void ReduceGrid(const Fixed* grid, int32_t height, Fixed* shifts)
{
    const Fixed step = kShearGridRows * kFixedOne / height;
    Fixed position = step;
    for (int32_t row = 1; row <= height; ++row, position += step) {
        const int32_t above = position >> 16;
        const int32_t below = std::min(above + 1, kShearGridRows);
        const Fixed part = position & 0xFFFF;
        const WideFixed offset = Product(grid[above], kFixedOne - part) + Product(grid[below], part);
        shifts[row] = static_cast<Fixed>(Product(-offset, height * kFixedOne / kShearGridRows));
    }
}

template <typename Coordinate>
void FindColumns(Fixed shift, bool repeatsEdges, int32_t width, Coordinate* columns)
{
    constexpr int64_t lowest = std::numeric_limits<Coordinate>::min();
    constexpr int64_t highest = std::numeric_limits<Coordinate>::max();
    int64_t column = shift;
    if (repeatsEdges) {  // the sampling pins to them
        for (int32_t i = 0; i < width; ++i, column += kFixedOne)
            columns[i] = static_cast<Coordinate>(std::clamp(column, lowest, highest));
        return;
    }
    const int64_t end = int64_t{width} * kFixedOne;
    column = (column % end + end) % end;
    for (int32_t i = 0; i < width; ++i) {
        columns[i] = static_cast<Coordinate>(column);
        column += kFixedOne;
        column = column < end ? column : column - end;
    }
}

}  // namespace

bool IsShearCurve(const ShearParameters& parameters)
{
    if (parameters.points < 2 || parameters.points > kMostShearPoints)
        return false;
    const int32_t* end = parameters.rows + parameters.points;
    return parameters.rows[0] >= 1 && end[-1] <= kShearGridRows &&
           std::adjacent_find(parameters.rows, end, std::greater_equal<>()) == end;
}

void InterpolateShearCurve(const ShearParameters& parameters, Fixed* offsets)
{
    if (parameters.first < parameters.last)
        Spline(parameters).Evaluate(offsets);
}

ResultCode BuildShearShifts(const ShearParameters& parameters, int32_t height, WorkBuffer<Fixed>& shifts)
{
    if (const ResultCode error = shifts.Allocate(height + 1))
        return error;
    if (height >= kShearGridRows) {
        InterpolateShearCurve(ScaleToImage(parameters, height), shifts.Data());
        return kNoError;
    }
    Fixed grid[kShearGridRows + 1] = {};
    InterpolateShearCurve(parameters, grid);
    ReduceGrid(grid, height, shifts.Data());
    return kNoError;
}

void FindShearColumns(Fixed shift, bool repeatsEdges, int32_t width, int32_t* columns)
{
    FindColumns(shift, repeatsEdges, width, columns);
}

void FindShearColumns(Fixed shift, bool repeatsEdges, int32_t width, int64_t* columns)
{
    FindColumns(shift, repeatsEdges, width, columns);
}

}  // namespace Project
