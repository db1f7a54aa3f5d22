#pragma once
// The root of a window's views: the one that has a port of its own. It knows what waits to be drawn and runs
// the drawing passes, one at a time in the whole process.

#include "drawing/port/screen_port.h"
#include "windows/view/view.h"

namespace Velmar {

class CContext : public CView, public CWindowPort {
public:
    ~CContext() override;

    // The view's, not the port's.
    using CView::ClipToBounds;
    using CView::GetBounds;
    using CView::GetFont;
    using CView::GetScaleFactor;
    using CView::GetVisibleRegion;

    CPointD GetOriginInPort() const override { return GetOriginInParent(); }
    CBRVRegion GetBoundsRegion() const override;
    CRectD GetParentLayoutRect() const override;
    void DrawBoundsNow() override;
    void Refresh(bool now = true) override;

    // Regions here are in port coordinates.
    virtual CBRVRegion GetPendingUpdateRegion() const;  // empty while the window isn't visible
    virtual void InvalidateUpdateRegion(const CBRVRegion& region);
    virtual void ValidateUpdateRegion(const CBRVRegion& region);
    // Draws what is pending of the region, or only takes it for drawn.
    void DrawRegion(const CBRVRegion& region, bool validateOnly = false);

    void SetCapture();
    void ReleaseCapture();

protected:
    CContext(CMessenger* supervisor, const ViewPlacement& placement);

    void ResetView() override;

    CBRVRegion m_pendingRegion;
};

}  // namespace Velmar
