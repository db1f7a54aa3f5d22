#pragma once
// A node of the run-time tree. The application object is its root; windows, dialogs and popups hang below it.
// Running a dialog is running its node: Run enters it, pumps messages until it is asked to stop, and leaves
// it.

#include "foundation/run/messenger.h"
#include "foundation/run/thread_variable.h"

#include <vector>

namespace Velmar {

class CExecutable : public virtual CMessenger {
public:
    // Links the node below its parent, which may be null. A node that is owned is deleted when the parent
    // leaves it.
    CExecutable(CExecutable* parent, CObjID id, bool enabled, bool active, bool entersWithParent,
                bool ownedByParent);
    // Leaves the identifier, the enabled and the active state to the messenger.
    CExecutable(CExecutable* parent, bool entersWithParent, bool ownedByParent);
    CExecutable(bool entersWithParent, bool ownedByParent);
    ~CExecutable() override;

    // The node whose loop is running, or null.
    static CExecutable* GetCurrent() { return s_current; }

    CExecutable* GetParent() const { return m_parent; }
    void AddChild(CExecutable& child) { m_children.push_back(&child); }

    virtual bool IsEntered() const { return Has(kEntered); }
    virtual bool IsNotEntered() const { return !Has(kEntered); }
    virtual bool IsStopRequested() const { return Has(kEntered) && Has(kStopRequested); }
    virtual bool EntersWithParent() const { return Has(kEntersWithParent); }
    virtual bool IsOwnedByParent() const { return Has(kOwnedByParent); }

    // Asks the node to end its loop at the next step; false takes the request back.
    virtual void Stop(bool stop) { Set(kStopRequested, stop); }
    // The same here and in every ancestor.
    virtual void StopWithParents(bool stop);
    virtual void SetEntersWithParent(bool enters) { Set(kEntersWithParent, enters); }
    virtual void SetOwnedByParent(bool owned) { Set(kOwnedByParent, owned); }

    virtual void Enter();
    virtual void Leave();
    virtual void SetEntered(bool entered);
    virtual void ToggleEntered() { SetEntered(IsNotEntered()); }

    // Runs the node modally. It is left in every case, also when an exception passes on to the caller.
    virtual void Run();

    virtual void CloseTree();
    virtual void SetEnabledTree(bool enabled);

    CMessenger* FindMessengerById(CObjID id) override;
    CExecutable* GetExecutableFromMessenger() override { return this; }

protected:
    // May refuse a stop request; the loop then goes on.
    virtual bool MayStop() { return true; }
    // False skips the loop.
    virtual bool Start() { return true; }
    virtual void RunLoop();
    virtual void Finish() {}

    // Whether the loop goes on. What one node decides about stopping travels on in the flag.
    virtual bool ShouldContinue(bool& stop);
    virtual void PollChildren(bool& done);

    virtual void ChildLeft(CExecutable& /*child*/) {}
    virtual void EnterHook() {}
    virtual void LeaveHook() {}
    virtual void CloseHook() {}
    virtual void EnableHook(bool /*enabled*/) {}

private:
    enum Flag : uint32_t { kEntered = 1, kStopRequested = 2, kEntersWithParent = 4, kOwnedByParent = 8 };

    bool Has(Flag flag) const { return m_flags & flag; }
    void Set(Flag flag, bool on) { m_flags = on ? m_flags | flag : m_flags & ~flag; }
    bool HasChild(const CExecutable* child) const;
    void LeaveChildren();

    // Calls the operation for every child, last first. It may remove children.
    template <class Operation>
    void ForEachChildBackwards(Operation operation);

    static inline CThreadVariable<CExecutable*> s_current;

    CExecutable* m_parent;
    std::vector<CExecutable*> m_children;
    uint32_t m_flags = 0;
};

}  // namespace Velmar
