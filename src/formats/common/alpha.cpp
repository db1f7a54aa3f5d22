#include "formats/common/alpha.h"

#include <cstring>

namespace Project {

void AddOpaqueAlpha(const char* from, char* to, int32_t width)
{
    // Four bytes at a time, which the last pixel doesn't have.
    for (int32_t column = 0; column + 1 < width; ++column, from += 3, to += 4) {
        uint32_t pixel;
        std::memcpy(&pixel, from, 4);
        pixel |= 0xFF000000;
        std::memcpy(to, &pixel, 4);
    }
    std::memcpy(to, from, 3);
    to[3] = '\xFF';
}

}  // namespace Project
