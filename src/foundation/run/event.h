#pragma once
// Work that waits in the application object's queue until the message loop gets to it: the highest priority
// first, equal ones in the order they were posted. Any thread may post; everything runs on the interface
// thread.

#include "foundation/run/time.h"

#include <cstdint>
#include <memory>

namespace Velmar {

class CMessage;
class CMessenger;

class CProcessEvent {
public:
    explicit CProcessEvent(int8_t priority = 0)
        : m_time(GetTimeSeconds())
        , m_priority(priority)
    {
    }
    virtual ~CProcessEvent() = default;

    double GetTime() const { return m_time; }
    // One below 0 waits while window messages do.
    int8_t GetPriority() const { return m_priority; }

    // An event that has nothing left to do is dropped.
    virtual bool IsValid() const { return true; }
    // A messenger is being destroyed: drop every reference to it.
    virtual void Forget(const CMessenger& messenger);
    virtual void Process() = 0;

private:
    double m_time;
    int8_t m_priority;
};

// Delivers a message later.
class CMessageEvent : public CProcessEvent {
public:
    enum Delivery : uint8_t { kToTarget, kToApplication, kToCurrentTarget };

    // Queues a copy of the message. Without a receiver nothing happens and the answer is null.
    static CProcessEvent* Post(const CMessage& message, CMessenger* target, Delivery delivery = kToTarget,
                               int8_t priority = 1);

    CMessageEvent(const CMessage& message, CMessenger* target, Delivery delivery, int8_t priority);
    ~CMessageEvent() override;

    bool IsValid() const override;
    void Forget(const CMessenger& messenger) override;
    void Process() override;

private:
    std::unique_ptr<CMessage> m_message;
    CMessenger* m_target;
    Delivery m_delivery;
};

}  // namespace Velmar
