#include "controls/switch/switch_popup.h"

#include "controls/switch/switch_pane.h"
#include "layout/build/layout_properties.h"
#include "windows/view/context.h"

namespace Velmar {

CSwitchPopup::CSwitchPopup(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                           const RadioStyle& style, CObjID switchId)
    : CRadioPopup(enclosingView, placement, font, style)
    , m_switchId(switchId)
{
}

CSwitchPane* CSwitchPopup::GetSwitchPane() const
{
    return m_switchId && GetContext() ? GetContext()->FindView<CSwitchPane>(m_switchId) : nullptr;
}

void CSwitchPopup::Initialize()
{
    CRadioPopup::Initialize();
    RebuildItems();
    SyncChoice();
}

void CSwitchPopup::RebuildItems()
{
    RemoveAllItems();
    const auto* pane = GetSwitchPane();
    for (uint32_t number = 1; pane && number <= pane->CountCases(); ++number)
        AppendItem(pane->GetCase(number)->GetTitle());
}

void CSwitchPopup::SyncChoice()
{
    const auto* pane = GetSwitchPane();
    SetChoice(pane ? pane->GetCurrentCaseNumber() : 0);
}

void CSwitchPopup::ReportChoice(uint32_t previous)
{
    if (GetChoice() == previous)
        return;
    if (auto* pane = GetSwitchPane())
        pane->ShowCaseByNumber(GetChoice());
    CRadioPopup::ReportChoice(previous);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CSwitchPopup> : public CPaneBuilder<CRadioPopup> {
public:
    CPaneBuilder()
        : CPaneBuilder<CRadioPopup>("CSwitchPopup")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSwitchPopup>(parent, GetLayoutPlacement(context, parent),
                                       GetLayoutFont(context, "control_font"), GetLayoutRadioStyle(context),
                                       context.GetItemId("switch_id"));
    }
};
static CPaneBuilder<CSwitchPopup> s_switchPopupBuilder;

}  // namespace Velmar
