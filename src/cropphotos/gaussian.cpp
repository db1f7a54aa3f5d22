#include "cropphotos/gaussian.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace CropPhotos {

namespace {

constexpr float kHalfSpan = 2.5f;  // standard deviations on each side of the centre

// The place of a tap in standard deviations.
float TapPosition(int32_t index, int32_t radius)
{
    return index * (2 * kHalfSpan / (2 * radius)) - kHalfSpan;
}

void Divide(std::vector<float>& taps, float divisor)
{
    for (float& tap : taps)
        tap /= divisor;
}

IntegerKernel ToIntegers(const std::vector<float>& taps)
{
    float largest = 0;
    for (const float tap : taps)
        largest = std::max(largest, std::fabs(tap));
    const double scale = 100.0 / (largest > 0 ? largest : 1.0f);
    IntegerKernel kernel;
    kernel.inverseScale = 1.0 / scale;
    kernel.taps.reserve(taps.size());
    for (const float tap : taps)
        kernel.taps.push_back(static_cast<int16_t>(std::lround(tap * scale)));
    return kernel;
}

}  // namespace

std::vector<float> GaussianKernel(int32_t radius)
{
    std::vector<float> taps(2 * radius + 1);
    for (int32_t i = 0; i <= 2 * radius; ++i) {
        const float position = TapPosition(i, radius);
        taps[i] = std::exp(-0.5f * position * position);
    }
    Divide(taps, std::accumulate(taps.begin(), taps.end(), 0.0f));
    return taps;
}

IntegerKernel IntegerGaussianKernel(int32_t radius)
{
    return ToIntegers(GaussianKernel(radius));
}

DerivativeKernels GaussianDerivativeKernels(int32_t radius)
{
    DerivativeKernels kernels;
    kernels.gaussian = GaussianKernel(radius);
    kernels.derivative.resize(kernels.gaussian.size());
    for (int32_t i = 0; i <= 2 * radius; ++i)
        kernels.derivative[i] = -TapPosition(i, radius) * kernels.gaussian[i];
    const auto begin = kernels.derivative.begin();
    Divide(kernels.derivative, std::accumulate(begin, begin + radius, 0.0f));
    return kernels;
}

IntegerDerivativeKernels IntegerGaussianDerivativeKernels(int32_t radius)
{
    const DerivativeKernels kernels = GaussianDerivativeKernels(radius);
    return {ToIntegers(kernels.gaussian), ToIntegers(kernels.derivative)};
}

}  // namespace CropPhotos
