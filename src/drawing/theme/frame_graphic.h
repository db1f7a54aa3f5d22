#pragma once
// The frames that may be drawn around something. A frame lies inside its rectangle and takes some room on
// each side, which is not always painted to the last pixel: see NeedsBackground.

#include "drawing/port/system_port.h"

#include <optional>

namespace Velmar {

// The values that layout texts give as "frame_style". Others draw nothing and take no room.
enum FrameStyle : uint32_t {
    kFrameEmpty = 0,
    kFramePrimaryGroup = 1,
    kFrameSecondaryGroup = 2,
    kFrameSolidDark = 3,
    kFrameSolidGray = 4,
    kFrameSolidLight = 5,
    kFrameActiveBorder = 6,
    kFrameDimBorder = 7,
    kFrameOut3D = 8,
    kFrameIn3D = 9,
    kFrameScrollerWell = 10,
    kFrameEtched = 11,
    kFrameTargetRing = 12,
    kFramePlacard = 13,
    kDividerLeft = 50,
    kDividerTop = 51,
    kDividerRight = 52,
    kDividerBottom = 53,
    kDividerLeftRight = 54,
    kDividerTopBottom = 55,
    kDividerLeftUIB = 60,  // in a grey of their own
    kDividerTopUIB = 61,
    kDividerRightUIB = 62,
    kDividerBottomUIB = 63,
};

class CFrameGraphic : public CGraphic {
public:
    CFrameGraphic(const CRectD& rect, uint32_t style)
        : m_rect(rect)
        , m_style(style)
    {
    }

    void Draw(CSystemPort& port) const override;

    const CRectD& GetRect() const { return m_rect; }
    // Whether what lies beneath has to be drawn before the frame.
    bool NeedsBackground() const;

    // The room on each side.
    static CRectD GetInsetsFor(uint32_t style);
    // Of a style whose frame and background have a colour of their own.
    static std::optional<CBrush> GetBrushFor(uint32_t style);

private:
    CRectD m_rect;
    uint32_t m_style;
};

// A rectangle less the frame's room, and with it.
CRectD InsetFrameRect(const CRectD& rect, uint32_t style);
CRectD OutsetFrameRect(const CRectD& rect, uint32_t style);

}  // namespace Velmar
