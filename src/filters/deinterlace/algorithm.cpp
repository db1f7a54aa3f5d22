#include "filters/common/samples.h"
#include "filters/deinterlace/globals.h"

#include <algorithm>

namespace Project {

namespace {

template <typename Sample>
Sample Average(Sample a, Sample b)
{
    if constexpr (std::is_floating_point_v<Sample>)
        return (a + b) * 0.5f;
    else
        return static_cast<Sample>((a + b + 1) >> 1);
}

// Between b and c on a curve through all four.
template <typename Sample>
Sample Interpolate(Sample a, Sample b, Sample c, Sample d)
{
    if constexpr (std::is_floating_point_v<Sample>)
        return (b + c) * 0.5f;
    else
        return static_cast<Sample>(
            std::clamp<int32_t>(((b + c) * 6 - a - d + 5) / 10, 0, kFullScale<Sample>));
}

template <typename Sample>
class Deinterlacer {
public:
    Deinterlacer(const DeinterlaceSteps& steps, const DeinterlaceBand& band)
        : m_steps(steps)
        , m_band(band)
    {
    }

    void Run(int32_t step) const
    {
        const int32_t row = m_steps.FirstRow(step);
        if (m_steps.parameters.create == kCreate_ByDuplication)
            Duplicate(row);
        else if (step > 0)
            InterpolateNext(row);
        else
            InterpolateFirst();
    }

private:
    bool KeepsOddRows() const { return m_steps.parameters.eliminate == kEliminate_OddLines; }
    // Where the frame ends, the last row takes the place of those that are missing.
    int32_t RowOr(int32_t row, int32_t other) const { return row < m_steps.height ? row : other; }

    const Sample* Source(int32_t row) const { return m_band.source.Row<Sample>(row - m_band.firstRow); }
    Sample* Destination(int32_t row) const { return m_band.destination.Row<Sample>(row - m_band.firstRow); }

    void Copy(int32_t from, int32_t to) const { std::copy_n(Source(from), m_band.samples, Destination(to)); }

    void Duplicate(int32_t row) const
    {
        const int32_t next = RowOr(row + 1, row);
        const int32_t kept = KeepsOddRows() ? next : row;
        Copy(kept, row);
        Copy(kept, next);
    }

    void AverageRows(int32_t above, int32_t below, int32_t to) const
    {
        std::transform(Source(above), Source(above) + m_band.samples, Source(below), Destination(to),
                       Average<Sample>);
    }

    // There is nothing above the first rows to take a curve from.
    void InterpolateFirst() const
    {
        const int32_t second = RowOr(1, 0);
        const int32_t third = RowOr(2, second);
        if (KeepsOddRows()) {
            Copy(second, 0);
            Copy(second, second);
            AverageRows(second, RowOr(3, third), third);
            return;
        }
        Copy(0, 0);
        AverageRows(0, third, second);
        InterpolateNext(0);
    }

    // From a kept row: the next one stays, and the one after that is new. Where that is missing, the kept row
    // gets its value.
    void InterpolateNext(int32_t row) const
    {
        const int32_t next = RowOr(row + 2, RowOr(row + 1, row));
        const int32_t third = RowOr(row + 4, next);
        const int32_t fourth = RowOr(row + 6, third);
        Copy(next, next);
        const Sample* const rows[] = {Source(row), Source(next), Source(third), Source(fourth)};
        Sample* samples = Destination(RowOr(row + 3, next));
        for (int32_t i = 0; i < m_band.samples; ++i)
            samples[i] = Interpolate(rows[0][i], rows[1][i], rows[2][i], rows[3][i]);
    }

    const DeinterlaceSteps& m_steps;
    const DeinterlaceBand& m_band;
};

}  // namespace

int32_t DeinterlaceSteps::Count() const
{
    if (parameters.create == kCreate_ByDuplication)
        return (height + 1) / 2;
    return std::max((height - (parameters.eliminate == kEliminate_EvenLines)) / 2, 1);
}

int32_t DeinterlaceSteps::FirstRow(int32_t step) const
{
    const bool startsOnOddRow =
        parameters.create == kCreate_ByInterpolation && parameters.eliminate == kEliminate_OddLines;
    return std::max(2 * step - startsOnOddRow, 0);
}

int32_t DeinterlaceSteps::EndRow(int32_t step) const
{
    const int32_t rows = parameters.create == kCreate_ByDuplication ? 2 : 7;
    return std::min(FirstRow(step) + rows, height);
}

void DeinterlaceProcess(const DeinterlaceSteps& steps, int32_t firstStep, int32_t endStep,
                        const DeinterlaceBand& band)
{
    WithSampleType(band.depth, [&]<typename Sample>(Sample) {
        const Deinterlacer<Sample> deinterlacer(steps, band);
        for (int32_t step = firstStep; step < endStep; ++step)
            deinterlacer.Run(step);
    });
}

}  // namespace Project
