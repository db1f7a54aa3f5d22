#pragma once
// Lies on one side of a frame pane and holds the title of the group there. It makes the pane's band on that
// side as wide as itself, so that the frame runs through its middle; behind the title the frame is left out.

#include "controls/text/static_text.h"

namespace Velmar {

class CFrameInsert : public CPane, public CTitleGround {
public:
    enum class Side { Left, Top, Right, Bottom };

    CFrameInsert(CView& enclosingView, const ViewPlacement& placement, Side side);

    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    void Draw(const CViewRegion& request) override;

private:
    void ReserveParentFrame(Side side);
    CBRVRegion GetTitleRegion() const;
};

}  // namespace Velmar
