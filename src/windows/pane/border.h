#pragma once
// What may be drawn around a pane, such as the ring of the one that has the keys. Regions are in the pane's
// coordinates.

#include "drawing/port/system_port.h"

namespace Velmar {

class CPane;

class CBorder {
public:
    virtual ~CBorder() = default;

    virtual CBRVRegion GetOuterRegion(const CRectD& bounds) const = 0;
    virtual CBRVRegion GetInteriorRegion(const CRectD& bounds) const = 0;
    virtual CBRVRegion GetFrameRegion(const CRectD& bounds) const = 0;
    virtual void Draw(const CViewRegion& request) = 0;

    void SetPane(CPane* pane) { m_pane = pane; }

protected:
    CPane* m_pane = nullptr;
};

// A frame of the theme, which lies outside the pane's bounds.
class CFrameBorder : public CBorder {
public:
    explicit CFrameBorder(uint32_t frameStyle)  // of the frame styles of layout texts
        : m_frameStyle(frameStyle)
    {
    }

    CBRVRegion GetOuterRegion(const CRectD& bounds) const override;
    CBRVRegion GetInteriorRegion(const CRectD& bounds) const override;
    CBRVRegion GetFrameRegion(const CRectD& bounds) const override;
    void Draw(const CViewRegion& request) override;

private:
    uint32_t m_frameStyle;
};

}  // namespace Velmar
