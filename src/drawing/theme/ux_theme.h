#pragma once
// A part of a native control in the look of the system's visual style, for those that the framework draws
// itself. Without visual styles nothing is drawn.

#include "drawing/paint/colour.h"
#include "foundation/base/platform.h"

#include <uxtheme.h>

#include <memory>

namespace Velmar {

class CUxTheme {
public:
    CUxTheme(HWND window, const wchar_t* classList)
        : m_theme(OpenThemeData(window, classList))
    {
    }

    // The one that the window itself has open, if any.
    static CUxTheme ForWindow(HWND window) { return CUxTheme(GetWindowTheme(window)); }

    bool IsThemed() const { return m_theme != nullptr; }

    // Parts and states are those of the system's class. The rectangle is in device pixels.
    void DrawBackground(HDC dc, int part, int state, const RECT& rect) const
    {
        if (m_theme)
            DrawThemeBackground(m_theme.get(), dc, part, state, &rect, nullptr);
    }

    // Opaque; black where the theme has none.
    uint32_t GetColor(int part, int state, int property) const
    {
        COLORREF colour = 0;
        const bool isRead =
            m_theme && SUCCEEDED(GetThemeColor(m_theme.get(), part, state, property, &colour));
        return ColorRefToArgb(isRead ? colour : 0);
    }

private:
    explicit CUxTheme(HTHEME borrowed)
        : m_theme(borrowed, {.isBorrowed = true})
    {
    }

    struct Closer {
        void operator()(void* theme) const
        {
            if (!isBorrowed)
                CloseThemeData(theme);
        }
        bool isBorrowed;
    };

    std::unique_ptr<void, Closer> m_theme;
};

}  // namespace Velmar
