#pragma once
// For native controls that paint themselves.

#include "foundation/base/platform.h"
#include "foundation/math/geometry.h"

#include <functional>

namespace Velmar {

class CSystemPort;

// The system's request to paint a window, which ends in every case.
class CPaintRequest {
public:
    explicit CPaintRequest(HWND window)
        : m_window(window)
        , m_dc(BeginPaint(window, &m_paint))
    {
    }
    ~CPaintRequest() { EndPaint(m_window, &m_paint); }
    CPaintRequest(const CPaintRequest&) = delete;
    CPaintRequest& operator=(const CPaintRequest&) = delete;

    HDC GetDC() const { return m_dc; }

private:
    HWND m_window;
    PAINTSTRUCT m_paint;
    HDC m_dc;
};

// Paints the whole window off the screen, so that nothing flickers, and copies it there. The rectangle is all
// of it, in interface units from (0, 0).
void PaintWindowBuffered(HWND window, HDC dc, float scale,
                         const std::function<void(CSystemPort& port, const CRectD& rect)>& draw);

}  // namespace Velmar
