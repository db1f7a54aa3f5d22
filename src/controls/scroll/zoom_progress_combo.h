#pragma once

#include "controls/scroll/zoom_panel.h"

namespace Velmar {

class CSystemProgress;

// A zoom panel and beside it the progress of what is being computed.
class CZoomProgressCombo : public CPane {
public:
    CZoomProgressCombo(CView& enclosingView, const ViewPlacement& placement, bool inScrollGap = false);

    CZoomPanel& GetZoomPanel() const { return *m_zoomPanel; }
    CSystemProgress& GetProgress() const { return *m_progress; }

    // How much wider it is than its zoom panel.
    static void SetDefaultWidth(double width) { s_defaultWidth = width; }
    static CPointD GetDefaultSize(bool inScrollGap);

    CPointD GetMinimumSize() const override { return GetDefaultSize(m_isInScrollGap); }
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    void Draw(const CViewRegion& request) override;

private:
    static double s_defaultWidth;

    bool m_isInScrollGap;
    CZoomPanel* m_zoomPanel;  // both are subviews
    CSystemProgress* m_progress;
};

}  // namespace Velmar
