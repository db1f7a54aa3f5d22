/*
 * Keeps pixels in memory that GDI can draw on and that code can also read and write directly. The
 * pixmap owns a DIB section and uses its address; the image keeps that bitmap selected in a memory
 * device context of its own. A change of size replaces the bitmap, so the image swaps it in the
 * context, too.
 */
#include "drawing/port/image_port.h"

#include "foundation/error/exception.h"

namespace Velmar {

CDisplayPixmap::CDisplayPixmap(const ImageColours& colours, int32_t width, int32_t height)
    : CBasicPixmap(colours.bits, width, height, 1, sizeof(DWORD))
    , m_isGrey(colours.isGrey)
{
    MakeBitmap();
}

void CDisplayPixmap::SetSize(int32_t width, int32_t height)
{
    if (width == GetWidth() && height == GetHeight())
        return;
    CBasicPixmap::SetSize(width, height);
    MakeBitmap();
}

void CDisplayPixmap::MakeBitmap()
{
    constexpr LONG kPixelsPerMetre = 2835;  // 72 per inch
    struct {
        BITMAPINFOHEADER header;
        RGBQUAD colours[256];
    } info{};
    info.header.biSize = sizeof info.header;
    // A DIB section needs at least one pixel each way, so a width or height of 0 is raised to 1.
    info.header.biWidth = std::max(GetWidth(), 1);
    info.header.biHeight = -std::max(GetHeight(), 1);  // from the top down
    info.header.biPlanes = 1;
    info.header.biBitCount = static_cast<WORD>(GetDepth());
    info.header.biCompression = BI_RGB;
    info.header.biXPelsPerMeter = info.header.biYPelsPerMeter = kPixelsPerMetre;
    // With 4 bits last is 15, and number 1 becomes 255 - (255 + 7) / 15 = 238. The last colour
    // stays zero, which is black.
    const int last = GetDepth() <= 8 && m_isGrey ? (1 << GetDepth()) - 1 : 0;
    for (int i = 0; i < last; ++i) {
        const auto grey = static_cast<BYTE>(255 - (255 * i + last / 2) / last);
        info.colours[i] = {grey, grey, grey, 0};
    }
    void* bits = nullptr;
    m_bitmap.reset(CreateDIBSection(nullptr, reinterpret_cast<const BITMAPINFO*>(&info), DIB_RGB_COLORS,
                                    &bits, nullptr, 0));
    m_bits = static_cast<uint8_t*>(bits);
    if (!m_bitmap) {
        CBasicPixmap::SetSize(0, 0);  // never larger than its memory
        OSThrow(ERROR_OUTOFMEMORY);
    }
}

CImage::CImage(const ImageColours& colours, int32_t width, int32_t height)
    : m_pixmap(colours, width, height)
    , m_dc(CreateCompatibleDC(nullptr))
{
    OSThrowFalse(m_dc != nullptr, ERROR_OUTOFMEMORY);
    m_initialBitmap = SelectObject(m_dc, m_pixmap.GetBitmap());
}

CImage::~CImage()
{
    SelectObject(m_dc, m_initialBitmap);
    DeleteDC(m_dc);
}

CRectD CImage::GetContentBounds() const
{
    return {0, 0, static_cast<double>(m_pixmap.GetWidth()), static_cast<double>(m_pixmap.GetHeight())};
}

void CImage::SetOrigin(const CPointD& origin)
{
    CSystemPort::SetOrigin(origin);
    m_pixmap.SetOrigin(IntPointFromPoint(origin));
}

CBasicPixmap& CImage::GetPixmap()
{
    // GDI may hold drawing calls back in a batch, and their pixels would be missing from the
    // memory. After more drawing, call this again before reading.
    GdiFlush();
    return m_pixmap;
}

void CImage::SetSize(int32_t width, int32_t height)
{
    // The old bitmap cannot be deleted while it is selected.
    SelectObject(m_dc, m_initialBitmap);
    m_pixmap.SetSize(width, height);
    SelectObject(m_dc, m_pixmap.GetBitmap());
}

}  // namespace Velmar
