#include "foundation/error/service.h"

namespace Velmar {

CService::CService()
    : m_next(std::exchange(*s_newest, this))
{
}

CService::~CService()
{
    CService** link = &*s_newest;
    while (*link != this)
        link = &(*link)->m_next;
    *link = m_next;
}

void CService::DestroyAll()
{
    while (s_newest)
        delete s_newest;
}

}  // namespace Velmar
