#include "imaging/scale/resample.h"

#include "foundation/memory/memory.h"

#include <algorithm>
#include <type_traits>
#include <vector>

namespace Velmar {

namespace {

template <class Sample>
constexpr bool kIsWhole = std::is_integral_v<Sample>;

// Products of floating-point samples are single-precision where a row gets its new width.
template <class Sample>
using Product = std::conditional_t<kIsWhole<Sample>, double, float>;

template <class Sample>
Sample Store(double value)
{
    if constexpr (kIsWhole<Sample>)
        return static_cast<Sample>(static_cast<int32_t>(value + 0.5));
    else
        return static_cast<Sample>(value);
}

template <class Sample>
class Resampler {
public:
    Resampler(const CPixelBuffer& destination, const CPixelBuffer& source, const ScaleAxis& columns,
              const ScaleAxis& rows)
        : m_width(destination.width)
        , m_columns(columns)
        , m_columnWeights(columns.GetWeights(destination.left))
        , m_source(source)
        , m_sums(m_width)
        , m_rowSpace(2 * m_width)
    {
        for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
            m_plane = plane;
            m_heldRows[0] = m_heldRows[1] = nullptr;
            for (int32_t y = 0; y < destination.height; ++y)
                MakeRow(destination.GetRow<Sample>(plane, y), rows, destination.top + y);
        }
    }

private:
    void MakeRow(Sample* to, const ScaleAxis& rows, int32_t position)
    {
        const int32_t first = rows.GetFirstSource(position);
        const PixScaleWeight* weight = rows.GetWeights(position);
        if (rows.GetMode() == ScaleAxis::kArea)
            return SumRows(to, *weight, rows.GetFactor());
        if (rows.GetMode() == ScaleAxis::kLinear && weight->firstIndex < weight->lastIndex)
            return BlendRows(to, *weight);
        MoveBytes(GetScaledRow(first), to, m_width * sizeof(Sample));
    }

    // The last two rows are kept: the next row of the destination often begins with one of them.
    const Sample* GetScaledRow(int32_t sourceRow)
    {
        const int32_t slot = sourceRow & 1;
        if (!m_heldRows[slot] || m_heldNumbers[slot] != sourceRow) {
            m_heldRows[slot] = ScaleRow(m_source.GetRow<Sample>(m_plane, sourceRow - m_source.top),
                                        m_rowSpace.data() + slot * m_width);
            m_heldNumbers[slot] = sourceRow;
        }
        return m_heldRows[slot];
    }

    const Sample* ScaleRow(const Sample* from, Sample* to) const
    {
        from -= m_source.left;
        switch (m_columns.GetMode()) {
        case ScaleAxis::kArea:
            ScaleRowArea(from, to);
            return to;
        case ScaleAxis::kLinear:
            ScaleRowLinear(from, to);
            return to;
        default:
            return from + m_source.left;
        }
    }

    void ScaleRowLinear(const Sample* from, Sample* to) const
    {
        using Value = Product<Sample>;
        for (int32_t x = 0; x < m_width; ++x) {
            const PixScaleWeight& weight = m_columnWeights[x];
            const Sample first = from[weight.firstIndex];
            const Value blend =
                Value(weight.lastWeight) * from[weight.lastIndex] + Value(weight.firstWeight) * first;
            to[x] = weight.firstIndex < weight.lastIndex ? Store<Sample>(blend) : first;
        }
    }

    void ScaleRowArea(const Sample* from, Sample* to) const
    {
        using Value = Product<Sample>;
        for (int32_t x = 0; x < m_width; ++x) {
            const PixScaleWeight& weight = m_columnWeights[x];
            double sum = Value(weight.firstWeight) * from[weight.firstIndex];
            if (weight.firstIndex < weight.lastIndex) {
                for (int32_t i = weight.firstIndex + 1; i < weight.lastIndex; ++i)
                    sum += from[i];
                sum += Value(weight.lastWeight) * from[weight.lastIndex];
            }
            to[x] = Store<Sample>(sum * m_columns.GetFactor());
        }
    }

    void BlendRows(Sample* to, const PixScaleWeight& weight)
    {
        const double firstWeight = weight.firstWeight;
        const double lastWeight = weight.lastWeight;
        const Sample* first = GetScaledRow(weight.firstIndex);
        const Sample* last = GetScaledRow(weight.lastIndex);
        for (int32_t x = 0; x < m_width; ++x)
            to[x] = Store<Sample>(firstWeight * first[x] + lastWeight * last[x]);
    }

    void SumRows(Sample* to, const PixScaleWeight& weight, double factor)
    {
        std::ranges::fill(m_sums, 0.0);
        AddRow(GetScaledRow(weight.firstIndex), weight.firstWeight);
        for (int32_t row = weight.firstIndex + 1; row < weight.lastIndex; ++row)
            AddRow(GetScaledRow(row), 1);
        if (weight.firstIndex < weight.lastIndex)
            AddRow(GetScaledRow(weight.lastIndex), weight.lastWeight);
        for (int32_t x = 0; x < m_width; ++x)
            to[x] = Store<Sample>(m_sums[x] * factor);
    }

    void AddRow(const Sample* row, double weight)
    {
        for (int32_t x = 0; x < m_width; ++x)
            m_sums[x] += weight * row[x];
    }

    const int32_t m_width;
    const ScaleAxis& m_columns;
    const PixScaleWeight* m_columnWeights;
    const CPixelBuffer& m_source;
    int32_t m_plane = 0;
    std::vector<double> m_sums;
    std::vector<Sample> m_rowSpace;
    const Sample* m_heldRows[2];
    int32_t m_heldNumbers[2];
};

}  // namespace

template <class Sample>
void ResampleBuffer(const CPixelBuffer& destination, const CPixelBuffer& source, const ScaleAxis& columns,
                    const ScaleAxis& rows)
{
    Resampler<Sample>(destination, source, columns, rows);
}

template void ResampleBuffer<uint8_t>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                      const ScaleAxis&);
template void ResampleBuffer<uint16_t>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                       const ScaleAxis&);
template void ResampleBuffer<float>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                    const ScaleAxis&);

}  // namespace Velmar
