// Where thread_local variables live: in room that the system gives every thread from its beginning. These
// routines take the place of those in the compiler's run-time library, which ask for memory at a thread's
// first touch of a variable, end the process when there is none, and free the variables of a thread that ends
// before they call their destructors. Here a touch can't fail, not even in a destructor or for the run-time
// library's own variables while an exception is thrown.

#include "foundation/base/platform.h"

#include <cstddef>
#include <cstdlib>
#include <cstring>

namespace {

constexpr size_t kRoomForVariables = 4096;  // several times of what ours and those of the libraries take
constexpr size_t kMostAlignment = 16;       // of what the system allocates
constexpr size_t kMostDestructors = 64;

struct Destructor {
    void (*destroy)(void*);
    void* variable;
};

struct Room {
    std::byte variables[kRoomForVariables];
    Destructor destructors[kMostDestructors];  // of the variables that have been made, the newest last
    size_t destructorCount;
};

// What the compiler notes about a variable.
struct Variable {
    size_t size;
    size_t alignment;
    size_t place;         // in every thread's room; 0 until one has touched it
    const void* initial;  // null for zeros
};

}  // namespace

// The system copies this section for every thread, and lists the copies by the number of the module.
[[gnu::section(".tls$")]] alignas(kMostAlignment) Room threadRoom = {};
extern "C" std::byte* _tls_start;
extern "C" ULONG _tls_index;

namespace {

SRWLOCK s_placesLock = SRWLOCK_INIT;
size_t s_placesEnd = 0;

Room& GetRoom()
{
    std::byte** copies;
    asm("movq %%gs:0x58, %0" : "=r"(copies));  // from the system's record of the thread
    const auto offset = reinterpret_cast<std::byte*>(&threadRoom) - reinterpret_cast<std::byte*>(&_tls_start);
    return *reinterpret_cast<Room*>(copies[_tls_index] + offset);
}

// There is always a byte before a variable. It tells whether the thread's own has its initial value.
size_t TakePlace(Variable& variable)
{
    AcquireSRWLockExclusive(&s_placesLock);
    if (!variable.place) {
        const size_t place = (s_placesEnd + variable.alignment) / variable.alignment * variable.alignment;
        s_placesEnd = place + variable.size;
        if (s_placesEnd > kRoomForVariables || variable.alignment > kMostAlignment)
            std::abort();  // whoever adds such a variable sees it at once
        __atomic_store_n(&variable.place, place, __ATOMIC_RELEASE);
    }
    ReleaseSRWLockExclusive(&s_placesLock);
    return variable.place;
}

// The system calls this when a thread begins or ends, and not for those that end with the process. It holds its
// loader's lock meanwhile: no destructor may wait for another thread.
void NTAPI HearOfThread(void*, DWORD reason, void*)
{
    if (reason != DLL_THREAD_DETACH)
        return;
    Room& room = GetRoom();
    while (room.destructorCount > 0) {
        const Destructor newest = room.destructors[--room.destructorCount];
        newest.destroy(newest.variable);
    }
    room = {};  // whoever still comes finds the variables as they were at first
}

// In the list of such functions, before those of the run-time library.
[[gnu::section(".CRT$XLBB"), gnu::used]] const PIMAGE_TLS_CALLBACK hearOfThread = HearOfThread;

}  // namespace

// The compiler calls this for the address of a variable.
extern "C" void* __emutls_get_address(Variable* variable)
{
    size_t place = __atomic_load_n(&variable->place, __ATOMIC_ACQUIRE);
    if (!place) [[unlikely]]
        place = TakePlace(*variable);
    std::byte* own = GetRoom().variables + place;
    if (variable->initial && own[-1] == std::byte{0}) {
        std::memcpy(own, variable->initial, variable->size);
        own[-1] = std::byte{1};
    }
    return own;
}

// And this when it has made one that has a destructor.
extern "C" int __cxa_thread_atexit(void (*destroy)(void*), void* variable, void* /*module*/)
{
    Room& room = GetRoom();
    if (room.destructorCount == kMostDestructors)
        return -1;
    room.destructors[room.destructorCount++] = {destroy, variable};
    return 0;
}
