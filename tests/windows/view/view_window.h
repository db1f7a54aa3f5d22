#pragma once
// A window to put views into: a hidden native one with nothing but a client area.

#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/view/context.h"

#include <ostream>

namespace Velmar {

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
    PrintTo(region.GetBounds(), out);
}

class CViewWindow : public CContext {
public:
    explicit CViewWindow(double width = 200, double height = 100)
        : CContext(nullptr, {.frame = {0, 0, width, height}, .options = kView_Target})
        , m_window(CreateWindowExW(0, L"STATIC", nullptr, WS_POPUP, 0, 0, width, height, nullptr, nullptr,
                                   nullptr, nullptr))
        , m_dc(::GetDC(m_window))
    {
        SetShownInParent(true);
        SetEnabledInParent(true);
        Activate();
        DrawRegion(CBRVRegion(GetBounds()), true);
    }
    ~CViewWindow() override
    {
        ReleaseDC(m_window, m_dc);
        DestroyWindow(m_window);
    }

    HWND GetHWND() const override { return m_window; }
    HDC GetDC() const override { return m_dc; }

private:
    HWND m_window;
    HDC m_dc;
};

inline CBRVRegion Area(const CRectD& rect)
{
    return CBRVRegion(rect);
}

}  // namespace Velmar
