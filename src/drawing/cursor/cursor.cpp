/*
 * Builds system pointers from pictures and shows them. A custom pointer keeps its picture and
 * makes a handle only when it is set, then uses that handle again until the screen's scale is
 * another one. The framework's own pointers are made on first request and stay in a map. The wait
 * pointer has no handle of its own: it counts frames and sets one of eight entries of that map.
 */
#include "drawing/cursor/cursor.h"

#include "drawing/port/gdi_object.h"
#include "drawing/scale/scale_factor.h"
#include "foundation/memory/memory.h"
#include "foundation/run/thread_variable.h"
#include "imaging/kernels/convert.h"
#include "imaging/scale/pixmap_scaler.h"

#include <map>

namespace Velmar {

namespace {

// From this scale on, the pictures of double resolution serve.
constexpr double kDoubleScale = 1.49;

CThreadVariable<std::map<Pointer, CIconCursor>> s_iconCursors;
CThreadVariable<CWaitCursor> s_waitCursor;

CGdiBitmap MakeColourBitmap(const CMemoryPixmap& pixels)
{
    BITMAPV5HEADER header{};
    header.bV5Size = sizeof header;
    header.bV5Width = pixels.GetWidth();
    header.bV5Height = -pixels.GetHeight();  // from the top down
    header.bV5Planes = 1;
    header.bV5BitCount = 32;
    header.bV5Compression = BI_BITFIELDS;
    header.bV5RedMask = 0xFF0000;
    header.bV5GreenMask = 0xFF00;
    header.bV5BlueMask = 0xFF;
    header.bV5AlphaMask = 0xFF000000;
    void* bits = nullptr;
    CGdiBitmap bitmap(CreateDIBSection(nullptr, reinterpret_cast<const BITMAPINFO*>(&header), DIB_RGB_COLORS,
                                       &bits, nullptr, 0));
    // If the section can't be made, bits stays null and nothing is copied. The empty bitmap then
    // makes MakeHandle give up.
    if (bitmap)
        MoveBytes(pixels.GetBaseAddress(), bits, pixels.GetPlaneBytes());
    return bitmap;
}

// One bit a pixel, set where the screen shows through. The system goes by it when it finds no alpha anywhere:
// a pointer that can't be seen would be a black square without it.
CGdiBitmap MakeMaskBitmap(const CMemoryPixmap& pixels)
{
    const int32_t width = pixels.GetWidth();
    const int32_t height = pixels.GetHeight();
    // CreateBitmap expects rows that fill whole 16-bit words: 16 pixels take 2 bytes, 17 take 4.
    const size_t rowBytes = (width + 15) / 16 * 2;
    std::vector<uint8_t> mask(rowBytes * height);
    for (int32_t y = 0; y < height; ++y) {
        const auto* row = pixels.GetWholePixelBuffer().GetRow<uint32_t>(0, y);
        for (int32_t x = 0; x < width; ++x) {
            // Only an alpha of zero counts as see-through; the faintest other value doesn't. The
            // highest bit is the leftmost pixel, so x = 10 sets 0x20 in the row's second byte.
            if (row[x] >> 24 == 0)
                mask[y * rowBytes + x / 8] |= 0x80 >> x % 8;
        }
    }
    return CGdiBitmap(CreateBitmap(width, height, 1, 1, mask.data()));
}

CCursorHandle MakeHandle(const CPixmap& pixmap, const CPointI& hotSpot)
{
    CMemoryPixmap pixels(32, pixmap.GetWidth(), pixmap.GetHeight(), 1);
    PixConvertToBGRA(pixels, pixmap);
    const CGdiBitmap colour = MakeColourBitmap(pixels);
    const CGdiBitmap mask = MakeMaskBitmap(pixels);
    if (!colour || !mask)
        return nullptr;
    // fIcon stays zero, which makes this a pointer and not an icon, so that the hot spot counts.
    // The system copies both bitmaps, so they may go when this returns.
    ICONINFO info{};
    info.xHotspot = hotSpot.x;
    info.yHotspot = hotSpot.y;
    info.hbmMask = mask.get();
    info.hbmColor = colour.get();
    return CCursorHandle(CreateIconIndirect(&info));
}

// Pointers grow in whole steps: between them they would blur.
CCursorHandle MakeHandle(const CPicture& picture, const CPointI& hotSpot, double scale)
{
    const CPointI size = picture.GetSize();
    if (!picture.GetPixmap(CPicture::kNormal) || size.x < 1 || size.y < 1)
        return nullptr;
    if (scale <= kDoubleScale)
        return MakeHandle(*picture.GetPixmap(CPicture::kNormal), hotSpot);

    // Above kDoubleScale this is at least 2: a scale of 1.5 or 2.25 gives 2, and 2.5 gives 3. The
    // hot spot grows by the same factor, or it would slip off the picture's tip.
    const auto factor = static_cast<int32_t>(std::floor(scale + 0.51));
    const CPointI scaledHotSpot{hotSpot.x * factor, hotSpot.y * factor};
    const CPixmap& pixmap = *picture.GetPixmap(CPicture::kDouble);
    // The double image serves as it is when it has just the size needed. A picture of 16 by 16 at
    // factor 3 needs 48 by 48, so its image of 32 by 32 is scaled.
    if (pixmap.GetWidth() == size.x * factor && pixmap.GetHeight() == size.y * factor)
        return MakeHandle(pixmap, scaledHotSpot);
    CMemoryPixmap scaled(8, size.x * factor, size.y * factor, pixmap.GetPlaneCount());
    PixScalePixmap(scaled, pixmap, kSample_UInt8);
    return MakeHandle(scaled, scaledHotSpot);
}

}  // namespace

void CursorHandleDeleter::operator()(HCURSOR cursor) const
{
    // The system doesn't destroy the pointer that it shows.
    if (GetCursor() == cursor)
        SetCursor(LoadCursorW(nullptr, IDC_ARROW));
    DestroyCursor(cursor);
}

void CCustomCursor::SetPicture(std::unique_ptr<CMemoryPixmap> pixmap, const CPointI& hotSpot)
{
    SetPicturePair(std::move(pixmap), nullptr, hotSpot);
}

// Replaces the whole object, so the old handle goes with the old picture and the next Set makes a
// new one. If the old pointer is on the screen, its deleter puts the arrow there.
void CCustomCursor::SetPicturePair(std::unique_ptr<CMemoryPixmap> normal, std::unique_ptr<CMemoryPixmap> high,
                                   const CPointI& hotSpot)
{
    *this = CCustomCursor(CPicture(std::move(normal), std::move(high)), hotSpot);
}

void CCustomCursor::Set()
{
    const double scale = VelmarSDKWrapper::Get().GetScreenScaleFactor();
    // The scale is read at each call, because a handle fits only the scale it was made for.
    if (m_handle && IsWithinTolerance(scale, m_scale, 5e-5)) {
        SetCursor(m_handle.get());
        return;
    }
    // The old handle may be on the screen, so it goes after the new one has come.
    CCursorHandle handle = MakeHandle(m_picture, m_hotSpot, scale);
    // Handle and scale stay as they were, and so does the pointer on the screen. The next call at
    // this scale tries again.
    if (!handle)
        return;
    SetCursor(handle.get());
    // This destroys the former handle. The deleter no longer finds it on the screen, so the arrow
    // doesn't flash up in between.
    m_handle = std::move(handle);
    m_scale = scale;
}

// The picture is made once here and passed on, since the private constructor takes both the image
// and the hot spot from it.
CIconCursor::CIconCursor(Pointer pointer)
    : CIconCursor(CPicture(pointer))
{
}

CIconCursor& CIconCursor::Get(Pointer pointer)
{
    // A pointer is built only when its number isn't in the map yet. Entries of a map don't move,
    // so references stay good while others are added.
    return s_iconCursors->try_emplace(pointer, pointer).first->second;
}

void CWaitCursor::ShowFrame(int frame)
{
    // The count starts at 7, so the first Set shows frame 8 % 8 = 0. After a Reset, which shows
    // frame 0 itself, the next Set shows frame 1.
    m_frame = frame % kFrameCount;
    // The eight pictures have consecutive numbers: frame 3 is 26041.
    CIconCursor::Get(static_cast<Pointer>(kPointer_Busy + m_frame)).Set();
}

CWaitCursor& GetWaitCursor()
{
    return *s_waitCursor;
}

}  // namespace Velmar
