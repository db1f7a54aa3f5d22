/*
 * Works out how an image's planes, rows and samples lie in memory, and keeps the block of a memory
 * image large enough for them. CBasicPixmap derives row bytes from depth, width and alignment, and
 * from these the address of any rectangle. CMemoryPixmap adds the block: each change of size first
 * sets the measures and then fits the memory to them.
 */
#include "imaging/pixmap/pixmap.h"

#include "foundation/error/exception.h"
#include "imaging/kernels/copy.h"

#include <limits>

namespace Velmar {

namespace {

int32_t GetAlignedRowBytes(int32_t depth, int32_t width, int32_t alignment)
{
    // Rounds up twice, first to whole bytes and then to the alignment: 5 samples of 8 bits take 5
    // bytes, and 8 with an alignment of 4. The sums are 64-bit so that an excessive width is
    // noticed below instead of overflowing.
    const int64_t bytes = (static_cast<int64_t>(depth) * width + 7) / 8;
    const int64_t aligned = (bytes + alignment - 1) / alignment * alignment;
    OSThrowFalse(aligned <= std::numeric_limits<int32_t>::max(), ERROR_OUTOFMEMORY);
    return static_cast<int32_t>(aligned);
}

}  // namespace

void CPixmap::SetOrigin(int32_t x, int32_t y)
{
    m_left = x;
    m_top = y;
}

void CPixmap::SetBounds(const CRectI& bounds)
{
    // The size goes first because it may throw; the origin then stays as it was.
    SetSize(RectWidth(bounds), RectHeight(bounds));
    SetOrigin(bounds.left, bounds.top);
}

void CPixmap::Reset()
{
    SetSize(0, 0);
    SetOrigin(0, 0);
}

void CPixmap::Clear()
{
    PixFillPixmap(*this, nullptr);
}

CBasicPixmap::CBasicPixmap(int32_t depth, int32_t width, int32_t height, int32_t planeCount,
                           int32_t alignment)
    : CPixmap(depth, planeCount)
    , m_alignment(alignment)
{
    // Sets the measures only. A derived class isn't constructed yet, so it has to get its memory
    // in its own constructor.
    CBasicPixmap::SetSize(width, height);
}

void CBasicPixmap::SetSize(int32_t width, int32_t height)
{
    width = std::max(width, 0);
    // Computed before the other members change, so a width that is too large throws with the old
    // measures intact.
    m_rowBytes = GetAlignedRowBytes(m_depth, width, m_alignment);
    m_width = m_tileWidth = width;
    m_height = m_tileHeight = std::max(height, 0);
}

CPixelBuffer CBasicPixmap::GetPixelBuffer(int32_t x, int32_t y, int32_t width, int32_t height,
                                          PlaneRange planes) const
{
    planes = planes.CutTo(m_planeCount);
    if (planes.count == 0)
        return {};
    // Splits the column into whole bytes and a rest of bits: x = 3 at 32 bits is bit 96, hence
    // byte 12 and bit 0.
    const int64_t bit = static_cast<int64_t>(x) * m_depth;
    const int64_t offset = static_cast<int64_t>(y) * m_rowBytes + (bit >> 3);
    CPixelBuffer buffer{
        .planePtrs = {},
        .bitOffset = static_cast<int32_t>(bit & 7),
        .left = m_left + x,
        .top = m_top + y,
        .width = width > 0 ? width : m_width - x,
        .height = height > 0 ? height : m_height - y,
        .firstPlane = planes.first,
        .rowBytes = m_rowBytes,
        .pixelBits = m_depth,
    };
    // Planes follow each other without a gap, so plane n starts n times GetPlaneBytes after the
    // base.
    for (int32_t i = 0; i < planes.count; ++i)
        buffer.planePtrs.push_back(GetBaseAddress() + (planes.first + i) * GetPlaneBytes() + offset);
    return buffer;
}

CPixelBuffer CBasicPixmap::GetClippedPixelBuffer(const CRectI& rect, PlaneRange planes) const
{
    const CRectI part = IntersectRects(rect, GetBounds());
    // Must return here, because GetPixelBuffer takes a width or height of zero as reaching to the
    // edge.
    if (IsEmptyRect(part))
        return {};
    return GetPixelBuffer(part.left - m_left, part.top - m_top, RectWidth(part), RectHeight(part), planes);
}

// The whole plane is a single tile, so column and row make no difference.
CTileLock CBasicPixmap::LockTile(int32_t, int32_t, int32_t plane) const
{
    return CTileLock(GetBaseAddress() + plane * GetPlaneBytes());
}

CMemoryPixmap::CMemoryPixmap(int32_t depth, int32_t width, int32_t height, int32_t planeCount,
                             int32_t alignment, uint32_t blockQuantum)
    : CBasicPixmap(depth, width, height, planeCount, alignment)
    , m_pixels(0, blockQuantum)
    , m_blockQuantum(blockQuantum)
{
    // The base constructor has set the measures by now, and the block exists to be sized.
    EnsureBlockSize();
}

CMemoryPixmap::CMemoryPixmap(const CRectI& bounds, int32_t depth, int32_t planeCount, int32_t alignment,
                             uint32_t blockQuantum)
    : CMemoryPixmap(depth, RectWidth(bounds), RectHeight(bounds), planeCount, alignment, blockQuantum)
{
    SetOrigin(bounds.left, bounds.top);
}

// Takes over the measures, origin and alignment along with the pixels. They follow the pixels, so
// they are still the old ones if copying the block throws.
CMemoryPixmap& CMemoryPixmap::operator=(const CMemoryPixmap& other)
{
    m_pixels = other.m_pixels;
    CBasicPixmap::operator=(other);
    return *this;
}

void CMemoryPixmap::SetSize(int32_t width, int32_t height)
{
    // The same size keeps the contents, and the memory isn't touched.
    if (width == m_width && height == m_height)
        return;
    CBasicPixmap::SetSize(width, height);
    try {
        EnsureBlockSize();
    } catch (...) {
        CBasicPixmap::SetSize(0, 0);  // never larger than its memory
        throw;
    }
}

void CMemoryPixmap::Reset()
{
    // Ends in this class's SetSize with zeros. With a quantum that keeps the block, hence the Free
    // below.
    CPixmap::Reset();
    m_pixels.Free();
}

void CMemoryPixmap::EnsureBlockSize()
{
    // A negative plane count needs no memory, just as PlaneRange::CutTo finds no planes in it.
    const uint64_t bytes = static_cast<uint64_t>(GetPlaneBytes()) * std::max(m_planeCount, 0);
    // Without a quantum the block is fitted at every call, also to a smaller size. With one, a
    // block of 4096 bytes stays when 1000 are needed.
    if (m_blockQuantum == 0 || bytes > m_pixels.GetSize())
        m_pixels.SetSize(CBlock::RoundUp(bytes, m_blockQuantum), false);
}

}  // namespace Velmar
