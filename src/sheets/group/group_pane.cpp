#include "sheets/group/group_pane.h"

#include "controls/value_message.h"
#include "foundation/ident/framework_ids.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

static bool IsRadio(const CButtonControl* button)
{
    return button && button->GetKind() == kRadioButton;
}

// ---- the choice ------------------------------------------------------------------------------------------

template <class Visit>
void CGroupPane::ForEachRadio(Visit visit) const
{
    for (size_t i = 0; i < CountSubviews(); ++i) {
        CPane& pane = *GetSubview(i);
        auto* button = dynamic_cast<CButtonControl*>(&pane);
        if (IsRadio(button))
            visit(pane, *button);
    }
}

CObjID CGroupPane::GetSelectedId() const
{
    CObjID selected;
    ForEachRadio([&](const CPane& pane, const CButtonControl& button) {
        if (!selected && button.IsOn())
            selected = pane.GetId();
    });
    return selected;
}

void CGroupPane::SetSelectedId(CObjID id)
{
    ForEachRadio([=](CPane& pane, CButtonControl& button) {
        if (pane.GetId() != id)
            pane.PassTargetOnIfTarget(true);
        button.SetOn(pane.GetId() == id);
    });
}

void CGroupPane::SelectButton(const CButtonControl& chosenButton)
{
    CObjID previous;
    CObjID chosen;
    ForEachRadio([&](const CPane& pane, CButtonControl& button) {
        if (button.IsOn())
            previous = pane.GetId();
        if (&button == &chosenButton)
            chosen = pane.GetId();
        button.SetOn(&button == &chosenButton);
    });
    Invalidate();
    if (chosen == previous)
        return;
    CValMsg<CObjID> message(this, GetId(), kValue_Committed, chosen, previous, previous);
    PassValueUp(message);
}

// The innermost one: a group within another has a choice of its own.
static const CGroupPane* FindGroupOf(const CView* view)
{
    const CGroupPane* group = nullptr;
    while (view && !group) {
        view = view->GetEnclosingView();
        group = dynamic_cast<const CGroupPane*>(view);
    }
    return group;
}

// The command goes on: dialogs may have a use for it, too.
bool CGroupPane::HandleCommand(CCommandMessage& message)
{
    const CMessenger* sender = message.GetSender();
    const auto* button = dynamic_cast<const CButtonControl*>(sender);
    if (message.GetWhat() != kMessage_DisposePane && IsRadio(button) &&
        sender->GetId() == message.GetWhat() && FindGroupOf(dynamic_cast<const CView*>(sender)) == this)
        SelectButton(*button);
    return false;
}

// ---- the arrow keys --------------------------------------------------------------------------------------

// There, or beyond it.
CPane* CGroupPane::FindButton(size_t index, bool forward) const
{
    for (; index < CountSubviews(); forward ? ++index : --index) {
        CPane* pane = GetSubview(index);
        if (pane->IsTargetable() && dynamic_cast<const CButtonControl*>(pane))
            return pane;
    }
    return nullptr;
}

CPane* CGroupPane::GetFirstButton() const
{
    return IsTargetEnabled() ? FindButton(0, true) : nullptr;
}

CPane* CGroupPane::GetLastButton() const
{
    return IsTargetEnabled() ? FindButton(CountSubviews() - 1, false) : nullptr;
}

CPane* CGroupPane::GetNextButton(const CPane* start, bool forward) const
{
    if (!IsTargetEnabled())
        return nullptr;
    const size_t index = IndexOfSubview(start);
    if (index < CountSubviews()) {
        if (CPane* next = FindButton(forward ? index + 1 : index - 1, forward))
            return next;
    }
    return forward ? GetFirstButton() : GetLastButton();
}

bool CGroupPane::HandleKey(CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    if (message.GetWhat() != kMessage_KeyDown || !key.IsArrow() || !IsVisible() || !IsActive() ||
        !IsEnabled())
        return CFramePane::HandleKey(message);
    const bool forward = key.virtualKey == VK_RIGHT || key.virtualKey == VK_DOWN;
    if (CPane* next = GetNextButton(dynamic_cast<const CPane*>(GetSubTarget()), forward))
        next->MakeTarget(false);
    return true;
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CGroupPane> : public CPaneBuilder<CFramePane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CFramePane>("CGroupPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CGroupPane>(parent, GetLayoutPlacement(context, parent),
                                     static_cast<uint32_t>(context.GetInteger("frame_style")),
                                     GetLayoutSides(context, "frame_size"));
    }
};

static CPaneBuilder<CGroupPane> s_groupPaneBuilder;

}  // namespace Velmar
