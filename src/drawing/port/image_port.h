#pragma once
// Images to draw into off the screen: one can use all operations of a port on them and also read and write
// their pixels. Their units are pixels until somebody scales the device context.

#include "drawing/port/system_port.h"
#include "imaging/pixmap/pixmap.h"

namespace Velmar {

enum class ImageColours {
    Display,  // 32 bits a pixel: blue, green, red, alpha
    Grey,     // 8 bits a pixel, from 0 for white to 255 for black
};

// Pixels in one plane that the system can draw on, too.
class CDisplayPixmap : public CBasicPixmap {
public:
    CDisplayPixmap(ImageColours colours, int32_t width, int32_t height);

    uint8_t* GetBaseAddress() const override { return m_bits; }
    void SetSize(int32_t width, int32_t height) override;
    HBITMAP GetBitmap() const { return m_bitmap.get(); }  // another one after each change of size

private:
    void MakeBitmap();

    CGdiBitmap m_bitmap;
    uint8_t* m_bits = nullptr;
};

class CImage : public CSystemPort {
public:
    CImage(ImageColours colours, int32_t width, int32_t height);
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
