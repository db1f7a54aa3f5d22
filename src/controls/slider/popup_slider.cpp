/*
 * Draws a button from a graphic and an icon and toggles the slider popup when it is pressed. The
 * press goes to the base class with a point derived from the anchor in the style, and Draw asks
 * IsOpen for the state to show. The builder at the end sizes the button from the content size and
 * insets of its face, and reads the style, the popup and the values from the layout.
 */
#include "controls/slider/popup_slider.h"

#include "controls/buttons/custom_button.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

// The flags are added to those of the caller, and this happens before the base class gets the
// placement.
static ViewPlacement ForPopupSlider(ViewPlacement placement)
{
    placement.options |= kView_Target | kView_InvalidOnActivate;
    return placement;
}

CPopupSlider::CPopupSlider(CView& enclosingView, const ViewPlacement& placement, PopupSliderStyle style,
                           const SliderPopupStyle& popup, const SliderValues& values)
    : CSliderPopupOwner(enclosingView, ForPopupSlider(placement), kPopupSlider_Popup, popup, values)
    , m_style(std::move(style))
{
}

// Without an icon it is as large as its face wants to be.
CPointD CPopupSlider::GetMinimumSize() const
{
    const CPointD face = m_style.graphic->GetMinimumContentSize();
    const CRectD insets = m_style.graphic->GetContentInsets();
    // Width and height fall back to the face separately. An icon 16 wide with insets of 3 at the
    // left and right gives a width of 22.
    const double width = m_style.icon.GetWidth();
    const double height = m_style.icon.GetHeight();
    return {(width > 0 ? width : face.x) + insets.left + insets.right,
            (height > 0 ? height : face.y) + insets.top + insets.bottom};
}

void CPopupSlider::MouseEnter(const CEventRecord&)
{
    // Draw reads the flag, so each change has to ask for a redraw.
    m_isRollover = true;
    InvalidateVisible();
}

void CPopupSlider::MouseExit()
{
    m_isRollover = false;
    InvalidateVisible();
}

void CPopupSlider::PrimaryMouseDown(const CMouseEvent& event)
{
    // A control that can't be used opens nothing, yet a press on it still closes popups that are
    // open elsewhere.
    if (!IsEnabled() || !IsActive())
        return CloseOtherPopups();
    const CRectD& bounds = GetBounds();
    const CPointD& at = m_style.anchor.ofControl;
    // The anchor holds fractions of the bounds: for bounds from 10, 20 to 50, 40 the fractions 0
    // and 1 give the point 10, 40, the bottom left corner.
    Toggle(event, {bounds.left + RectWidth(bounds) * at.x, bounds.top + RectHeight(bounds) * at.y},
           m_style.anchor.ofMenu);
}

void CPopupSlider::Draw(const CViewRegion& request)
{
    CButtonGraphic& graphic = *m_style.graphic;
    // The graphic gets its rectangle and state afresh at each draw, before it is drawn and before
    // its content rectangle places the icon.
    graphic.SetRect(GetBounds());
    graphic.SetState(IsEnabled(), IsActive(), IsOpen(), m_isRollover, false);
    graphic.SetBackground(GetBackgroundBrush());
    if (graphic.NeedsBackground())
        DrawEnclosingBackground(request);
    request.port.DrawGraphic(graphic);
    request.port.DrawPictureAt(m_style.icon.GetPictureFor(IsEnabled(), IsActive(), IsOpen(), m_isRollover),
                               GetCentre(graphic.GetContentRect()) + m_style.iconOffset, 0.5, 0.5);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CPopupSlider> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CPopupSlider")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const auto graphic = GetLayoutButtonGraphic(context);
        const CPointD face = graphic->GetMinimumContentSize();
        const CRectD insets = graphic->GetContentInsets();
        auto& geometry = context.geometry;
        // A width from the layout is taken as it is, insets included. Otherwise the insets are
        // added to the interior width, which is by default that of the face without its fraction:
        // 20.7 with insets of 4 and 4 gives 28.
        geometry.width = geometry.width.value_or(
            context.GetInteger("interior_width", TruncateToInt32(face.x)) + insets.left + insets.right);
        geometry.height = geometry.height.value_or(
            context.GetInteger("interior_height", TruncateToInt32(face.y)) + insets.top + insets.bottom);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        // The style owns its graphic through a unique_ptr, so it is moved into the control.
        // FindDefaultSize makes a graphic of its own just to measure.
        PopupSliderStyle style = {.graphic = GetLayoutButtonGraphic(context),
                                  .icon = context.GetIcon("icon"),
                                  .iconOffset = GetLayoutPair(context, "icon_offset"),
                                  .anchor = GetLayoutMenuAnchor(context)};
        return &MakePane<CPopupSlider>(parent, GetLayoutPlacement(context, parent), std::move(style),
                                       GetLayoutSliderPopupStyle(context), GetLayoutSliderValues(context));
    }
};

static CPaneBuilder<CPopupSlider> s_popupSliderBuilder;

}  // namespace Velmar
