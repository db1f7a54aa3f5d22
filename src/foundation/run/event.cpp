#include "foundation/run/event.h"

#include "foundation/run/message.h"
#include "foundation/run/process.h"

namespace Velmar {

void CProcessEvent::Forget(const CMessenger&) {}

CProcessEvent* CMessageEvent::Post(const CMessage& message, CMessenger* target, Delivery delivery,
                                   int8_t priority)
{
    auto* process = CProcess::Current();
    if (!process || (delivery == kToTarget && !target))
        return nullptr;
    return process->PostEvent(std::make_unique<CMessageEvent>(message, target, delivery, priority));
}

CMessageEvent::CMessageEvent(const CMessage& message, CMessenger* target, Delivery delivery, int8_t priority)
    : CProcessEvent(priority)
    , m_message(message.Clone())
    , m_target(target)
    , m_delivery(delivery)
{
    m_message->SetPending(true);
}

CMessageEvent::~CMessageEvent() = default;

bool CMessageEvent::IsValid() const
{
    return m_delivery != kToTarget || m_target;
}

void CMessageEvent::Forget(const CMessenger& messenger)
{
    m_message->ClearIfSame(messenger);
    if (m_target == &messenger)
        m_target = nullptr;
}

void CMessageEvent::Process()
{
    CMessenger* receiver = m_target;
    if (m_delivery == kToApplication)
        receiver = CProcess::Current();
    else if (m_delivery == kToCurrentTarget)
        receiver = CMessenger::GetCurrentTarget();
    if (receiver)
        receiver->DispatchMessage(*m_message);
}

}  // namespace Velmar
