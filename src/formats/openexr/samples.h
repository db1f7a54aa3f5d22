#pragma once
// Between the library's pixels of 16-bit samples and the host's of 32 bits. What is too large for 16 bits
// becomes the largest that isn't; what is no number stays none.

#include <ImfRgba.h>

#include <cstdint>

namespace Project {

// Three planes, or four with the alpha.
void OpenEXRToFloats(const Imf::Rgba* pixels, int32_t width, int32_t planes, float* samples);

// The alpha is in the given plane; without one it is 1.
constexpr int32_t kOpenEXR_Opaque = -1;
void OpenEXRFromFloats(const float* samples, int32_t width, int32_t planes, int32_t alphaPlane,
                       Imf::Rgba* pixels);

}  // namespace Project
