// How fast the kernels are: tools/wine.sh build/release/tests.exe --gtest_also_run_disabled_tests
// --gtest_filter='ImagingSpeed*'. Every line says how many samples a nanosecond takes in the destination, or,
// where an image shrinks, in the source.

#include "imaging/kernels/blend.h"
#include "imaging/kernels/convert.h"
#include "imaging/kernels/copy.h"
#include "imaging/scale/pixmap_scaler.h"

#include <chrono>
#include <cstdio>
#include <cstring>
#include <functional>
#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// Keeps the shortest of 15 runs, because interruptions and cold caches only make a run longer. 48
// million samples in 12 million nanoseconds print as 4.00 samples/ns.
void Measure(const char* name, double samples, const std::function<void()>& work)
{
    using Clock = std::chrono::steady_clock;
    double best = 1e30;
    for (int i = 0; i < 15; ++i) {
        const auto start = Clock::now();
        work();
        best = std::min(best, std::chrono::duration<double, std::nano>(Clock::now() - start).count());
    }
    std::printf("%-28s %6.2f samples/ns\n", name, samples / best);
}

}  // namespace

TEST(ImagingSpeed, DISABLED_Kernels)
{
    constexpr int kWidth = 4000, kHeight = 3000;
    // This is one plane, 12 million samples. Work on four planes or on 32-bit pixels counts four
    // times as many.
    constexpr double kSamples = double(kWidth) * kHeight;
    CMemoryPixmap rgba(8, kWidth, kHeight, 4), other(8, kWidth, kHeight, 4), display(32, kWidth, kHeight, 1);
    CMemoryPixmap grey(8, kWidth, kHeight, 1);
    // Filling the images first also keeps the first measurements from paying for memory that has
    // not been touched yet.
    PixFillPixmap(rgba, "abcd");
    PixFillPixmap(other, "efgh");
    PixFillPixmap(grey, "i");
    display.Clear();
    const CRectI bounds = rgba.GetBounds();
    // The lines share their images, so moving one changes the pixels that later ones work on.
    Measure("memcpy", 4 * kSamples,
            [&] { std::memcpy(rgba.GetBaseAddress(), other.GetBaseAddress(), 4 * kWidth * kHeight); });
    Measure("copy", 4 * kSamples, [&] { PixCopyPixmap(rgba, other); });
    Measure("fill 8", 4 * kSamples, [&] { PixFillPixmap(rgba, "abcd"); });
    Measure("fill 32", 4 * kSamples, [&] { PixFillPixmap(display, "abcd"); });
    Measure("invert", 4 * kSamples, [&] { PixInvertPixmap(rgba); });
    Measure("convert to BGRA", 4 * kSamples, [&] { PixConvertToBGRA(display, rgba); });
    Measure("premultiply to BGRA", 4 * kSamples,
            [&] { PixBlendPlanesToBGRA(rgba, display, bounds, bounds); });
    Measure("apply alpha plane", 4 * kSamples, [&] { PixApplyAlphaPlane(grey, display, bounds, bounds); });
    Measure("split BGRA", 4 * kSamples, [&] {
        PixBlendRowsAlpha(rgba.GetWholePixelBuffer(), display.GetWholePixelBuffer(),
                          grey.GetWholePixelBuffer());
    });
    Measure("fade", 4 * kSamples, [&] { PixApplyTableRow(rgba.GetWholePixelBuffer(), 102); });

    // The first four sizes shrink both ways, the last two only the width or only the height. The
    // samples counted are those of the large source, whatever the target size.
    for (const auto& [width, height] :
         {std::pair{2000, 1500}, {1333, 1000}, {500, 375}, {100, 75}, {1333, 3000}, {4000, 1000}}) {
        CMemoryPixmap small(8, width, height, 1);
        char name[40];
        // The longest name, such as 4000x3000 to 2000x1500, has 22 characters and fits both the
        // buffer and the printed column.
        std::snprintf(name, sizeof name, "4000x3000 to %dx%d", width, height);
        Measure(name, kSamples, [&] { PixScalePixmap(small, grey, kSample_UInt8); });
    }
    // Now the large image is the destination, so kSamples is again the right count. The last two
    // sizes stretch in one direction only.
    for (const auto& [width, height] :
         {std::pair{2000, 1500}, {1333, 1000}, {500, 375}, {1000, 3000}, {4000, 750}}) {
        CMemoryPixmap small(8, width, height, 1);
        PixFillPixmap(small, "a");
        char name[40];
        std::snprintf(name, sizeof name, "%dx%d to 4000x3000", width, height);
        Measure(name, kSamples, [&] { PixScalePixmap(grey, small, kSample_UInt8); });
    }
}
