/*
 * Shows an icon on the face of a button and scales it along with the interface. Size and drawing
 * both start from the icon's own size and use the button's scale, so they have to change together.
 * The builder scales the default size in the same way unless the layout text turns scaling off.
 */
#include "controls/buttons/icon_button.h"

#include "controls/interface_scale.h"
#include "foundation/math/rectangles.h"

namespace Velmar {

CIconButton::CIconButton(CView& enclosingView, const ViewPlacement& placement,
                         std::unique_ptr<CButtonGraphic> graphic, const CStateIcon& icon,
                         const CPointD& iconOffset, uint32_t kind, EButtonValue value)
    : CButton(enclosingView, placement, std::move(graphic), kind, value)
    , m_icon(icon)
    , m_iconOffset(iconOffset)
{
    ScaleAsEnclosingView(*this);
}

void CIconButton::SetIcon(const CStateIcon& icon)
{
    m_icon = icon;
    InvalidateVisible();
}

void CIconButton::SetIconOffset(const CPointD& offset)
{
    m_iconOffset = offset;
    InvalidateVisible();
}

CPointD CIconButton::GetMinimumSize() const
{
    const CPointD iconSize = {double(m_icon.GetWidth()), double(m_icon.GetHeight())};
    // Only the icon is scaled, not the room around it: an icon of 16 at a scale of 1.5 with a room
    // of 6 needs 24 + 6 = 30.
    return ScaleSize(iconSize, *this) + GetFaceRoom();
}

const CPicture& CIconButton::GetPictureOf(const CStateIcon& icon) const
{
    return icon.GetPictureFor(IsEnabled(), IsActive(), IsPressed(), IsOn() || IsRollover());
}

void CIconButton::DrawLabel(const CViewRegion& request, const CRectD& rect)
{
    DrawScaledPicture(request.port, GetPictureOf(m_icon), GetCentre(rect) + m_iconOffset, *this);
}

// ---- in layout texts -------------------------------------------------------------------------------------

void CPaneBuilder<CIconButton>::FindDefaultSize(CLayoutContext& context)
{
    CPaneBuilder<CButton>::FindDefaultSize(context);
    const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
    // The base class has filled in both lengths, so they can be read without a test. A size given
    // in the text is scaled as well.
    for (auto* length : {&context.geometry.width, &context.geometry.height})
        *length = ScaleLength(**length, isScaled);
}

CPane* CPaneBuilder<CIconButton>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakeLayoutIconButton<CIconButton>(parent, context);
}

static CPaneBuilder<CIconButton> s_iconButtonBuilder;

}  // namespace Velmar
