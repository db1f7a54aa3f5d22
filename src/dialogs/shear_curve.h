#pragma once
// What the user does to the curve of the Shear filter: he adds points, moves them and takes them away. Places
// are columns and rows of the grid on which the curve is drawn. The first and the last point keep their rows,
// and each other one stays between its neighbours.

#include "filters/shear/globals.h"

namespace Project {

class ShearCurve {
public:
    static constexpr int32_t kMiddleColumn = 64;
    static constexpr int32_t kNoPoint = -1;

    explicit ShearCurve(ShearParameters& parameters)
        : m_parameters(parameters)
    {
    }

    int32_t GetColumn(int32_t point) const { return kMiddleColumn + (m_parameters.offsets[point] >> 16); }
    bool IsFull() const { return m_parameters.points == kMostShearPoints; }

    // The one that is picked by a click at this row.
    int32_t FindPoint(int32_t row) const;
    // Answers the new one, or none where the row lies below the curve or too close to its points.
    int32_t InsertPoint(int32_t column, int32_t row);
    // A point between the ends goes when it is moved off the grid sideways. Answers whether it is still
    // there.
    bool MovePoint(int32_t point, int32_t column, int32_t row);

private:
    struct RowRange {
        int32_t first;
        int32_t last;
    };

    bool IsEnd(int32_t point) const { return point == 0 || point == m_parameters.points - 1; }
    // Where a point between these neighbours may lie. Empty when there is no room.
    RowRange GetRowsBetween(int32_t above, int32_t below) const;
    void SetColumn(int32_t point, int32_t column);
    void RemovePoint(int32_t point);
    void SetPointCount(int32_t points);

    ShearParameters& m_parameters;
};

}  // namespace Project
