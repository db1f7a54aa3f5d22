/*
 * Measures system bitmaps and copies them for handles that each own theirs.
 */
#include "drawing/paint/bitmap_handle.h"

#include "foundation/error/exception.h"

namespace Velmar {

CPointI GetBitmapSize(HBITMAP bitmap)
{
    BITMAP description{};
    GetObjectW(bitmap, sizeof description, &description);
    return {description.bmWidth, description.bmHeight};
}

CBitmapHandle::CBitmapHandle(const CBitmapHandle& other)
{
    if (!other)
        return;
    // Zeros keep the original's size. A failed copy throws, so no copy is silently empty.
    m_bitmap.reset(static_cast<HBITMAP>(CopyImage(other.Get(), IMAGE_BITMAP, 0, 0, 0)));
    OSThrowLastNull(m_bitmap.get());
}

}  // namespace Velmar
