#pragma once

#include <cstdint>

namespace Project {

// Where the host has put the pixels of a rectangle.
struct PixelBlock {
    template <typename Sample>
    Sample* Row(int32_t row) const
    {
        return reinterpret_cast<Sample*>(data + int64_t{row} * rowBytes);
    }

    char* data;  // of its first pixel
    int32_t rowBytes;
    int32_t columnBytes;
};

}  // namespace Project
