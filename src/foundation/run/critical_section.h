#pragma once

#include "foundation/base/platform.h"

namespace Velmar {

// The framework's lock. One thread may enter it several times. Hold it with CCriticalSectionLock.
class CCriticalSection {
public:
    CCriticalSection() { Init(); }
    ~CCriticalSection() { Delete(); }
    CCriticalSection(const CCriticalSection&) = delete;
    CCriticalSection& operator=(const CCriticalSection&) = delete;

    void Init()
    {
        if (m_isInitialised)
            return;
        InitializeCriticalSection(&m_section);
        m_isInitialised = true;
    }

    void Delete()
    {
        if (m_isInitialised)
            DeleteCriticalSection(&m_section);
        m_isInitialised = false;
    }

    // Entering and leaving do nothing once the lock is deleted: globals may still ask for it at unload.
    void Enter()
    {
        if (m_isInitialised)
            EnterCriticalSection(&m_section);
    }

    void Leave()
    {
        if (m_isInitialised)
            LeaveCriticalSection(&m_section);
    }

private:
    CRITICAL_SECTION m_section;
    bool m_isInitialised = false;
};

class CCriticalSectionLock {
public:
    explicit CCriticalSectionLock(CCriticalSection& section)
        : m_section(section)
    {
        m_section.Enter();
    }
    ~CCriticalSectionLock() { m_section.Leave(); }
    CCriticalSectionLock(const CCriticalSectionLock&) = delete;
    CCriticalSectionLock& operator=(const CCriticalSectionLock&) = delete;

private:
    CCriticalSection& m_section;
};

}  // namespace Velmar
