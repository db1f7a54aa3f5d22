#pragma once

#include "foundation/run/thread_variable.h"

namespace Velmar {

// A chain that runs through all linked objects of a class, as in `class CTimer : public CLink<CTimer>`. An
// object leaves it when it is destroyed, and may do so at any time: a cursor is led past it. Every thread has
// its own chain.
template <class T>
class CLink {
public:
    CLink(const CLink&) = delete;
    CLink& operator=(const CLink&) = delete;

    class CCursor {
    public:
        explicit CCursor(T* member)
            : m_member(member)
            , m_outer(s_cursors)
        {
            s_cursors = this;
        }
        ~CCursor() { s_cursors = m_outer; }
        CCursor(const CCursor&) = delete;
        CCursor& operator=(const CCursor&) = delete;

        // The member, or the one that followed when it has left the chain; null at the end.
        T* Get() const { return static_cast<T*>(m_member); }
        void Advance() { m_member = m_member->m_next; }

    private:
        friend CLink;

        CLink* m_member;
        CCursor* m_outer;
    };

    static T* First() { return static_cast<T*>(*s_first); }
    static T* Next(const T* member) { return static_cast<T*>(static_cast<const CLink*>(member)->m_next); }
    bool IsLinked() const { return m_isLinked; }

protected:
    CLink() = default;
    ~CLink() { Unlink(); }

    // Before another member, or at the end. One that is linked moves, and its cursors stay with it.
    void LinkBefore(T* member)
    {
        Detach();
        m_next = member;
        m_previous = m_next ? m_next->m_previous : *s_last;
        (m_previous ? m_previous->m_next : *s_first) = this;
        (m_next ? m_next->m_previous : *s_last) = this;
        m_isLinked = true;
    }

    void Unlink()
    {
        for (auto* cursor = *s_cursors; cursor; cursor = cursor->m_outer) {
            if (cursor->m_member == this)
                cursor->m_member = m_next;
        }
        Detach();
    }

private:
    void Detach()
    {
        if (!m_isLinked)
            return;
        (m_previous ? m_previous->m_next : *s_first) = m_next;
        (m_next ? m_next->m_previous : *s_last) = m_previous;
        m_previous = m_next = nullptr;
        m_isLinked = false;
    }

    static inline CThreadVariable<CLink*> s_first;
    static inline CThreadVariable<CLink*> s_last;
    static inline CThreadVariable<CCursor*> s_cursors;

    CLink* m_previous = nullptr;
    CLink* m_next = nullptr;
    bool m_isLinked = false;
};

}  // namespace Velmar
