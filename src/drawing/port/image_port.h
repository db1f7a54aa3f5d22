#pragma once
// Images to draw into off the screen: one can use all operations of a port on them and also read and write
// their pixels. Their units are pixels until somebody scales the device context.

#include "drawing/port/system_port.h"
#include "imaging/pixmap/pixmap.h"

namespace Velmar {

struct ImageColours {
    int32_t bits;  // a pixel: 1, 4, 8, 16, 24 or 32
    // Pixels of up to 8 bits are numbers of colours: these go from white at 0 to black. Otherwise all are
    // black until SetDIBColorTable gives them others.
    bool isGrey = false;

    static const ImageColours Display;  // blue, green, red, alpha
    static const ImageColours Grey;
};
inline constexpr ImageColours ImageColours::Display = {32};
inline constexpr ImageColours ImageColours::Grey = {8, true};

// Pixels in one plane that the system can draw on, too.
class CDisplayPixmap : public CBasicPixmap {
public:
    CDisplayPixmap(const ImageColours& colours, int32_t width, int32_t height);

    uint8_t* GetBaseAddress() const override { return m_bits; }
    void SetSize(int32_t width, int32_t height) override;
    HBITMAP GetBitmap() const { return m_bitmap.get(); }  // another one after each change of size

private:
    void MakeBitmap();

    const bool m_isGrey;
    CGdiBitmap m_bitmap;
    uint8_t* m_bits = nullptr;
};

class CImage : public CSystemPort {
public:
    CImage(const ImageColours& colours, int32_t width, int32_t height);
    ~CImage() override;

    HDC GetDC() const override { return m_dc; }
    CRectD GetContentBounds() const override;
    CRectD GetBounds() const override { return ToDoubleRect(m_pixmap.GetBounds()); }
    void SetOrigin(const CPointD& origin) override;  // moves the pixmap's along

    // With everything that has been drawn so far.
    CBasicPixmap& GetPixmap();
    void SetSize(int32_t width, int32_t height);  // another size loses the pixels

private:
    CDisplayPixmap m_pixmap;
    HDC m_dc;
    HGDIOBJ m_initialBitmap;
};

}  // namespace Velmar
