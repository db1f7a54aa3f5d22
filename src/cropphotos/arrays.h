#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <vector>

namespace CropPhotos {

// A matrix whose indexes run from any low to any high value, both included: an edge profile over the offsets
// from -4 to 4, for example. The cells lie row after row.
class DoubleMatrix {
public:
    DoubleMatrix(int32_t firstRow, int32_t lastRow, int32_t firstColumn, int32_t lastColumn)
        : m_firstRow(firstRow)
        , m_firstColumn(firstColumn)
        , m_rows(Count(firstRow, lastRow))
        , m_columns(Count(firstColumn, lastColumn))
        , m_cells(static_cast<size_t>(m_rows) * m_columns)
    {
    }

    double& operator()(int32_t row, int32_t column) { return m_cells[Index(row, column)]; }
    double operator()(int32_t row, int32_t column) const { return m_cells[Index(row, column)]; }

    int32_t Rows() const { return m_rows; }
    int32_t Columns() const { return m_columns; }
    std::vector<double>& Cells() { return m_cells; }

private:
    static int32_t Count(int32_t first, int32_t last)
    {
        const int64_t count = static_cast<int64_t>(last) - first + 1;
        if (count < 0 || count > INT32_MAX)
            throw std::bad_alloc();
        return static_cast<int32_t>(count);
    }

    size_t Index(int32_t row, int32_t column) const
    {
        return static_cast<size_t>(row - m_firstRow) * m_columns + (column - m_firstColumn);
    }

    int32_t m_firstRow;
    int32_t m_firstColumn;
    int32_t m_rows;
    int32_t m_columns;
    std::vector<double> m_cells;
};

}  // namespace CropPhotos
