#include "foundation/error/service.h"

namespace Velmar {

namespace {

// A run may go on and end on another thread than it began on.
struct ThreadEnd {
    ~ThreadEnd() { CService::DestroyAll(); }
};

}  // namespace

CService::CService()
    : m_next(std::exchange(s_newest, this))
{
    [[maybe_unused]] static thread_local const ThreadEnd threadEnd;
}

CService::~CService()
{
    CService** link = &s_newest;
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
