#pragma once
// A pane with a frame of the theme around its content: group boxes, wells, etched lines. On each side the
// frame takes as much room as its style needs, or more when the frame size says so; then it runs along the
// middle of that band.

#include "windows/pane/pane.h"

namespace Velmar {

class CFramePane : public CPane {
public:
    // Of GetInteriorRect. Any other one is the content.
    enum Part : uint32_t { kTopBand = 1, kLeftBand = 2, kBottomBand = 3, kRightBand = 4 };

    // The size has a width for each side.
    CFramePane(CView& enclosingView, const ViewPlacement& placement, uint32_t frameStyle = 0,
               const CRectD& frameSize = {});

    uint32_t GetFrameStyle() const { return m_frameStyle; }
    const CRectD& GetFrameSize() const { return m_frameSize; }
    void SetFrameSize(const CRectD& size);
    // How wide the band on each side is. Layouts leave that much room.
    static CRectD GetFrameThickness(uint32_t frameStyle, const CRectD& frameSize);
    CRectD GetContentInsets() const { return GetFrameThickness(m_frameStyle, m_frameSize); }

    CRectD GetInteriorRect(uint32_t part) const override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    void Draw(const CViewRegion& request) override;
    // What lies inside the frame, and under one that doesn't cover all of its band.
    virtual void DrawFrameBackground(const CViewRegion& request) { DrawEnclosingBackground(request); }

private:
    uint32_t m_frameStyle;
    CRectD m_frameSize;
};

}  // namespace Velmar
