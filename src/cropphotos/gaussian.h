#pragma once
// The filter kernels of the photo detector. A kernel of radius r has 2r + 1 taps and spans five standard
// deviations. Pixels are summed up in whole numbers, so every order of the sums gives the same pixels.

#include <cstdint>
#include <vector>

namespace CropPhotos {

// The taps of a kernel scaled so that the largest is 100, and rounded. A sum of pixels times taps becomes the
// filtered value by multiplication with the inverse scale.
struct IntegerKernel {
    std::vector<int16_t> taps;
    double inverseScale = 0;

    int32_t Radius() const { return static_cast<int32_t>(taps.size() / 2); }
    // The taps from the centre outwards to the side of the larger coordinates.
    const int16_t* Centre() const { return taps.data() + Radius(); }
};

struct DerivativeKernels {
    std::vector<float> gaussian;
    std::vector<float> derivative;
};

struct IntegerDerivativeKernels {
    IntegerKernel gaussian;
    IntegerKernel derivative;
};

// The taps add up to 1. The radius is at least 1.
std::vector<float> GaussianKernel(int32_t radius);
IntegerKernel IntegerGaussianKernel(int32_t radius);

// The derivative is positive at the smaller coordinates, where its taps add up to 1.
DerivativeKernels GaussianDerivativeKernels(int32_t radius);
IntegerDerivativeKernels IntegerGaussianDerivativeKernels(int32_t radius);

}  // namespace CropPhotos
