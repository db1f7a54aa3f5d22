#pragma once
// The root of every object that takes part in message handling. What a messenger doesn't handle itself goes
// to its supervisor. Down the same links runs the target chain, to the one that gets the keys and commands
// first. Whoever hears of a message may delete its sender: a sender that goes on afterwards asks a
// CMessengerWatch first. Interface thread only.

#include "foundation/base/platform.h"
#include "foundation/ident/object_id.h"
#include "foundation/run/thread_variable.h"

namespace Velmar {

class CCommandMessage;
class CExecutable;
class CKeyboardMessage;
class CMenuMessage;
class CMessage;
class CValueMessage;

class CMessenger {
public:
    // A new messenger has no supervisor and is disabled and inactive.
    CMessenger() = default;
    CMessenger(const CMessenger&) = delete;
    CMessenger& operator=(const CMessenger&) = delete;
    virtual ~CMessenger();

    CMessenger* GetSupervisor() const { return m_supervisor; }
    void SetSupervisor(CMessenger* supervisor);
    CMessenger* GetSubTarget() const { return m_subTarget; }
    void ClearSubTarget(const CMessenger* messenger);

    virtual void SetId(CObjID id) { m_id = id; }
    virtual CObjID GetId() const { return m_id; }
    virtual CMessenger* FindById(CObjID id);
    // Searches the children; a plain messenger has none.
    virtual CMessenger* FindMessengerById(CObjID id);

    virtual bool IsTargetEnabled() const { return Has(kEnabled); }
    // Only an enabled and active messenger is targetable.
    virtual bool IsTargetable() const { return Has(kEnabled) && Has(kActive); }
    virtual bool IsInTargetChain() const { return Has(kInTargetChain); }
    virtual bool IsTarget() const { return Has(kTarget); }
    virtual void SetTargetEnabled(bool enabled);
    virtual void SetTargetActive(bool active);

    // The current target, else the application object.
    static CMessenger* GetCurrentTarget();
    static bool CanCurrentTargetResign(uint8_t reason);

    // The deepest targetable messenger along the sub-targets, at last this one.
    virtual CMessenger* GetTarget();
    // A control with a field answers the field.
    virtual CMessenger* GetSelfIfTargetable();
    virtual CMessenger* FindActiveMessenger();
    // Who gets the keys that a messenger below gives away.
    virtual CMessenger* FindTargetableSupervisor();

    // With force, a refusal to resign is overruled.
    virtual bool DelegateTarget(bool force);
    virtual bool BecomeTarget(bool force);
    virtual bool PassTargetOn(bool force);
    virtual bool PassTargetOnIfTarget(bool force);
    virtual bool CanResign(uint16_t reason);
    virtual void FocusNativeWindow();
    virtual void ReleaseTargetFocus();
    virtual void TargetMade() {}
    virtual bool MakeTarget(bool force);

    virtual HWND GetNativeWindow();
    virtual HWND GetOwnNativeWindow();
    virtual HWND GetNativeOwner();
    virtual HWND GetSupervisorNativeWindow();
    // The owner for a new native window: the supervisors' window, else the one that is active.
    virtual HWND GetOwnerWindowHandle();
    virtual CExecutable* GetExecutableFromMessenger();

    // Runs PropagateHook here and in every supervisor.
    virtual void PropagateUp(void* subject, bool flag);

    // Every message belongs to one of five families by its class. Dispatching offers it to this messenger's
    // handler and then to the supervisors'; passing up leaves this one out. The answer is whether somebody
    // handled it.
    virtual bool PassMessageUp(CMessage& message);
    virtual bool DispatchMessage(CMessage& message);
    virtual bool PassCommandUp(CCommandMessage& message);
    virtual bool DispatchCommand(CCommandMessage& message);
    virtual bool HandleCommand(CCommandMessage& message);
    virtual bool PassValueUp(CValueMessage& message);
    virtual bool DispatchValueMessage(CValueMessage& message);
    virtual bool HandleValueMessage(CValueMessage& message);
    virtual bool PassKeyboardUp(CKeyboardMessage& message);
    virtual bool DispatchKeyboardMessage(CKeyboardMessage& message);
    virtual bool HandleKey(CKeyboardMessage& message);
    virtual bool PassMenuUp(CMenuMessage& message);
    virtual bool DispatchMenuMessage(CMenuMessage& message);
    virtual bool HandleMenuMessage(CMenuMessage& message);
    virtual bool PassOtherUp(CMessage& message);
    virtual bool DispatchOtherMessage(CMessage& message);
    virtual bool HandleOtherMessage(CMessage& message);

    virtual void SetInTargetChain(bool inChain);
    virtual void SetTargetState(bool isTarget);
    virtual bool Resign(bool force);
    virtual bool SetSubTarget(CMessenger* messenger, bool force);
    // Runs both refresh hooks here and in every supervisor.
    virtual void RefreshChain();

protected:
    // Hooks, each run only when the state really changed.
    virtual void DidEnable() {}
    virtual void DidDisable() {}
    virtual void DidActivate() {}    // became targetable
    virtual void DidDeactivate() {}  // stopped being targetable
    virtual void TargetChainEntered() {}
    virtual void TargetChainLeft() {}
    virtual void TargetFocused() {}
    virtual void TargetUnfocused() {}
    virtual void RefreshChainState() {}
    virtual void RefreshChainHook() {}
    virtual void PropagateHook(void* /*subject*/, bool /*flag*/) {}

private:
    enum State : uint32_t { kEnabled = 1, kActive = 2, kInTargetChain = 4, kTarget = 8 };

    bool Has(State bit) const { return m_state & bit; }
    // Answers whether the bit changed.
    bool Change(State bit, bool on);

    static inline CThreadVariable<CMessenger*> s_currentTarget;

    CMessenger* m_supervisor = nullptr;
    CMessenger* m_subTarget = nullptr;
    CObjID m_id;
    uint32_t m_state = 0;
};

}  // namespace Velmar
