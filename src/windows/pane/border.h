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

}  // namespace Velmar
