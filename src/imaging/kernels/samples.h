#pragma once
// The loops of the pixel kernels. A kernel says what happens at one place; these take it to all places, many
// at once where the processor can. So what it writes is read at no other place.

#include "foundation/base/vector_kernel.h"
#include "imaging/pixmap/pixel_buffer.h"

#include <cstdint>

namespace Velmar {

// A sample of an image that the system draws: in memory its bytes are blue, green, red and alpha.
using DisplayPixel = uint32_t;

constexpr DisplayPixel MakeDisplayPixel(uint8_t blue, uint8_t green, uint8_t red, uint8_t alpha)
{
    return blue | green << 8 | red << 16 | static_cast<uint32_t>(alpha) << 24;
}

// Calls the function with a zero of the type that holds a sample of so many bits, or not at all.
template <class Function>
void WithSampleType(int32_t depth, Function&& function)
{
    switch (depth) {
    case 8:
        return function(uint8_t());
    case 16:
        return function(uint16_t());
    case 32:
        return function(uint32_t());
    }
}

// function(sample &...): what the planes have at one place of the buffer's extent.
template <class Function, class... Samples>
void ForEachPixel(const CPixelBuffer& extent, Function function, PixelPlane<Samples>... planes)
{
    const int32_t width = extent.width;
    const int32_t height = extent.height;
    RunVectorKernel([=]() VECTOR_KERNEL {
        const auto mapRow = [=](Samples*... rows) VECTOR_KERNEL {
#pragma GCC ivdep
            for (int32_t x = 0; x < width; ++x)
                function(rows[x]...);
        };
        for (int32_t y = 0; y < height; ++y)
            mapRow(planes.GetRow(y)...);
    });
}

// function(destination sample &, source samples ...), plane by plane of the destination.
template <class Sample = uint8_t, class Function, class... Sources>
void ForEachSample(const CPixelBuffer& destination, Function function, const Sources&... sources)
{
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i)
        ForEachPixel(destination, function, destination.GetPlane<Sample>(i),
                     sources.template GetPlane<Sample>(i)...);
}

}  // namespace Velmar
