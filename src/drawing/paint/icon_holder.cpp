#include "drawing/paint/icon_holder.h"

#include "drawing/paint/bitmap_handle.h"

namespace Velmar {

CPointI CIconHolder::GetSize() const
{
    ICONINFO info{};
    if (!m_icon || !GetIconInfo(m_icon.get(), &info))
        return {};
    const CGdiBitmap colour(info.hbmColor);
    const CGdiBitmap mask(info.hbmMask);
    if (colour)
        return GetBitmapSize(colour.get());
    // Without colours, the mask has two halves, one above the other.
    const CPointI size = GetBitmapSize(mask.get());
    return {size.x, size.y / 2};
}

}  // namespace Velmar
