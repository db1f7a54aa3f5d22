#pragma once
// Puts routines of ours in the place of those that a library, or this program itself, takes from the system.

#include <span>

namespace StandIn {

struct Import {
    const char* name;
    void* routine;  // which is called instead
};

void ReplaceImports(void* library, std::span<const Import> replacements);

template <typename Function>
void* AddressOf(Function* function)
{
    return reinterpret_cast<void*>(function);
}

}  // namespace StandIn
