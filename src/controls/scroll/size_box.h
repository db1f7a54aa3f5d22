#pragma once

#include "windows/pane/pane.h"

namespace Velmar {

// The grip in the corner of a window, at which it is resized. Between two scroll bars it may only fill the
// corner.
class CSizeBox : public CPane {
public:
    static constexpr double kSide = 16;

    CSizeBox(CView& enclosingView, const ViewPlacement& placement, bool isFiller = false);

    CPointD GetMinimumSize() const override { return {kSide, kSide}; }
    CBRVRegion GetPaneRegion() const override { return GetShapeRegion(); }
    CBRVRegion GetShapeRegion() const override;

protected:
    void Draw(const CViewRegion& request) override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;

private:
    bool CanResize() const;

    bool m_isFiller;
};

}  // namespace Velmar
