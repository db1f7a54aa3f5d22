#include "controls/switch/switch_pane.h"

#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

CSwitchPane::CSwitchPane(CView& enclosingView, const ViewPlacement& placement, CObjID caseId)
    : CPane(enclosingView, placement)
    , m_currentId(caseId)
{
    SetTargetOptions(true, HasOption(kView_Bullseye), HasOption(kView_TabStop));
}

void CSwitchPane::Initialize()
{
    CPane::Initialize();
    ShowCaseById(m_currentId);
}

std::vector<CCasePane*> CSwitchPane::GetCases() const
{
    std::vector<CCasePane*> cases;
    for (size_t i = 0; i < CountSubviews(); ++i) {
        if (auto* pane = dynamic_cast<CCasePane*>(GetSubview(i)))
            cases.push_back(pane);
    }
    return cases;
}

CCasePane* CSwitchPane::GetCase(uint32_t number) const
{
    const auto cases = GetCases();
    return number >= 1 && number <= cases.size() ? cases[number - 1] : nullptr;
}

uint32_t CSwitchPane::GetCaseNumber(CObjID id) const
{
    const auto cases = GetCases();
    const auto found = std::ranges::find(cases, id, &CCasePane::GetId);
    return id && found != cases.end() ? static_cast<uint32_t>(found - cases.begin()) + 1 : 0;
}

void CSwitchPane::ShowCaseByNumber(uint32_t number)
{
    const auto* chosen = GetCase(number);
    m_currentId = chosen ? chosen->GetId() : CObjID();
    for (auto* pane : GetCases())
        pane->SetShown(pane == chosen);
    Invalidate();  // it may show which case it is
}

void CSwitchPane::ShowCaseById(CObjID id)
{
    m_currentId = GetCaseNumber(id) ? id : CObjID();
    for (auto* pane : GetCases())
        pane->SetShown(m_currentId && pane->GetId() == m_currentId);
    Invalidate();
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CCasePane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CCasePane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CCasePane>(parent, GetLayoutPlacement(context, parent), context.GetString("title"));
    }
};

template <>
class CPaneBuilder<CSwitchPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSwitchPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSwitchPane>(parent, GetLayoutPlacement(context, parent),
                                      context.GetItemId("case_id"));
    }
};

static CPaneBuilder<CCasePane> s_casePaneBuilder;
static CPaneBuilder<CSwitchPane> s_switchPaneBuilder;

}  // namespace Velmar
