#pragma once

#include "imaging/picture/state_icon.h"
#include "windows/pane/frame_pane.h"

namespace Velmar {

// An icon in the middle of a frame, to look at only.
class CStaticImage : public CFramePane {
public:
    CStaticImage(CView& enclosingView, const ViewPlacement& placement, const CStateIcon& icon,
                 uint32_t frameStyle = 0, const CRectD& frameSize = {});

    void SetIcon(const CStateIcon& icon);

    CPointD GetMinimumSize() const override;
    bool ScalesIconsWithFont() const override { return true; }

protected:
    void DrawFrameBackground(const CViewRegion& request) override;

private:
    CStateIcon m_icon;
};

}  // namespace Velmar
