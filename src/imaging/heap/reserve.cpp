/*
 * Answers false whatever the size, so nothing is ever reserved here.
 */
#include "foundation/memory/memory.h"

namespace Velmar {

bool ReserveFromVirtualHeap(uint64_t)
{
    return false;
}

}  // namespace Velmar
