/*
 * Draws and operates the buttons of a tool palette. Each registers with its set, if it finds one;
 * a press goes through Clicked to CToolSet::SelectItem, and when the choice changes the set calls
 * ShowChoice on its buttons, which turns the old one off and the new one on. No button stores its
 * item: GetItem asks the set each time. The builder at the end makes buttons from layout texts.
 */
#include "controls/tool/tool_button.h"

#include "controls/interface_scale.h"
#include "drawing/skin/widget_skin.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"

namespace Velmar {

CToolButton::CToolButton(CView& enclosingView, const ViewPlacement& placement, CObjID toolSetId)
    : CCustomButton(enclosingView, placement, kRadioButton)
    , m_toolSet(CToolSet::Find(toolSetId))
{
    // The set is looked up only here, so it has to exist before the button. A button without one
    // shows no icon and chooses nothing.
    if (!m_toolSet)
        return;
    m_toolSet->m_buttons.push_back(this);
    ShowChoice();
}

CToolButton::~CToolButton()
{
    // The set keeps bare pointers to its buttons. Where the set went first, its destructor has
    // cleared m_toolSet.
    if (m_toolSet)
        std::erase(m_toolSet->m_buttons, this);
}

CToolItem* CToolButton::GetItem() const
{
    if (!m_toolSet)
        return nullptr;
    const auto* tool = m_toolSet->FindTool(GetId());
    return tool ? tool->GetCurrentItem() : m_toolSet->FindItem(GetId());
}

void CToolButton::ShowChoice()
{
    const auto* item = GetItem();
    // Testing the item first keeps a button without one off when the set has no current item
    // either, and m_toolSet from being followed when it is null.
    SetOn(item && item == m_toolSet->GetCurrentItem());
    InvalidateVisible();  // the tool may have another icon now
}

void CToolButton::Clicked(uint32_t, double)
{
    if (m_toolSet)
        m_toolSet->SelectItem(GetItem());
}

void CToolButton::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!IsActive() || !IsEnabled())
        return;
    if (auto* item = GetItem())
        item->ButtonPressed(*this, event);
    // The item heard of the press while the old choice still stood. Clicked asks for the item
    // anew, so a change that ButtonPressed made to the tool's current item counts.
    Clicked(event.modifiers, event.time);
}

bool CToolButton::PrimaryMultiClick(const CMouseEvent&, uint32_t count)
{
    auto* item = GetItem();
    return item && item->ButtonMultiClicked(count);
}

void CToolButton::Draw(const CViewRegion& request)
{
    CView::Draw(request);
    const bool isUsable = IsEnabled() && IsActive();
    const bool isPushed = IsOn() || IsPressed();
    if (isPushed || IsRollover())
        CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
            .DrawButtonFace(GetBounds(), {.enabled = isUsable, .pressed = isPushed, .focused = IsRollover()});
    if (const auto* item = GetItem()) {
        const CStateIcon icon = item->GetIcon();
        const CPicture& picture = isUsable ? icon.GetPictureFor(true, true, false, IsRollover())
                                           : icon.GetPicture(CStateIcon::kDisabled);
        DrawScaledPicture(request.port, picture, GetCentre(GetBounds()), *this);
    }
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CToolButton> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CToolButton")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
        // A size given in the layout stays; only a missing one is filled in.
        context.geometry.width = context.geometry.width.value_or(ScaleLength(26, isScaled));
        context.geometry.height = context.geometry.height.value_or(ScaleLength(22, isScaled));
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CToolButton>(parent, GetLayoutPlacement(context, parent),
                                      context.GetItemId("tool_set"));
    }
};
static CPaneBuilder<CToolButton> s_toolButtonBuilder;

}  // namespace Velmar
