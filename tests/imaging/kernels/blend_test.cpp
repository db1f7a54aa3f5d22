#include "imaging/kernels/blend.h"
#include "imaging/kernels/convert.h"

#include "imaging/random_images.h"

#include <array>

using namespace Velmar;

namespace {

using Pixel = std::vector<int>;  // what all planes have at one place, or the bytes of a display pixel

int Times(int a, int b)
{
    return (a * b + 127) / 255;
}

Pixel GetPixel(const CPixelBuffer& buffer, int x, int y)
{
    Pixel pixel;
    if (buffer.pixelBits == 32) {
        const uint8_t* bytes = buffer.GetRow(0, y) + 4 * x;
        return Pixel(bytes, bytes + 4);
    }
    for (int plane = 0; plane < buffer.GetPlaneCount(); ++plane)
        pixel.push_back(buffer.GetRow(plane, y)[x]);
    return pixel;
}

class PixBlend : public RandomImages {
protected:
    CMemoryPixmap MakeNoise(int depth, int planes)
    {
        CMemoryPixmap image(depth, kWidth, kHeight, planes);
        FillWithNoise(image);
        // Opaque and transparent places are special.
        for (int x = 0; x < 20; ++x)
            image.GetWholePixelBuffer().GetRow(planes - 1, 0)[x] = x < 10 ? 255 : 0;
        return image;
    }

    // expected(pixel of the destination before, pixels of the sources ...)
    template <class Kernel, class Expected, class... Sources>
    void Check(CMemoryPixmap destination, Kernel kernel, Expected expected, const Sources&... sources)
    {
        const CMemoryPixmap before = destination;
        kernel(destination, sources...);
        for (int y = 0; y < kHeight; ++y) {
            for (int x = 0; x < kWidth; ++x)
                ASSERT_EQ(GetPixel(destination.GetWholePixelBuffer(), x, y),
                          expected(GetPixel(before.GetWholePixelBuffer(), x, y),
                                   GetPixel(sources.GetWholePixelBuffer(), x, y)...));
        }
    }

    static constexpr int kWidth = 67, kHeight = 9;
};

// Hands a kernel over pixel buffers whole images.
template <class... Parameters>
auto OnWhole(void (*kernel)(Parameters...))
{
    return [=](const auto&... images) { kernel(images.GetWholePixelBuffer()...); };
}

template <class Destination>
auto OnRects(void (*kernel)(const CBasicPixmap&, Destination&, const CRectI&, const CRectI&))
{
    return [=](auto& destination, const auto& source) {
        kernel(source, destination, source.GetBounds(), destination.GetBounds());
    };
}

}  // namespace

TEST_F(PixBlend, ProductsAreRoundedToTheNearest)
{
    for (int a = 0; a < 256; ++a) {
        for (int b = 0; b < 256; ++b)
            ASSERT_EQ(BlendProduct(a, b), Times(a, b));
    }
}

TEST_F(PixBlend, TakesDisplayPixelsIntoPlanes)
{
    const auto grey = MakeNoise(8, 1), alpha = MakeNoise(8, 1), display = MakeNoise(32, 1);
    const auto twoPlanes = MakeNoise(8, 2), fourPlanes = MakeNoise(8, 4);
    Check(
        twoPlanes, OnWhole(PixMergeRows),
        [](Pixel, Pixel s, Pixel a) {
            return Pixel{255 - s[0], a[0]};
        },
        grey, alpha);
    Check(
        twoPlanes, OnWhole(PixBlendRows),
        [](Pixel, Pixel s, Pixel a) {
            return Pixel{Times(a[0], 255 - s[0]), a[0]};
        },
        grey, alpha);
    Check(
        fourPlanes, OnWhole(PixMergeRowsMasked),
        [](Pixel, Pixel s, Pixel a) {
            return Pixel{s[2], s[1], s[0], a[0]};
        },
        display, alpha);
    Check(
        fourPlanes, OnWhole(PixBlendRowsAlpha),
        [](Pixel, Pixel s, Pixel a) {
            return Pixel{Times(a[0], s[2]), Times(a[0], s[1]), Times(a[0], s[0]), a[0]};
        },
        display, alpha);
    Check(twoPlanes, OnWhole(PixBlendRow), [](Pixel d) { return Pixel{Times(d[1], d[0]), d[1]}; });
    Check(
        display,
        [](CMemoryPixmap& pixels, const CMemoryPixmap& alpha) {
            PixApplyAlphaPlane(alpha, pixels, alpha.GetBounds(), pixels.GetBounds());
        },
        [](Pixel d, Pixel a) {
            return Pixel{Times(a[0], d[0]), Times(a[0], d[1]), Times(a[0], d[2]), a[0]};
        },
        alpha);
}

TEST_F(PixBlend, MixesUnderAMask)
{
    const auto first = MakeNoise(8, 3), second = MakeNoise(8, 3), mask = MakeNoise(8, 1);
    const auto mix = [](int p, int q, int m) {
        return m == 255 ? q : m == 0 ? p : Times(255 - m, p) + Times(m, q);
    };
    const auto mixed = [=](Pixel p, Pixel q, Pixel m) {
        return Pixel{mix(p[0], q[0], m[0]), mix(p[1], q[1], m[0]), mix(p[2], q[2], m[0])};
    };
    static constexpr uint8_t kRed[] = {250, 20, 10}, kBlue[] = {0, 40, 255};
    const Pixel red(kRed, kRed + 3), blue(kBlue, kBlue + 3);
    Check(
        first, OnWhole(PixMix), [=](Pixel, Pixel p, Pixel q, Pixel m) { return mixed(p, q, m); }, first,
        second, mask);
    for (const bool inverts : {false, true})
        Check(
            first,
            [=](const auto& to, const auto& from, const auto& under) {
                PixMixColour(to.GetWholePixelBuffer(), kRed, from.GetWholePixelBuffer(),
                             under.GetWholePixelBuffer(), inverts);
            },
            [=](Pixel, Pixel q, Pixel m) { return mixed(red, q, {inverts ? 255 - m[0] : m[0]}); }, second,
            mask);
    Check(
        first,
        [](const auto& to, const auto& under) {
            PixMixColours(to.GetWholePixelBuffer(), kRed, kBlue, under.GetWholePixelBuffer());
        },
        [=](Pixel, Pixel m) { return mixed(red, blue, m); }, mask);
}

TEST_F(PixBlend, MapsSamples)
{
    const auto image = MakeNoise(8, 2), other = MakeNoise(8, 2);
    uint8_t table[256];
    for (int i = 0; i < 256; ++i)
        table[i] = static_cast<uint8_t>(i * 7);
    const auto looked = [&](Pixel p) { return Pixel{table[p[0]], table[p[1]]}; };
    Check(
        image, [&](auto& to) { PixApplyTable(to.GetWholePixelBuffer(), table); }, looked);
    Check(
        image,
        [&](auto& to, auto& from) {
            PixMapThroughTable(to.GetWholePixelBuffer(), from.GetWholePixelBuffer(), table);
        },
        [&](Pixel, Pixel from) { return looked(from); }, other);
    Check(
        image, [](auto& to) { PixApplyTableRow(to.GetWholePixelBuffer(), 102); },
        [](Pixel p) {
            return Pixel{Times(102, p[0]), Times(102, p[1])};
        });
    Check(
        image, OnWhole(PixAverage8),
        [](Pixel d, Pixel s) {
            return Pixel{(d[0] + s[0]) / 2, (d[1] + s[1]) / 2};
        },
        other);
}

TEST_F(PixBlend, ConvertsForPorts)
{
    const auto display = MakeNoise(32, 1), grey = MakeNoise(8, 1), greyAlpha = MakeNoise(8, 2);
    const auto rgb = MakeNoise(8, 3), rgba = MakeNoise(8, 4);
    Check(
        grey, OnRects(PixInvertPlane8), [](Pixel, Pixel s) { return Pixel{255 - s[0]}; }, rgb);
    Check(
        display, OnRects(PixBlendPlane8),
        [](Pixel, Pixel s) {
            const int shade = Times(s[1], s[0]);
            return Pixel{shade, shade, shade, s[1]};
        },
        greyAlpha);
    Check(
        display, OnRects(PixPlanesToBGRA),
        [](Pixel d, Pixel s) {
            return Pixel{s[2], s[1], s[0], d[3]};
        },
        rgb);
    Check(
        display, OnRects(PixBlendPlanesToBGRA),
        [](Pixel, Pixel s) {
            return Pixel{Times(s[3], s[2]), Times(s[3], s[1]), Times(s[3], s[0]), s[3]};
        },
        rgba);
    Check(
        display, OnRects(PixBlendPlanesToBGRA), [](Pixel d, Pixel) { return d; }, rgb);  // no alpha there
}

TEST_F(PixBlend, ConvertsImagesOfAnyTiling)
{
    for (int round = 0; round < 100; ++round) {
        const int width = Pick(1, 60), height = Pick(1, 60), planes = round % 5 + 1;
        const auto source = MakeImage(8, width, height, planes);
        const auto destination = MakeImage(32, width, height, 1);
        const CRectI from = source->GetBounds(), to = destination->GetBounds();
        const bool hasAlpha = round % 2;
        (hasAlpha ? PixConvertToBGRA : PixConvertToBGR0)(*destination, *source);
        Samples samples(*source), result(*destination);
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const auto at = [&](int plane) { return samples.At(plane, from.left + x, from.top + y); };
                const bool isGrey = planes < 3;
                uint32_t alpha = hasAlpha ? 255 : 0;
                if (hasAlpha && planes != 1 && planes != 3)
                    alpha = at(isGrey ? 1 : 3);
                const uint32_t red = at(0), green = at(isGrey ? 0 : 1), blue = at(isGrey ? 0 : 2);
                ASSERT_EQ(result.At(0, to.left + x, to.top + y), alpha << 24 | red << 16 | green << 8 | blue);
            }
        }
    }
}

TEST_F(PixBlend, ConvertsBetweenColourModels)
{
    using Colour = std::array<uint8_t, 3>;
    const struct {
        void (*convert)(uint8_t&, uint8_t&, uint8_t&);
        Colour from;
        Colour to;
    } cases[] = {
        {PixHSBToRGB, {0, 255, 255}, {255, 1, 0}},     {PixHSBToRGB, {43, 255, 255}, {254, 255, 0}},
        {PixHSBToRGB, {128, 0, 200}, {200, 200, 200}}, {PixRGBToHSB, {255, 0, 0}, {0, 255, 255}},
        {PixRGBToHSB, {0, 255, 0}, {85, 255, 255}},    {PixRGBToHSB, {255, 0, 255}, {213, 255, 255}},
        {PixRGBToHSB, {128, 128, 128}, {0, 0, 128}},   {PixRGBToHSB, {0, 0, 0}, {0, 0, 0}},
    };
    for (auto [convert, colour, to] : cases) {
        convert(colour[0], colour[1], colour[2]);
        EXPECT_EQ(colour, to);
    }
}

TEST_F(PixBlend, DoesNothingWithEmptyBuffers)
{
    const CMemoryPixmap image(8, 3, 3, 4);
    const CPixelBuffer nothing = image.GetClippedPixelBuffer({3, 0, 9, 9});
    PixBlendRow(nothing);
    PixMergeRowsMasked(nothing, nothing, nothing);
    PixMix(nothing, nothing, nothing, nothing);
    PixRGBToHSBBuffer(nothing);
    PixMaxOfPlanes(nothing, nothing);
    PixGreyToPlanes(nothing, nothing);
}
