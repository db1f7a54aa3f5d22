#pragma once
// A pane whose content may be larger than itself. The wheel scrolls it, and so do the keys and the bars of
// the scroller around it.

#include "windows/pane/pane.h"

namespace Velmar {

class CScroller;

class CScrollPane : public CPane {
public:
    // The nearest scroller around the pane drives it from then on.
    CScrollPane(CView& enclosingView, const ViewPlacement& placement);

    CScroller* FindScroller() const;  // null when there is none around the pane
    void AttachToScroller();

    // How far one step scrolls along each axis, and where the Home and End keys go.
    struct Steps {
        CPointD line;
        CPointD page;
    };
    virtual Steps GetScrollSteps() const;
    virtual CPointD GetHomePosition() const { return {}; }
    virtual CPointD GetEndPosition() const { return GetScrollRange(); }

    void SetContentRectAt(const CRectD& rect, const CPointD& point, double anchorX, double anchorY,
                          bool invalidate) override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    void ScrollChanged(const CPointD& delta) override;
    bool WheelHook(const CEventRecord& event, int32_t axis, int32_t amount) override;
    // May change how far the wheel is about to scroll along each axis, and which axes it scrolls: both, when
    // the wheel's axes are joined.
    virtual void AdjustWheelScroll(CPointD& /*distance*/, int32_t& /*axes*/, const CEventRecord&) {}
    void Draw(const CViewRegion& request) override;
    void DrawContentArea(const CViewRegion& request) override { CScrollPane::Draw(request); }
    void DrawFrameArea(const CViewRegion& request) override { CScrollPane::Draw(request); }
};

}  // namespace Velmar
