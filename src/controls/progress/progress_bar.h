#pragma once
// Shows how much of a work is done.

#include "drawing/paint/moving_stripes.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CProgressBar : public CPane {
public:
    // One that hides when complete lets what lies under it show through then.
    CProgressBar(CView& enclosingView, const ViewPlacement& placement, bool hidesWhenComplete = false);

    // From 0 to 1. Less than 0 stands for work of unknown length: stripes, which move when this is called
    // again and again.
    void SetValue(double value);
    double GetValue() const { return m_value; }

protected:
    void Draw(const CViewRegion& request) override;
    virtual CRectD GetBarRect() const { return GetBounds(); }
    virtual CBrush GetRestBrush() const;  // of what isn't done yet

private:
    bool IsHidden(double value) const { return m_hidesWhenComplete && value >= 1; }
    void DrawBar(CSystemPort& port) const;

    double m_value = 0;
    bool m_hidesWhenComplete;
    CMovingStripes m_stripes;
};

// The usual one, with a frame.
class CSystemProgress : public CProgressBar {
public:
    static constexpr CPointD kDefaultSize = {100, 14};

    using CProgressBar::CProgressBar;

    CPointD GetMinimumSize() const override { return {16, kDefaultSize.y}; }
    CPointD GetPreferredSize() const override { return kDefaultSize; }

protected:
    void Draw(const CViewRegion& request) override;
    CRectD GetBarRect() const override;
    CBrush GetRestBrush() const override { return GetBackgroundBrush(); }
};

}  // namespace Velmar
