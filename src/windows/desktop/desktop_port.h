#pragma once

#include "drawing/port/screen_port.h"

namespace Velmar {

// Draws on the screen itself, over all windows: the outline of what is dragged. It also measures texts where
// there is no window. Port coordinates count from the corner of the area that it covers.
class CDesktopPort : public CScreenPort {
public:
    CDesktopPort();  // all monitors
    explicit CDesktopPort(const CRectD& bounds);

    HDC GetDC() const override { return m_dc.get(); }
    CRectD GetContentBounds() const override;
    CRectD GetBounds() const override;
    CPointD GetScreenPosition() const override { return {m_bounds.left, m_bounds.top}; }

    // The origin is a point of the screen, and the clip region is the screen's own.
    CPointD GetOrigin() const override;
    void SetOrigin(const CPointD& origin) override;
    CBRVRegion GetClipRegion() const override;
    void SetClipRegion(const CBRVRegion& region) override;

private:
    struct DCDeleter {
        void operator()(HDC dc) const { DeleteDC(dc); }
    };

    CPointD GetLocalOffset() const;

    std::unique_ptr<std::remove_pointer_t<HDC>, DCDeleter> m_dc;
    CRectD m_bounds;
};

}  // namespace Velmar
