/*
 * Draws an icon in the middle of a frame, enlarged with the interface unless
 * kView_NoScaleUIForFont is set. The constructor takes that option from the view around, and the
 * builder then sets it as the layout text says. Minimum and default size both scale frame and icon
 * together, through the same helper.
 */
#include "controls/image/static_image.h"

#include "controls/interface_scale.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <cmath>

namespace Velmar {

CStaticImage::CStaticImage(CView& enclosingView, const ViewPlacement& placement, const CStateIcon& icon,
                           uint32_t frameStyle, const CRectD& frameSize)
    : CFramePane(enclosingView, placement, frameStyle, frameSize)
    , m_icon(icon)
{
    // Replaces whatever the placement says about scaling, which is why the builder has to set the
    // option once more after construction.
    ScaleAsEnclosingView(*this);
}

void CStaticImage::SetIcon(const CStateIcon& icon)
{
    m_icon = icon;
    InvalidateVisible();
}

CPointD CStaticImage::GetMinimumSize() const
{
    const CRectD frame = GetContentInsets();
    const CPointD size = ScaleSize(
        {frame.left + m_icon.GetWidth() + frame.right, frame.top + m_icon.GetHeight() + frame.bottom}, *this);
    // ScaleLength has added a half already, so whole lengths end up one larger: 32 becomes 32.5
    // and then 33.
    return {std::ceil(size.x), std::ceil(size.y)};
}

void CStaticImage::DrawFrameBackground(const CViewRegion& request)
{
    CFramePane::DrawFrameBackground(request);
    // Picked at each drawing, so the icon follows the enabled and active state without being told.
    // The base class draws first, or its background would cover the picture.
    const CPicture& picture = m_icon.GetPictureFor(IsEnabled(), IsActive(), false, false);
    DrawScaledPicture(request.port, picture, GetCentre(GetLayoutRect()), *this);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CStaticImage> : public CPaneBuilder<CFramePane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CFramePane>("CStaticImage")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        constexpr int32_t kInterior = 32;
        const CRectD frame = CFramePane::GetFrameThickness(
            static_cast<uint32_t>(context.GetInteger("frame_style")), GetLayoutSides(context, "frame_size"));
        // There is no view to ask yet, so the option comes from the layout text.
        const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
        auto& geometry = context.geometry;
        // Frame and interior are scaled as one sum: 32 with 2 on either side is 36, which at a
        // factor of 1.5 gives 54.5. A width in the layout text is taken as it is.
        if (!geometry.width)
            geometry.width = ScaleLength(
                context.GetInteger("interior_width", kInterior) + frame.left + frame.right, isScaled);
        if (!geometry.height)
            geometry.height = ScaleLength(
                context.GetInteger("interior_height", kInterior) + frame.top + frame.bottom, isScaled);
        // Comes last, so that the base class finds both lengths set.
        CPaneBuilder<CFramePane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        const ViewPlacement placement = GetLayoutPlacement(context, parent);
        auto& image = MakePane<CStaticImage>(parent, placement, context.GetIcon("icon"),
                                             static_cast<uint32_t>(context.GetInteger("frame_style")),
                                             GetLayoutSides(context, "frame_size"));
        image.SetOption(kView_NoScaleUIForFont, placement.options & kView_NoScaleUIForFont);
        return &image;
    }
};
static CPaneBuilder<CStaticImage> s_staticImageBuilder;

}  // namespace Velmar
