#pragma once
// The kinds of samples that the host delivers, by the record's depth.

#include <cstdint>
#include <type_traits>

namespace Project {

template <typename Sample>
constexpr Sample kFullScale = std::is_floating_point_v<Sample> ? 1
                              : sizeof(Sample) == 1            ? 255
                                                               : 32768;

// Calls work(Sample()) with the type of the samples.
template <typename Work>
auto WithSampleType(int32_t depth, const Work& work)
{
    if (depth == 8)
        return work(uint8_t());
    return depth == 16 ? work(uint16_t()) : work(float());
}

}  // namespace Project
