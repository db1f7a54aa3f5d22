#include "foundation/run/executable.h"

#include "foundation/error/reporter.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace Velmar {

CExecutable::CExecutable(CExecutable* parent, CObjID id, bool enabled, bool active, bool entersWithParent,
                         bool ownedByParent)
    : CExecutable(parent, entersWithParent, ownedByParent)
{
    CMessenger::SetId(id);
    CMessenger::SetTargetEnabled(enabled);
    CMessenger::SetTargetActive(active);
}

CExecutable::CExecutable(CExecutable* parent, bool entersWithParent, bool ownedByParent)
    : m_parent(parent)
{
    Set(kEntersWithParent, entersWithParent);
    Set(kOwnedByParent, ownedByParent);
    SetSupervisor(parent);
    if (parent)
        parent->AddChild(*this);
}

CExecutable::CExecutable(bool entersWithParent, bool ownedByParent)
    : CExecutable(nullptr, entersWithParent, ownedByParent)
{
}

CExecutable::~CExecutable()
{
    if (Has(kEntered))
        ReportExceptions([this] { LeaveChildren(); });
    for (auto* child : m_children) {
        child->m_parent = nullptr;
        if (child->GetSupervisor() == this)
            child->SetSupervisor(nullptr);
    }
    if (m_parent)
        std::erase(m_parent->m_children, this);
    if (s_current == this)
        s_current = nullptr;
}

bool CExecutable::HasChild(const CExecutable* child) const
{
    return std::find(m_children.begin(), m_children.end(), child) != m_children.end();
}

template <class Operation>
void CExecutable::ForEachChildBackwards(Operation operation)
{
    const CMessengerWatch self(*this);
    for (size_t index = m_children.size(); self.IsThere() && index-- > 0;) {
        if (index < m_children.size())
            operation(m_children[index]);
    }
}

void CExecutable::LeaveChildren()
{
    ForEachChildBackwards([this](CExecutable* child) {
        const CMessengerWatch self(*this);
        if (child->IsEntered()) {
            child->Leave();
            if (!self.IsThere() || !HasChild(child))
                return;
            ChildLeft(*child);
        }
        if (HasChild(child) && child->IsOwnedByParent())
            delete child;
    });
}

void CExecutable::StopWithParents(bool stop)
{
    Stop(stop);
    if (m_parent)
        m_parent->StopWithParents(stop);
}

void CExecutable::Enter()
{
    const bool first = IsNotEntered();
    Set(kEntered, true);
    Set(kStopRequested, false);
    if (!first)
        return;
    const CMessengerWatch self(*this);  // a window may go while it opens
    try {
        EnterHook();
        for (size_t index = 0;
             self.IsThere() && index < m_children.size() && IsEntered() && !IsStopRequested(); ++index) {
            if (m_children[index]->EntersWithParent())
                m_children[index]->Enter();
        }
    } catch (...) {
        if (self.IsThere()) {
            Set(kEntered, false);
            Set(kStopRequested, false);
        }
        throw;
    }
}

void CExecutable::Leave()
{
    if (!IsEntered())
        return;
    const CMessengerWatch self(*this);  // a window's field reports its text now
    const struct Guard {
        CExecutable& executable;
        const CMessengerWatch& watch;
        ~Guard()
        {
            if (!watch.IsThere())
                return;
            executable.Set(kEntered, false);
            executable.Set(kStopRequested, false);
        }
    } guard{*this, self};
    LeaveChildren();
    if (self.IsThere())
        LeaveHook();
}

void CExecutable::SetEntered(bool entered)
{
    if (entered)
        Enter();
    else
        Leave();
}

// Whoever deletes the node while it runs ends the run.
void CExecutable::Run()
{
    const CMessengerWatch self(*this);
    Enter();
    try {
        if (self.IsThere() && Start()) {
            RunLoop();
            if (self.IsThere())
                Finish();
        }
    } catch (...) {
        if (self.IsThere())
            Leave();
        throw;
    }
    if (self.IsThere())
        Leave();
}

void CExecutable::RunLoop()
{
    const CMessengerWatch self(*this);
    struct Guard {
        CExecutable* outer;
        std::optional<CMessengerWatch> watch;
        ~Guard() { s_current = watch && watch->IsThere() ? outer : nullptr; }
    } guard{std::exchange(*s_current, this), {}};
    if (guard.outer)
        guard.watch.emplace(*guard.outer);

    bool goesOn = true;
    while (goesOn) {
        auto* process = CProcess::Current();
        if (!process)
            return;
        process->RunEventStep(0);
        if (!self.IsThere())
            return;
        bool stop = IsStopRequested();
        goesOn = ShouldContinue(stop);
    }
}

bool CExecutable::ShouldContinue(bool& stop)
{
    if (IsNotEntered())
        return false;
    const CMessengerWatch self(*this);
    const bool isAsked = stop || IsStopRequested();
    bool done = isAsked && MayStop();
    if (self.IsThere())
        PollChildren(done);
    if (!self.IsThere() || IsNotEntered())
        return false;
    if (done) {
        Leave();
        return false;
    }
    // Refused. A parent that was asked for itself still ends when its own loop goes on.
    if (isAsked)
        StopWithParents(false);
    stop = false;
    return true;
}

void CExecutable::PollChildren(bool& done)
{
    ForEachChildBackwards([&](CExecutable* child) {
        const CMessengerWatch self(*this);
        const bool wasEntered = child->IsEntered();
        if (child->ShouldContinue(done) || !wasEntered || !self.IsThere() || !HasChild(child))
            return;
        ChildLeft(*child);
        if (HasChild(child) && child->IsOwnedByParent())
            delete child;
    });
}

void CExecutable::CloseTree()
{
    for (size_t index = 0; index < m_children.size(); ++index)
        m_children[index]->CloseTree();
    CloseHook();
}

void CExecutable::SetEnabledTree(bool enabled)
{
    EnableHook(enabled);
    for (size_t index = 0; index < m_children.size(); ++index)
        m_children[index]->SetEnabledTree(enabled);
}

CMessenger* CExecutable::FindMessengerById(CObjID id)
{
    for (auto* child : m_children) {
        if (auto* found = child->FindById(id))
            return found;
    }
    return nullptr;
}

}  // namespace Velmar
