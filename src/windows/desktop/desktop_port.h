#pragma once

#include "drawing/port/screen_port.h"

namespace Velmar {

// Draws on the screen itself, over all windows: the outline of what is dragged. It also measures texts where
// there is no window. At first it is clipped to the work areas.
class CDesktopPort : public CScreenPort {
public:
    CDesktopPort();  // all monitors
    explicit CDesktopPort(const CRectD& bounds);

    HDC GetDC() const override { return m_dc.get(); }
    CRectD GetContentBounds() const override;
    CRectD GetBounds() const override;
    CPointD GetScreenPosition() const override { return {m_bounds.left, m_bounds.top}; }

    // Local coordinates are those of the screen until the origin is set.
    CPointD GetOrigin() const override;
    void SetOrigin(const CPointD& origin) override;

private:
    CGdiDeviceContext m_dc;
    CRectD m_bounds;
};

}  // namespace Velmar
