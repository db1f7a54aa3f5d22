#pragma once
// A port whose pixels a test can read.

#include "drawing/port/system_port.h"
#include "drawing/scale/temporary_matrix.h"

#include <ostream>
#include <string>

namespace Velmar {

class MemoryPort : public CSystemPort {
public:
    static constexpr int kSize = 64;  // pixels, across and down

    explicit MemoryPort(double scale = 1);
    ~MemoryPort() override;

    HDC GetDC() const override { return m_dc; }
    CRectD GetContentBounds() const override { return {0, 0, kSize / m_scale, kSize / m_scale}; }
    CRectD GetBounds() const override;

    uint32_t GetPixel(int x, int y) const;  // 0x00RRGGBB
    void Clear();                           // all white

    // A rectangle of the picture: "#" for black, "." for white, "?" for everything else, rows end with "|".
    std::string Show(int left, int top, int right, int bottom) const;
    // The smallest rectangle around all that isn't white; zeros when nothing is.
    CRectI GetInk() const;

private:
    HDC m_dc;
    uint32_t* m_pixels = nullptr;
    CGdiBitmap m_bitmap;
    HGDIOBJ m_formerBitmap;
    double m_scale;
};

inline void PrintTo(const CRectI& rect, std::ostream* out)
{
    *out << rect.left << ", " << rect.top << ", " << rect.right << ", " << rect.bottom;
}

}  // namespace Velmar
