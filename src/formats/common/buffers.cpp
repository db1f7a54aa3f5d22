#include "formats/common/buffers.h"

#include <limits>

namespace Project {

int64_t SizeOf(std::initializer_list<int64_t> factors)
{
    int64_t size = 1;
    for (const int64_t factor : factors) {
        if (__builtin_mul_overflow(size, factor, &size))
            return std::numeric_limits<int64_t>::max();
    }
    return size;
}

}  // namespace Project
