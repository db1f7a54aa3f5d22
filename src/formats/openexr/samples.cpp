#include "formats/openexr/samples.h"

#include <algorithm>

namespace Project {

namespace {

float Limit(float sample)
{
    constexpr float kLargest = 65504;
    return std::clamp(sample, -kLargest, kLargest);
}

template <int32_t planes>
void ToFloats(const Imf::Rgba* pixels, int32_t width, float* samples)
{
    for (int32_t column = 0; column < width; ++column, ++pixels, samples += planes) {
        samples[0] = Limit(pixels->r);
        samples[1] = Limit(pixels->g);
        samples[2] = Limit(pixels->b);
        if constexpr (planes == 4)
            samples[3] = Limit(pixels->a);
    }
}

}  // namespace

void OpenEXRToFloats(const Imf::Rgba* pixels, int32_t width, int32_t planes, float* samples)
{
    if (planes == 3)
        ToFloats<3>(pixels, width, samples);
    else
        ToFloats<4>(pixels, width, samples);
}

void OpenEXRFromFloats(const float* samples, int32_t width, int32_t planes, int32_t alphaPlane,
                       Imf::Rgba* pixels)
{
    const bool isOpaque = alphaPlane == kOpenEXR_Opaque;
    for (int32_t column = 0; column < width; ++column, ++pixels, samples += planes)
        *pixels = {Limit(samples[0]), Limit(samples[1]), Limit(samples[2]),
                   isOpaque ? 1.0F : Limit(samples[alphaPlane])};
}

}  // namespace Project
