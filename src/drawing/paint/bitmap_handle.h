#pragma once
// A bitmap of the system, as patterns of brushes and pens hold it. Copies have a bitmap of their own.

#include "drawing/port/gdi_object.h"
#include "foundation/math/geometry.h"

namespace Velmar {

CPointI GetBitmapSize(HBITMAP bitmap);  // zeros for null

class CBitmapHandle {
public:
    CBitmapHandle() = default;
    explicit CBitmapHandle(CGdiBitmap bitmap)
        : m_bitmap(std::move(bitmap))
    {
    }
    CBitmapHandle(const CBitmapHandle& other);
    CBitmapHandle(CBitmapHandle&&) = default;
    CBitmapHandle& operator=(const CBitmapHandle& other) { return *this = CBitmapHandle(other); }
    CBitmapHandle& operator=(CBitmapHandle&&) = default;

    HBITMAP Get() const { return m_bitmap.get(); }
    explicit operator bool() const { return m_bitmap != nullptr; }
    void Reset() { m_bitmap = nullptr; }

    // Copies look alike, but only the same bitmap is equal.
    friend bool operator==(const CBitmapHandle& a, const CBitmapHandle& b) { return a.Get() == b.Get(); }

private:
    CGdiBitmap m_bitmap;
};

}  // namespace Velmar
