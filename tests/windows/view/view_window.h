/*
 * Gives view tests a root view that is shown, enabled and active from the start, with nothing
 * pending, and lets them read the pixels its views have drawn. Views find the image through GetDC
 * and the native window through GetHWND. The printing functions make failed comparisons readable.
 */
#pragma once
// A window to put views into: a hidden native one with nothing but a client area. What its views draw goes
// into an image.

#include "drawing/port/image_port.h"
#include "drawing/scale/temporary_matrix.h"
#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/view/context.h"

#include <ostream>

namespace Velmar {

// Googletest finds these by the namespace of the argument, so they have to stay in the one of the
// types.
inline void PrintTo(const CRectD& rect, std::ostream* out)
{
    *out << "(" << rect.left << ", " << rect.top << ", " << rect.right << ", " << rect.bottom << ")";
}

inline void PrintTo(const CPointD& point, std::ostream* out)
{
    *out << "(" << point.x << ", " << point.y << ")";
}

inline void PrintTo(const CBRVRegion& region, std::ostream* out)
{
    // Prints the enclosing rectangle alone: two regions of different shape can look the same in a
    // failure.
    PrintTo(region.GetBounds(), out);
}

class CViewWindow : public CContext {
public:
    explicit CViewWindow(double width = 200, double height = 100, double scale = 1)
        : CContext(nullptr, {.frame = {0, 0, width, height}, .options = kView_Target})
        , m_window(CreateWindowExW(0, L"STATIC", nullptr, WS_POPUP, 0, 0, width, height, nullptr, nullptr,
                                   nullptr, nullptr))
        , m_image(ImageColours::Display, width, height)
        , m_scale(m_image.GetDC(), scale)
    {
        // There is no parent to pass these states on, and without them no view inside would count
        // as visible or enabled.
        SetShownInParent(true);
        SetEnabledInParent(true);
        Activate();
        // Building the window leaves areas pending, which would otherwise show up in the checks of
        // a test.
        DrawRegion(CBRVRegion(GetBounds()), true);
    }
    ~CViewWindow() override { DestroyWindow(m_window); }

    HWND GetHWND() const override { return m_window; }
    HDC GetDC() const override { return m_image.GetDC(); }

    // As 0x00RRGGBB.
    uint32_t GetColour(int32_t x, int32_t y)
    {
        // The top byte is no part of the colour and must not influence comparisons.
        return *m_image.GetPixmap().GetPixelBuffer(x, y).GetRow<uint32_t>(0, 0) & 0xFFFFFF;
    }

    // Row by row from the top, so that equal vectors mean equal images.
    std::vector<uint32_t> GetColours()
    {
        std::vector<uint32_t> colours;
        const CPointI size = m_image.GetPixmap().GetSize();
        for (int32_t y = 0; y < size.y; ++y) {
            for (int32_t x = 0; x < size.x; ++x)
                colours.push_back(GetColour(x, y));
        }
        return colours;
    }

private:
    HWND m_window;
    CImage m_image;
    // Has to stay below the image: it is set up on the device context of the image and has to be
    // undone while that still exists.
    stSetTemporaryGDIMatrix m_scale;
};

inline CBRVRegion Area(const CRectD& rect)
{
    return CBRVRegion(rect);
}

}  // namespace Velmar
