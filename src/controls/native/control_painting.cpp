/*
 * Draws a window's client area into an image and copies it to the device context in one step; with
 * an empty client area, draw isn't called at all.
 */
#include "controls/native/control_painting.h"

#include "drawing/port/image_port.h"
#include "drawing/scale/temporary_matrix.h"

namespace Velmar {

void PaintWindowBuffered(HWND window, HDC dc, float scale,
                         const std::function<void(CSystemPort& port, const CRectD& rect)>& draw)
{
    RECT client;
    if (!GetClientRect(window, &client) || client.right <= 0 || client.bottom <= 0)
        return;
    CImage image(ImageColours::Display, client.right, client.bottom);
    {
        // The scaling must end before BitBlt, whose coordinates are device pixels. A client 300
        // pixels wide at scale 1.5 is 200 units wide for draw.
        const stSetTemporaryGDIMatrix matrix(image.GetDC(), scale);
        draw(image, {0, 0, client.right / scale, client.bottom / scale});
    }
    BitBlt(dc, 0, 0, client.right, client.bottom, image.GetDC(), 0, 0, SRCCOPY);
}

}  // namespace Velmar
