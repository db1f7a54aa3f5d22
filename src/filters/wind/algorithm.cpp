#include "filters/wind/globals.h"

#include <algorithm>
#include <numeric>

namespace Project {

namespace {

constexpr int32_t kLongestBlast = 10;
constexpr int32_t kWidestRow = 32767;

// A row with the brightness of its pixels, which is the sum of their bytes. Each operation is one streak.
template <int32_t kPlanes>  // 0: any number
class Streaks {
public:
    explicit Streaks(const WindRow& row)
        : m_pixels(row.pixels)
        , m_last(row.width - 1)
        , m_anyPlanes(row.planes)
    {
        for (int32_t column = 0; column <= m_last; ++column)
            Measure(column);
    }

    void WindLeft(int32_t column)
    {
        for (; column > 0 && m_brightness[column] < m_brightness[column + 1]; --column)
            Mix(column, column + 1);
    }

    void WindRight(int32_t column)
    {
        for (; column < m_last && m_brightness[column] > m_brightness[column + 1]; ++column)
            Mix(column + 1, column);
    }

    void BlastLeft(int32_t column)
    {
        const int32_t end = std::max(column - kLongestBlast, -1);
        for (; column > end && m_brightness[column + 1] > m_brightness[column]; --column)
            Copy(column, column + 1);
    }

    void BlastRight(int32_t column)
    {
        const int32_t end = std::min(column + 1 + kLongestBlast, m_last);
        for (++column; column < end && m_brightness[column] > m_brightness[column + 1]; ++column)
            Copy(column + 1, column);
    }

    // The pixel changes places with its neighbours until one is darker.
    void StaggerLeft(int32_t column)
    {
        int32_t end = column + 1;
        while (end + kBlock <= m_last + 1 && !HasDarker(end, m_brightness[column]))
            end += kBlock;
        while (end <= m_last && m_brightness[end] >= m_brightness[column])
            ++end;
        Move(column, end - 1);
    }

    void StaggerRight(int32_t column)
    {
        const int32_t from = column + 1;
        int32_t to = from;
        while (to - kBlock >= 1 && !HasDarker(to - kBlock, m_brightness[from]))
            to -= kBlock;
        while (to > 1 && m_brightness[to - 1] >= m_brightness[from])
            --to;
        Move(from, to);
    }

private:
    int32_t Planes() const { return kPlanes ? kPlanes : m_anyPlanes; }
    uint8_t* Pixel(int32_t column) const { return m_pixels + column * Planes(); }

    void Measure(int32_t column)
    {
        const uint8_t* pixel = Pixel(column);
        m_brightness[column] = static_cast<int16_t>(std::accumulate(pixel, pixel + Planes(), 0));
    }

    void Mix(int32_t column, int32_t neighbour)
    {
        uint8_t* pixel = Pixel(column);
        const uint8_t* other = Pixel(neighbour);
        for (int32_t plane = 0; plane < Planes(); ++plane)
            pixel[plane] = static_cast<uint8_t>((pixel[plane] + other[plane]) >> 1);
        Measure(column);
    }

    void Copy(int32_t column, int32_t neighbour)
    {
        std::copy_n(Pixel(neighbour), Planes(), Pixel(column));
        m_brightness[column] = m_brightness[neighbour];
    }

    // The way through a plain area is long, so it is searched in blocks.
    static constexpr int32_t kBlock = 64;
    bool HasDarker(int32_t column, int16_t brightness) const
    {
        int16_t count = 0;
        for (int32_t i = 0; i < kBlock; ++i)
            count += m_brightness[column + i] < brightness;
        return count > 0;
    }

    // Those in between make room.
    void Move(int32_t from, int32_t to)
    {
        if (from == to)
            return;
        uint8_t pixel[kWindMostPlanes];
        std::copy_n(Pixel(from), Planes(), pixel);
        const int16_t brightness = m_brightness[from];
        if (from < to) {
            std::copy(Pixel(from + 1), Pixel(to + 1), Pixel(from));
            std::copy(m_brightness + from + 1, m_brightness + to + 1, m_brightness + from);
        } else {
            std::copy_backward(Pixel(to), Pixel(from), Pixel(from + 1));
            std::copy_backward(m_brightness + to, m_brightness + from, m_brightness + from + 1);
        }
        std::copy_n(pixel, Planes(), Pixel(to));
        m_brightness[to] = brightness;
    }

    uint8_t* m_pixels;
    int32_t m_last;
    int32_t m_anyPlanes;
    int16_t m_brightness[kWidestRow];
};

template <int32_t kPlanes>
void BlowRow(const WindRow& row, WindMethod method, WindDirection direction, const uint16_t* columns,
             uint16_t firstEntry)
{
    using S = Streaks<kPlanes>;
    S streaks(row);
    const auto blow = [&](const auto& streak) {
        uint16_t entry = firstEntry;
        for (int32_t count = row.width; count > 0; --count) {
            const int32_t column = columns[entry++];
            if (column < row.width - 1)  // the last one has no neighbour
                streak(column);
        }
    };
    const bool isLeft = direction == kWind_Left;
    if (method == kWind_Wind && isLeft)
        blow([&](int32_t column) { streaks.WindLeft(column); });
    else if (method == kWind_Wind)
        blow([&](int32_t column) { streaks.WindRight(column); });
    else if (method == kWind_Blast && isLeft)
        blow([&](int32_t column) { streaks.BlastLeft(column); });
    else if (method == kWind_Blast)
        blow([&](int32_t column) { streaks.BlastRight(column); });
    else if (isLeft)
        blow([&](int32_t column) { streaks.StaggerLeft(column); });
    else
        blow([&](int32_t column) { streaks.StaggerRight(column); });
}

}  // namespace

void WindBlowRow(const WindRow& row, WindMethod method, WindDirection direction, const uint16_t* columns,
                 uint16_t firstEntry)
{
    // Nothing blows in a row of one colour, and much of many pictures is plain.
    if (std::equal(row.pixels + row.planes, row.pixels + row.width * row.planes, row.pixels))
        return;
    switch (row.planes) {
    case 1:
        return BlowRow<1>(row, method, direction, columns, firstEntry);
    case 3:
        return BlowRow<3>(row, method, direction, columns, firstEntry);
    case 4:
        return BlowRow<4>(row, method, direction, columns, firstEntry);
    default:
        return BlowRow<0>(row, method, direction, columns, firstEntry);
    }
}

}  // namespace Project
