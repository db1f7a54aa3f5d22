/*
 * Gives foreign native windows a static control to live in and ties them to the framework through
 * the callbacks in m_content. Activation is passed on after the base has updated the native
 * window. Focus goes in through TakeFocus, leaves through FocusFirstTabStop or TargetUnfocused,
 * and m_givesFocusOn tells these two ways out apart.
 */
#include "controls/native/system_pane.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

static ViewPlacement ForContent(ViewPlacement placement)
{
    placement.options |= kView_Target | kView_Bullseye;
    return placement;
}

static bool IsEditingCommand(CObjID command)
{
    const CObjID commands[] = {kCommand_Undo,  kCommand_Redo,  kCommand_Cut,       kCommand_Copy,
                               kCommand_Paste, kCommand_Clear, kCommand_SelectAll, kCommand_SelectNone};
    return std::ranges::find(commands, command) != std::end(commands);
}

CSystemPane::CSystemPane(CView& enclosingView, const ViewPlacement& placement)
    : CSystemControl(enclosingView, ForContent(placement), CFont())
{
    // WS_CLIPCHILDREN keeps the static control from painting over the windows inside it.
    CreateNative(L"STATIC", WS_CLIPCHILDREN);
}

void CSystemPane::Draw(const CViewRegion&)
{
    // The base's way would invalidate only the container; these flags repaint the windows in it
    // and the frame as well, at once.
    RedrawWindow(GetControlWindow(), nullptr, nullptr,
                 RDW_INVALIDATE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
}

void CSystemPane::Activated()
{
    CSystemControl::Activated();
    // Comes after the base, which enables the container: a window inside a disabled one gets no
    // input.
    m_content.activate(true);
}

void CSystemPane::Deactivated()
{
    CSystemControl::Deactivated();
    m_content.activate(false);
}

// ---- the keyboard ----------------------------------------------------------------------------------------

bool CSystemPane::CanTabTo() const
{
    return CSystemControl::CanTabTo() || (IsTargetable() && m_content.isTabStop());
}

bool CSystemPane::TakeFocus()
{
    // With Shift held, Tab goes backwards, and the content should start at its last stop.
    const bool forward = !(GetModifierState(true) & kModifier_Shift);
    return CSystemControl::TakeFocus() && m_content.takeFocus(forward);
}

bool CSystemPane::FocusFirstTabStop(bool forward)
{
    CView* next = FindNextTabStop(nullptr, forward);
    // The pane is the only stop and the target already, so the content is simply entered again at
    // its other end.
    if (next == this && IsTarget())
        return m_content.takeFocus(forward);
    // Clears the flag on each way out, exceptions included, unless the pane has gone while the
    // focus was moving.
    const struct Guard {
        CSystemPane& pane;
        const CMessengerWatch watch{pane};
        ~Guard()
        {
            if (watch.IsThere())
                pane.m_givesFocusOn = false;
        }
    } guard{*this};
    // Tells TargetUnfocused, which may run inside TakeFocus below, that the content gave the focus
    // away itself and needs no loseFocus.
    m_givesFocusOn = true;
    return next && next->TakeFocus();
}

void CSystemPane::TargetUnfocused()
{
    if (!m_givesFocusOn)
        m_content.loseFocus();
    CSystemControl::TargetUnfocused();
}

bool CSystemPane::HandleCommand(CCommandMessage& message)
{
    // Editing commands count as handled without any action, so they don't travel on to views that
    // would apply them to something else.
    return (IsTarget() && IsEditingCommand(message.GetWhat())) || CSystemControl::HandleCommand(message);
}

bool CSystemPane::HandleMenuMessage(CMenuMessage& message)
{
    if (!IsTarget() || !IsEditingCommand(message.GetWhat()))
        return CSystemControl::HandleMenuMessage(message);
    // Answering true with the item switched off ends the search for a view that might enable it.
    message.SetItemState(false);
    return true;
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CSystemPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSystemPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSystemPane>(parent, GetLayoutPlacement(context, parent));
    }
};

static CPaneBuilder<CSystemPane> s_systemPaneBuilder;

}  // namespace Velmar
