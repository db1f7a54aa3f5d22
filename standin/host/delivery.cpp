/*
 * Copies a rectangle of some planes of a picture into a block of its own, and later back. Fill
 * checks the request, makes the block and keeps the request with the row and column steps; FillRow
 * and WriteBack work from these, so WriteBack does nothing before a Fill that succeeded. Both
 * directions go through InStrips, which is handed work that can be done in separate ranges of
 * rows.
 */
#include "standin/host/delivery.h"

#include "standin/host/strips.h"

#include <cstring>

namespace StandIn {

namespace {

// The rate has 16 bits of fraction. The shift rounds down below zero too: at half rate, position
// -1 gives -1 and not 0, so it still counts as outside the picture.
int32_t Scale(int32_t position, Fixed rate)
{
    return static_cast<int32_t>(int64_t{position} * rate >> 16);
}

// Rounds up, so that a last, partly covered pixel counts: 5 pixels at a rate of 2 give 3, the last
// of which Scale puts at 4. The rate must be above zero.
int32_t Reduce(int32_t size, Fixed rate)
{
    return static_cast<int32_t>(((int64_t{size} << 16) + rate - 1) / rate);
}

void CopyPixels(const uint8_t* from, size_t fromStep, char* to, size_t bytes, int32_t count)
{
    // When the pixel holds just the wanted planes, the run has no gaps and one copy does.
    if (fromStep == bytes) {
        std::memcpy(to, from, bytes * count);
        return;
    }
    for (int32_t i = 0; i < count; ++i)
        std::memcpy(to + i * bytes, from + i * fromStep, bytes);
}

bool IsInside(const Picture& picture, const Request& request)
{
    const Rect32& rect = request.rect;
    return rect.top >= 0 && rect.left >= 0 && rect.bottom <= Reduce(picture.height, request.rate) &&
           rect.right <= Reduce(picture.width, request.rate);
}

}  // namespace

bool IsEmpty(const Rect32& rect)
{
    return rect.top >= rect.bottom || rect.left >= rect.right;
}

// The padding counts as well, since what lies outside the picture depends on it.
bool Request::operator==(const Request& other) const
{
    return std::memcmp(&rect, &other.rect, sizeof(rect)) == 0 && firstPlane == other.firstPlane &&
           lastPlane == other.lastPlane && rate == other.rate && padding == other.padding;
}

ResultCode Delivery::Fill(const Picture& picture, const Request& request)
{
    // Comes before the checks, so that a refused or empty request leaves no data of the previous
    // one.
    Clear();
    if (IsEmpty(request.rect))
        return kNoError;
    const bool hasPlanes =
        request.firstPlane >= 0 && request.Planes() > 0 && request.lastPlane < picture.planes;
    // The rate has to be checked before IsInside, which divides by it.
    if (request.rate <= 0 || !hasPlanes)
        return kFilterBadParameters;
    const bool isInside = IsInside(picture, request);
    if (!isInside && request.padding < kPadding_None)
        return kFilterBadParameters;
    const int32_t rows = request.rect.bottom - request.rect.top;
    const int64_t columns = int64_t{request.rect.right} - request.rect.left;
    const int32_t columnBytes = request.Planes() * picture.depth / 8;
    // Rows lie a pixel apart, as in a host that lends a part of a larger buffer.
    const int64_t rowBytes = (columns + 1) * columnBytes;
    // The last row goes without its gap, so the block ends with the last pixel. Ten columns of 3
    // bytes give rows of 33 bytes, and four of them take 132 - 3 = 129.
    GuardedBlock block(rowBytes * rows - columnBytes);
    if (!block.Data() || rowBytes > INT32_MAX)
        return kOutOfMemory;
    // Has to come before the rows are filled: FillRow skips pixels outside the picture unless the
    // edge is repeated, and those keep what is put here.
    if (!isInside)
        block.Poison();
    // The members must be set before the strips start, because FillRow reads them.
    m_block = std::move(block);
    m_request = request;
    m_rowBytes = static_cast<int32_t>(rowBytes);
    m_columnBytes = columnBytes;
    InStrips(rows, rowBytes * rows, [&](int32_t first, int32_t end) {
        for (int32_t row = first; row < end; ++row)
            FillRow(picture, row, m_block.Data() + row * rowBytes);
    });
    return kNoError;
}

bool Delivery::IsWorthKeepingFor(const Request& request) const
{
    constexpr size_t kLarge = 8 << 20;
    return m_block.Size() >= kLarge && request == m_request;
}

void Delivery::FillRow(const Picture& picture, int32_t row, char* pixel) const
{
    const Rect32& rect = m_request.rect;
    const bool repeatsEdge = m_request.padding == kPadding_RepeatEdge;
    const int32_t sourceRow = Scale(rect.top + row, m_request.rate);
    if (!repeatsEdge && (sourceRow < 0 || sourceRow >= picture.height))
        return;
    const size_t step = picture.PixelBytes();
    // Only a repeated edge gets here with a row outside, and the clamp then takes the nearest row.
    const uint8_t* source = picture.Row(std::clamp(sourceRow, 0, picture.height - 1)) +
                            static_cast<size_t>(m_request.firstPlane) * picture.depth / 8;
    const auto copyOne = [&](int32_t column) {
        const int32_t sourceColumn = Scale(column, m_request.rate);
        const int32_t inside = std::clamp(sourceColumn, 0, picture.width - 1);
        if (repeatsEdge || inside == sourceColumn)
            std::memcpy(pixel + int64_t{column - rect.left} * m_columnBytes, source + inside * step,
                        m_columnBytes);
    };
    if (m_request.rate != kFixedOne) {
        for (int32_t column = rect.left; column < rect.right; ++column)
            copyOne(column);
        return;
    }
    // At full rate the part within the picture is copied as one run, and only the margins pixel by
    // pixel. For a width of 100 and columns -5 to 110, left is 0 and right is 100. For columns 120
    // to 130 both are 120, so the run is empty and the last loop does it all.
    const int32_t left = std::clamp(0, rect.left, rect.right);
    const int32_t right = std::clamp(picture.width, left, rect.right);
    for (int32_t column = rect.left; column < left; ++column)
        copyOne(column);
    CopyPixels(source + left * step, step, pixel + int64_t{left - rect.left} * m_columnBytes, m_columnBytes,
               right - left);
    for (int32_t column = right; column < rect.right; ++column)
        copyOne(column);
}

void Delivery::WriteBack(Picture& picture, const Rect32& area) const
{
    // A reduced buffer is a preview, which the picture never sees.
    if (!m_block.Data() || m_request.rate != kFixedOne)
        return;
    const Rect32& rect = m_request.rect;
    // What is written lies in the request, the area and the picture at once, so padding doesn't
    // reach the picture.
    const int32_t top = std::max({rect.top, area.top, 0});
    const int32_t left = std::max({rect.left, area.left, 0});
    const int32_t bottom = std::min({rect.bottom, area.bottom, picture.height});
    const int32_t right = std::min({rect.right, area.right, picture.width});
    if (top >= bottom || left >= right)
        return;
    const size_t step = picture.PixelBytes();
    const size_t firstByte = static_cast<size_t>(m_request.firstPlane) * picture.depth / 8;
    const size_t bytes = m_columnBytes;
    const auto writeRow = [&](int32_t row) {
        const char* from = m_block.Data() + int64_t{row - rect.top} * m_rowBytes + (left - rect.left) * bytes;
        uint8_t* to = picture.Row(row) + left * step + firstByte;
        if (step == bytes) {
            std::memcpy(to, from, bytes * (right - left));
            return;
        }
        // Copies pixel by pixel, so that the planes between, which weren't asked for, keep their
        // values.
        for (int32_t column = left; column < right; ++column, from += bytes, to += step)
            std::memcpy(to, from, bytes);
    };
    const int64_t effort = int64_t{right - left} * m_columnBytes * (bottom - top);
    InStrips(bottom - top, effort, [&](int32_t first, int32_t end) {
        for (int32_t row = first; row < end; ++row)
            writeRow(top + row);
    });
}

}  // namespace StandIn
