/*
 * Keeps the record of one run: how often each host function was called, and what the plug-in did
 * wrong.
 */
#include "standin/host/calls.h"

#include "foundation/base/platform.h"

#include <algorithm>

namespace StandIn {

void Calls::Start(const Failure& failure)
{
    m_failure = failure;
    m_made.clear();
    m_faults.clear();
    m_thread = GetCurrentThreadId();
}

bool Calls::IsHostThread() const
{
    return GetCurrentThreadId() == m_thread;
}

bool Calls::Enter(const char* call)
{
    if (!IsHostThread()) {
        // Several of the plug-in's threads may arrive here at once. Their calls aren't counted.
        static SRWLOCK lock = SRWLOCK_INIT;
        AcquireSRWLockExclusive(&lock);
        Blame(std::string(call) + " was called on a thread of the plug-in's own");
        ReleaseSRWLockExclusive(&lock);
        return false;
    }
    const auto entry = m_made.try_emplace(call, 0).first;
    // With number 3 and count 2, the third and fourth calls give 0 and 1 and fail; the fifth gives
    // 2 and passes.
    const int32_t later = ++entry->second - m_failure.number;
    return later >= 0 && later < m_failure.count && entry->first == m_failure.call;
}

void Calls::Blame(std::string fault)
{
    if (std::ranges::find(m_faults, fault) == m_faults.end())
        m_faults.push_back(std::move(fault));
}

}  // namespace StandIn
