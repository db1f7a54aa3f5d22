#include "foundation/run/executable.h"

#include "foundation/error/reporter.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"

#include <algorithm>
#include <utility>

namespace Velmar {

CExecutable* CExecutable::s_current;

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
}

bool CExecutable::HasChild(const CExecutable* child) const
{
    return std::find(m_children.begin(), m_children.end(), child) != m_children.end();
}

template <class Operation>
void CExecutable::ForEachChildBackwards(Operation operation)
{
    for (size_t index = m_children.size(); index-- > 0;) {
        if (index < m_children.size())
            operation(m_children[index]);
    }
}

void CExecutable::LeaveChildren()
{
    ForEachChildBackwards([this](CExecutable* child) {
        const bool isOwned = child->IsOwnedByParent();
        if (child->IsEntered()) {
            child->Leave();
            ChildLeft(*child);
        }
        if (isOwned && HasChild(child))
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
    try {
        EnterHook();
        for (size_t index = 0; index < m_children.size() && IsEntered() && !IsStopRequested(); ++index) {
            if (m_children[index]->EntersWithParent())
                m_children[index]->Enter();
        }
    } catch (...) {
        Set(kEntered, false);
        Set(kStopRequested, false);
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

void CExecutable::Run()
{
    Enter();
    try {
        if (Start()) {
            RunLoop();
            Finish();
        }
    } catch (...) {
        Leave();
        throw;
    }
    Leave();
}

void CExecutable::RunLoop()
{
    const struct Guard {
        CExecutable* outer;
        ~Guard() { s_current = outer; }
    } guard{std::exchange(s_current, this)};

    bool goesOn = true;
    while (goesOn) {
        auto* process = CProcess::Current();
        if (!process)
            return;
        process->RunEventStep(0);
        bool stop = IsStopRequested();
        goesOn = ShouldContinue(stop);
    }
}

bool CExecutable::ShouldContinue(bool& stop)
{
    if (IsNotEntered())
        return false;
    bool done = (stop || IsStopRequested()) && MayStop();
    PollChildren(done);
    if (IsNotEntered())
        return false;
    if (done) {
        Leave();
        return false;
    }
    StopWithParents(false);
    stop = false;
    return true;
}

void CExecutable::PollChildren(bool& done)
{
    ForEachChildBackwards([&](CExecutable* child) {
        const bool wasEntered = child->IsEntered();
        const bool isOwned = child->IsOwnedByParent();
        if (child->ShouldContinue(done) || !wasEntered)
            return;
        ChildLeft(*child);
        if (isOwned && HasChild(child))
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
