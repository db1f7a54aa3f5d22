#include "foundation/error/service.h"

#include <utility>

namespace Velmar {

CService* CService::s_newest;

CService::~CService()
{
    for (CService** link = &s_newest; *link; link = &(*link)->m_next) {
        if (*link == this) {
            *link = m_next;
            return;
        }
    }
}

void CService::Register()
{
    if (m_isRegistered)
        return;
    m_isRegistered = true;
    m_next = std::exchange(s_newest, this);
}

void CService::DestroyAll()
{
    while (CService* service = s_newest) {
        s_newest = std::exchange(service->m_next, nullptr);
        service->m_isRegistered = false;
        service->DestroyInstance();
    }
}

}  // namespace Velmar
