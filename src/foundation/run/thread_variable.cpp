#include "foundation/run/thread_variable.h"

#include <cstdlib>
#include <cxxabi.h>

namespace Velmar {

namespace {

constinit const CThreadVariableBase* s_newest = nullptr;
constinit size_t s_blockSize = 0;
constinit bool s_hasBlocks = false;
constinit DWORD s_slot = TLS_OUT_OF_INDEXES;  // where the system keeps the address of each thread's block

std::byte* FindBlock()
{
    const DWORD error = GetLastError();  // the system clears it, and somebody may be about to report it
    auto* block = static_cast<std::byte*>(TlsGetValue(s_slot));
    SetLastError(error);
    return block;
}

// The system calls this when a thread begins or ends, but not for those that end with the process. Meanwhile
// it holds the lock of its loader: nothing that goes here may wait for another thread.
void NTAPI HearOfThread(void*, DWORD reason, void*)
{
    if (reason == DLL_THREAD_DETACH)
        CThreadVariableBase::EndAll();
}
[[gnu::section(".CRT$XLBB"), gnu::used]] const PIMAGE_TLS_CALLBACK hearOfThread = HearOfThread;

struct ExceptionsUnderWay {
    void* caught;
    unsigned int uncaughtCount;
};
CThreadVariable<ExceptionsUnderWay> s_exceptions;

}  // namespace

CThreadVariableBase::CThreadVariableBase(size_t size, size_t alignment)
    : m_place((s_blockSize + alignment - 1) / alignment * alignment)
    , m_older(std::exchange(s_newest, this))
{
    if (s_hasBlocks)
        std::abort();  // a global object's constructor has touched a variable before all were known
    if (s_slot == TLS_OUT_OF_INDEXES)
        s_slot = TlsAlloc();
    s_blockSize = m_place + size;
}

bool CThreadVariableBase::MakeAll()
{
    if (FindBlock())
        return true;
    s_hasBlocks = true;
    auto* block = static_cast<std::byte*>(std::malloc(s_blockSize));
    if (!block || !TlsSetValue(s_slot, block)) {
        std::free(block);
        return false;
    }
    for (const auto* variable = s_newest; variable; variable = variable->m_older)
        variable->Make(block + variable->m_place);
    return true;
}

void CThreadVariableBase::EndAll()
{
    std::byte* block = FindBlock();
    if (!block)
        return;
    for (const auto* variable = s_newest; variable; variable = variable->m_older)
        variable->Empty(block + variable->m_place);
    TlsSetValue(s_slot, nullptr);
    std::free(block);
}

void* CThreadVariableBase::Find() const
{
    if (std::byte* block = FindBlock())
        return block + m_place;
    if (!MakeAll())
        throw std::bad_alloc();
    return FindBlock() + m_place;
}

}  // namespace Velmar

// What the compiler's code notes about a thread's exceptions. These two take the place of the run-time
// library's own, which ask for memory at the first throw and end the process without: it may be the lack of
// memory that is thrown.
extern "C" __cxxabiv1::__cxa_eh_globals* __cxxabiv1::__cxa_get_globals() noexcept
{
    return reinterpret_cast<__cxa_eh_globals*>(&*Velmar::s_exceptions);
}

extern "C" __cxxabiv1::__cxa_eh_globals* __cxxabiv1::__cxa_get_globals_fast() noexcept
{
    return __cxa_get_globals();
}
