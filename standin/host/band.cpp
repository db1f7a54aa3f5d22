/*
 * Copies pixels between the buffer that a format record describes and the host's picture, in
 * either direction. A Band takes the record's layout when it is made, but holds only pointers to
 * the samples and the plane map, which must outlive it. CopyTo and FillFrom take the same path: an
 * empty band succeeds at once, Check refuses a bad layout before a pixel is touched, and OrderIn
 * chooses between copying whole pixels and going plane by plane. ForRows then hands out the rows.
 */
#include "standin/host/band.h"

#include "standin/host/host.h"
#include "standin/host/strips.h"

#include <algorithm>
#include <cstring>

namespace StandIn {

namespace {

constexpr uint8_t kWhite8 = 255;

// A set bit is black.
void UnpackBits(const char* bits, uint8_t* samples, int32_t first, int32_t end)
{
    // Bits are counted from the band's left edge, not the picture's, and the highest bit comes
    // first. The column 10 places in is in byte 1, shifted down by 5.
    for (int32_t column = first; column < end; ++column, ++samples) {
        const int32_t at = column - first;
        *samples = bits[at / 8] >> (7 - at % 8) & 1 ? 0 : kWhite8;
    }
}

void PackBits(const uint8_t* samples, char* bits, int32_t count)
{
    // The loop only sets bits, so old ones must go first. Ten columns take (10 + 7) / 8 = 2 bytes,
    // and the six bits left over stay 0.
    std::memset(bits, 0, (count + 7) / 8);
    for (int32_t at = 0; at < count; ++at)
        bits[at / 8] = static_cast<char>(bits[at / 8] | (samples[at] < 128) << (7 - at % 8));
}

// The steps are in bytes and may be such that a sample isn't aligned for its type, which memcpy
// allows.
template <typename Sample>
void CopySamples(const char* from, int64_t fromStep, char* to, int64_t toStep, int32_t count)
{
    for (int32_t i = 0; i < count; ++i)
        std::memcpy(to + i * toStep, from + i * fromStep, sizeof(Sample));
}

void CopySamples(int32_t bytes, const char* from, int64_t fromStep, char* to, int64_t toStep, int32_t count)
{
    if (bytes == 1)
        CopySamples<uint8_t>(from, fromStep, to, toStep, count);
    else if (bytes == 2)
        CopySamples<uint16_t>(from, fromStep, to, toStep, count);
    else
        CopySamples<uint32_t>(from, fromStep, to, toStep, count);
}

// Red and blue change places.
template <int32_t planes>
void CopyReversed(const char* from, char* to, int32_t count)
{
    // The two rows must not overlap: to[0] is written before from[0] is read.
    for (int32_t i = 0; i < count; ++i, from += planes, to += planes) {
        to[0] = from[2];
        to[1] = from[1];
        to[2] = from[0];
        if constexpr (planes == 4)
            to[3] = from[3];
    }
}

}  // namespace

// The record has the area in two forms, and the flag tells which one counts.
Band::Band(const FormatRecord& record)
    : data(record.data)
    , area(record.pluginUses32BitCoordinates
               ? record.rect32
               : Rect32{record.rect.top, record.rect.left, record.rect.bottom, record.rect.right})
    , firstPlane(record.loPlane)
    , lastPlane(record.hiPlane)
    , depth(record.depth)
    , columnBytes(record.columnBytes)
    , rowBytes(record.rowBytes)
    , planeBytes(record.planeBytes)
    , planeMap(record.planeMap)
{
}

bool Band::IsEmpty() const
{
    return !data || area.top >= area.bottom || area.left >= area.right;
}

ResultCode Band::Check(const Picture& picture) const
{
    const auto refuse = [](const char* fault) {
        TheHost().calls.Blame(fault);
        return kFormatBadParameters;
    };
    // Only the outer edges need a test, since the callers have already dealt with empty areas.
    if (area.top < 0 || area.left < 0 || area.bottom > picture.height || area.right > picture.width)
        return refuse("advanceState: the area reaches beyond the picture");
    // This must precede the loop, which uses the plane numbers as indices into the map. The bound
    // of 16 also keeps OrderIn within kSame.
    if (firstPlane < 0 || lastPlane < firstPlane || lastPlane >= 16)
        return refuse("advanceState: there are no such planes");
    for (int32_t plane = firstPlane; plane <= lastPlane; ++plane) {
        if (planeMap[plane] < 0 || planeMap[plane] >= picture.planes)
            return refuse("advanceState: the plane map names a plane that there isn't");
    }
    // One-bit data is unpacked to whole samples, so its depth can't equal the picture's; it needs
    // a picture of one plane instead.
    if (depth == 1 ? picture.planes != 1 : depth != picture.depth)
        return refuse("advanceState: the depth has changed");
    if (!LiesInItsBuffer())
        return refuse("advanceState: the area reaches beyond its buffer");
    return kNoError;
}

// A format may also use memory of its own, of which the host doesn't know the size.
bool Band::LiesInItsBuffer() const
{
    const HostBuffer* buffer = TheHost().memory.FindBuffer(data);
    if (!buffer)
        return true;
    // Finds the offset of the last byte touched. For 100 x 50 pixels of interleaved 8-bit RGB,
    // with steps of 3, 300 and 1, that is 49 * 300 + 99 * 3 + 2 = 14999, which just fits into
    // 15000 bytes. The sum is the furthest byte only if no step is negative.
    const int64_t rows = int64_t{area.bottom} - area.top - 1;
    const int64_t columns = int64_t{area.right} - area.left - 1;
    const int64_t lastPixel = depth == 1 ? columns / 8 : columns * columnBytes + depth / 8 - 1;
    const int64_t last = rows * rowBytes + lastPixel + (lastPlane - firstPlane) * planeBytes;
    return rowBytes >= 0 && columnBytes >= 0 && planeBytes >= 0 &&
           last < static_cast<int64_t>(buffer->block.Size());
}

// Whether the pixels stand as in the picture, perhaps with red and blue exchanged. Those are copied quickest.
Band::Order Band::OrderIn(const Picture& picture) const
{
    // This is the number of planes only when firstPlane is 0, which the next condition demands.
    // The step between planes has no meaning for a single plane and isn't compared then.
    const int32_t planes = lastPlane + 1;
    const int32_t sampleBytes = picture.depth / 8;
    if (depth == 1 || firstPlane != 0 || planes != picture.planes || columnBytes != planes * sampleBytes ||
        (planes > 1 && planeBytes != sampleBytes))
        return Order::Other;
    static constexpr int16_t kSame[16] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    static constexpr int16_t kReversed[] = {2, 1, 0, 3};
    if (std::equal(planeMap, planeMap + planes, kSame))
        return Order::Same;
    // Limiting this to three or four planes also keeps the comparison within the four entries of
    // kReversed.
    const bool hasColors = sampleBytes == 1 && (planes == 3 || planes == 4);
    return hasColors && std::equal(planeMap, planeMap + planes, kReversed) ? Order::Reversed : Order::Other;
}

void Band::CopyRow(Order order, const char* from, char* to) const
{
    const int32_t columns = area.right - area.left;
    // In this order columnBytes spans a whole pixel without gaps, so a row is one block. Reversed
    // occurs only with one-byte samples, so there columnBytes equals the number of planes.
    if (order == Order::Same)
        std::memcpy(to, from, columns * columnBytes);
    else if (columnBytes == 3)
        CopyReversed<3>(from, to, columns);
    else
        CopyReversed<4>(from, to, columns);
}

template <typename Work>
void Band::ForRows(const Picture& picture, const Work& work) const
{
    // Work gets the picture's row numbers, while the strips count from 0 at the area's top. Rows
    // may be handled in several strips, so work must not rely on an earlier row.
    const int32_t rows = area.bottom - area.top;
    int64_t bytes = static_cast<int64_t>(picture.PixelBytes()) * (area.right - area.left) * rows;
    if (OrderIn(picture) != Order::Other)
        bytes /= 8;  // so quick that a band isn't worth waking others for
    InStrips(rows, bytes, [&](int32_t first, int32_t end) {
        for (int32_t row = area.top + first; row < area.top + end; ++row)
            work(row);
    });
}

ResultCode Band::CopyTo(Picture& picture) const
{
    if (IsEmpty())
        return kNoError;
    if (const ResultCode error = Check(picture))
        return error;
    const auto pixelBytes = static_cast<int64_t>(picture.PixelBytes());
    const int32_t sampleBytes = picture.depth / 8;
    const Order order = OrderIn(picture);
    ForRows(picture, [&](int32_t row) {
        char* to = picture.Row<char>(row) + area.left * pixelBytes;
        if (order != Order::Other) {
            CopyRow(order, Row(row), to);
            return;
        }
        if (depth == 1) {
            UnpackBits(Row(row), reinterpret_cast<uint8_t*>(to), area.left, area.right);
            return;
        }
        // A plane's place in the buffer counts from firstPlane, but its place in the picture comes
        // from the map. If 16-bit green is sent alone as plane 1 and mapped to 1, it is read at
        // offset 0 and written at offset 2 of each pixel. Planes outside the range keep their
        // samples.
        for (int32_t plane = firstPlane; plane <= lastPlane; ++plane)
            CopySamples(sampleBytes, Row(row) + (plane - firstPlane) * planeBytes, columnBytes,
                        to + planeMap[plane] * sampleBytes, pixelBytes, area.right - area.left);
    });
    return kNoError;
}

// The mirror of CopyTo: the same checks and offsets, with source and destination exchanged.
ResultCode Band::FillFrom(const Picture& picture) const
{
    if (IsEmpty())
        return kNoError;
    if (const ResultCode error = Check(picture))
        return error;
    const auto pixelBytes = static_cast<int64_t>(picture.PixelBytes());
    const int32_t sampleBytes = picture.depth / 8;
    const Order order = OrderIn(picture);
    ForRows(picture, [&](int32_t row) {
        const char* from = picture.Row<char>(row) + area.left * pixelBytes;
        if (order != Order::Other) {
            CopyRow(order, from, Row(row));
            return;
        }
        if (depth == 1) {
            PackBits(reinterpret_cast<const uint8_t*>(from), Row(row), area.right - area.left);
            return;
        }
        for (int32_t plane = firstPlane; plane <= lastPlane; ++plane)
            CopySamples(sampleBytes, from + planeMap[plane] * sampleBytes, pixelBytes,
                        Row(row) + (plane - firstPlane) * planeBytes, columnBytes, area.right - area.left);
    });
    return kNoError;
}

}  // namespace StandIn
