#include "foundation/run/messenger.h"

#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"

namespace Velmar {

CMessengerWatch::~CMessengerWatch()
{
    auto** link = &*s_newest;  // most are the newest
    while (*link && *link != this)
        link = &(*link)->m_older;
    if (*link)
        *link = m_older;
}

void CMessengerWatch::Forget(const CMessenger& messenger)
{
    for (auto* watch = *s_newest; watch; watch = watch->m_older) {
        if (watch->m_messenger == &messenger)
            watch->m_messenger = nullptr;
    }
}

CMessenger::~CMessenger()
{
    CMessengerWatch::Forget(*this);
    if (s_currentTarget == this)
        s_currentTarget = nullptr;
    if (m_supervisor)
        m_supervisor->ClearSubTarget(this);
    for (auto* process = CProcess::Current(); process; process = process->GetPrevious())
        process->CancelEvents(*this);
}

void CMessenger::SetSupervisor(CMessenger* supervisor)
{
    if (m_supervisor && m_supervisor != supervisor)
        m_supervisor->ClearSubTarget(this);
    m_supervisor = supervisor;
}

void CMessenger::ClearSubTarget(const CMessenger* messenger)
{
    if (m_subTarget == messenger)
        m_subTarget = nullptr;
}

CMessenger* CMessenger::FindById(CObjID id)
{
    return GetId() == id ? this : FindMessengerById(id);
}
CMessenger* CMessenger::FindMessengerById(CObjID)
{
    return nullptr;
}

bool CMessenger::Change(State bit, bool on)
{
    if (Has(bit) == on)
        return false;
    m_state ^= bit;
    return true;
}

void CMessenger::SetTargetEnabled(bool enabled)
{
    if (!Change(kEnabled, enabled))
        return;
    if (enabled) {
        DidEnable();
        if (Has(kActive))
            DidActivate();
    } else {
        const CMessengerWatch self(*this);
        PassTargetOn(true);
        if (self.IsThere() && Has(kActive))
            DidDeactivate();
        if (self.IsThere())
            DidDisable();
    }
}

void CMessenger::SetTargetActive(bool active)
{
    if (!Change(kActive, active))
        return;
    const CMessengerWatch self(*this);
    if (!active)
        PassTargetOnIfTarget(true);
    if (!self.IsThere() || !Has(kEnabled))
        return;
    if (active)
        DidActivate();
    else
        DidDeactivate();
}

CMessenger* CMessenger::GetCurrentTarget()
{
    return s_currentTarget ? s_currentTarget : CProcess::Current();
}

bool CMessenger::CanCurrentTargetResign(uint8_t reason)
{
    return !s_currentTarget || s_currentTarget->CanResign(reason);
}

CMessenger* CMessenger::GetTarget()
{
    CMessenger* deepest = nullptr;
    for (auto* messenger = m_subTarget; messenger; messenger = messenger->m_subTarget) {
        if (messenger->IsTargetable())
            deepest = messenger;
    }
    return deepest ? deepest : GetSelfIfTargetable();
}

CMessenger* CMessenger::GetSelfIfTargetable()
{
    return IsTargetable() ? this : nullptr;
}

CMessenger* CMessenger::FindActiveMessenger()
{
    if (IsTargetable())
        return this;
    return m_supervisor ? m_supervisor->FindActiveMessenger() : nullptr;
}

CMessenger* CMessenger::FindTargetableSupervisor()
{
    if (auto* target = GetSelfIfTargetable())
        return target;
    return m_supervisor ? m_supervisor->FindTargetableSupervisor() : nullptr;
}

bool CMessenger::DelegateTarget(bool force)
{
    if (!IsTargetEnabled())
        return false;
    if (IsInTargetChain())
        return true;
    auto* target = GetTarget();
    return target && target->BecomeTarget(force);
}

bool CMessenger::BecomeTarget(bool force)
{
    if (!IsTargetable())
        return DelegateTarget(force);
    if (s_currentTarget == this)
        return true;
    // A field that loses the keys reports its text, and whoever hears of it may take this messenger away.
    const CMessengerWatch self(*this);
    if (m_subTarget && !m_subTarget->Resign(force))
        return false;
    if (self.IsThere() && m_supervisor && !m_supervisor->SetSubTarget(this, force))
        return false;
    if (self.IsThere())
        SetTargetState(true);
    return self.IsThere();
}

bool CMessenger::PassTargetOn(bool force)
{
    if (!IsInTargetChain())
        return true;
    CMessenger* heir = nullptr;
    if (m_supervisor) {
        heir = m_supervisor->FindTargetableSupervisor();
        if (!heir || heir == this)
            heir = m_supervisor->FindActiveMessenger();
    }
    if (!heir)
        heir = CProcess::Current();
    return heir && heir->BecomeTarget(force);
}

bool CMessenger::PassTargetOnIfTarget(bool force)
{
    return s_currentTarget != this || PassTargetOn(force);
}

bool CMessenger::CanResign(uint16_t)
{
    return true;
}

void CMessenger::FocusNativeWindow()
{
    const CMessengerWatch self(*this);
    HWND window = GetOwnNativeWindow();
    if (window && window != GetFocus())
        SetFocus(window);
    if (self.IsThere())
        TargetFocused();
    if (self.IsThere())
        RefreshChain();
}

void CMessenger::ReleaseTargetFocus()
{
    TargetUnfocused();
}

bool CMessenger::MakeTarget(bool force)
{
    if (!BecomeTarget(force))
        return false;
    TargetMade();
    return true;
}

HWND CMessenger::GetNativeWindow()
{
    return GetSupervisorNativeWindow();
}
HWND CMessenger::GetOwnNativeWindow()
{
    return GetNativeWindow();
}
HWND CMessenger::GetNativeOwner()
{
    return m_supervisor ? m_supervisor->GetNativeOwner() : nullptr;
}

HWND CMessenger::GetSupervisorNativeWindow()
{
    return m_supervisor ? m_supervisor->GetNativeWindow() : nullptr;
}

HWND CMessenger::GetOwnerWindowHandle()
{
    HWND owner = m_supervisor ? m_supervisor->GetNativeOwner() : nullptr;
    return owner ? owner : GetActiveWindow();
}

CExecutable* CMessenger::GetExecutableFromMessenger()
{
    return m_supervisor ? m_supervisor->GetExecutableFromMessenger() : nullptr;
}

void CMessenger::PropagateUp(void* subject, bool flag)
{
    PropagateHook(subject, flag);
    if (m_supervisor)
        m_supervisor->PropagateUp(subject, flag);
}

bool CMessenger::PassMessageUp(CMessage& message)
{
    return m_supervisor && m_supervisor->DispatchMessage(message);
}

bool CMessenger::DispatchMessage(CMessage& message)
{
    if (auto* menu = dynamic_cast<CMenuMessage*>(&message))
        return DispatchMenuMessage(*menu);
    if (auto* keyboard = dynamic_cast<CKeyboardMessage*>(&message))
        return DispatchKeyboardMessage(*keyboard);
    if (auto* command = dynamic_cast<CCommandMessage*>(&message))
        return DispatchCommand(*command);
    if (auto* value = dynamic_cast<CValueMessage*>(&message))
        return DispatchValueMessage(*value);
    return DispatchOtherMessage(message);
}

bool CMessenger::PassCommandUp(CCommandMessage& message)
{
    return m_supervisor && m_supervisor->DispatchCommand(message);
}

// A handler may take its messenger away, as in the other families: the message has then arrived.
bool CMessenger::DispatchCommand(CCommandMessage& message)
{
    const CMessengerWatch self(*this);
    return HandleCommand(message) || !self.IsThere() || PassCommandUp(message);
}

bool CMessenger::HandleCommand(CCommandMessage&)
{
    return false;
}

bool CMessenger::PassValueUp(CValueMessage& message)
{
    return m_supervisor && m_supervisor->DispatchValueMessage(message);
}

bool CMessenger::DispatchValueMessage(CValueMessage& message)
{
    const CMessengerWatch self(*this);
    return HandleValueMessage(message) || !self.IsThere() || PassValueUp(message);
}

bool CMessenger::HandleValueMessage(CValueMessage&)
{
    return false;
}

bool CMessenger::PassKeyboardUp(CKeyboardMessage& message)
{
    return m_supervisor && m_supervisor->DispatchKeyboardMessage(message);
}

bool CMessenger::DispatchKeyboardMessage(CKeyboardMessage& message)
{
    const CMessengerWatch self(*this);
    return HandleKey(message) || !self.IsThere() || PassKeyboardUp(message);
}

bool CMessenger::HandleKey(CKeyboardMessage&)
{
    return false;
}

bool CMessenger::PassMenuUp(CMenuMessage& message)
{
    return m_supervisor && m_supervisor->DispatchMenuMessage(message);
}

bool CMessenger::DispatchMenuMessage(CMenuMessage& message)
{
    const CMessengerWatch self(*this);
    return HandleMenuMessage(message) || !self.IsThere() || PassMenuUp(message);
}

bool CMessenger::HandleMenuMessage(CMenuMessage&)
{
    return false;
}

bool CMessenger::PassOtherUp(CMessage& message)
{
    return m_supervisor && m_supervisor->DispatchOtherMessage(message);
}

bool CMessenger::DispatchOtherMessage(CMessage& message)
{
    const CMessengerWatch self(*this);
    return HandleOtherMessage(message) || !self.IsThere() || PassOtherUp(message);
}

bool CMessenger::HandleOtherMessage(CMessage&)
{
    return false;
}

void CMessenger::SetInTargetChain(bool inChain)
{
    const CMessengerWatch self(*this);
    if (!inChain)
        SetTargetState(false);
    if (!self.IsThere() || !Change(kInTargetChain, inChain))
        return;
    if (inChain)
        TargetChainEntered();
    else
        TargetChainLeft();
}

void CMessenger::SetTargetState(bool isTarget)
{
    if (isTarget) {
        m_subTarget = nullptr;
        const CMessengerWatch self(*this);
        SetInTargetChain(true);
        if (!self.IsThere())
            return;
        s_currentTarget = this;
        if (Change(kTarget, true))
            FocusNativeWindow();
    } else {
        if (s_currentTarget == this)
            s_currentTarget = nullptr;
        if (Change(kTarget, false))
            ReleaseTargetFocus();
    }
}

bool CMessenger::Resign(bool force)
{
    if (!IsInTargetChain())
        return true;
    if (!CanResign(force) && !force)
        return false;
    const CMessengerWatch self(*this);
    if (m_subTarget && !m_subTarget->Resign(force))
        return false;
    if (self.IsThere())
        SetInTargetChain(false);
    return true;
}

bool CMessenger::SetSubTarget(CMessenger* messenger, bool force)
{
    if (!IsTargetEnabled())
        return false;
    const CMessengerWatch self(*this);
    const CMessengerWatch next(*messenger);
    if (m_supervisor && !m_supervisor->SetSubTarget(this, force))
        return false;
    if (self.IsThere() && m_subTarget && m_subTarget != messenger && !m_subTarget->Resign(force))
        return false;
    if (!self.IsThere() || !next.IsThere())
        return false;
    m_subTarget = messenger;
    SetTargetState(false);
    SetInTargetChain(true);
    return true;
}

void CMessenger::RefreshChain()
{
    RefreshChainHook();
    RefreshChainState();
    if (m_supervisor)
        m_supervisor->RefreshChain();
}

}  // namespace Velmar
