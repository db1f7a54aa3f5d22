#pragma once
// A bitmap of the system, as patterns of brushes and pens hold it. Copies have a bitmap of their own.

#include "drawing/port/gdi_object.h"

namespace Velmar {

class CBitmapHandle {
public:
    CBitmapHandle() = default;
    CBitmapHandle(const CBitmapHandle& other);
    CBitmapHandle(CBitmapHandle&&) = default;
    CBitmapHandle& operator=(const CBitmapHandle& other);
    CBitmapHandle& operator=(CBitmapHandle&&) = default;

    HBITMAP Get() const { return m_bitmap.get(); }
    explicit operator bool() const { return m_bitmap != nullptr; }
    SIZE GetSize() const;  // 0 x 0 without a bitmap
    void Reset() { m_bitmap = nullptr; }

private:
    CGdiBitmap m_bitmap;
};

}  // namespace Velmar
