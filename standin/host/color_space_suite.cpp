/*
 * Converts colours in place between RGB, HSB and HSL, with samples of 8 or 16 bits. Every
 * conversion goes through RGB: Convert picks the step to it, ConvertTo the step from it, and
 * ConvertAll runs the two on each colour as floats from 0 to 1. Both choices fall before the loop,
 * so that the loop itself holds no test of the colour space.
 */
#include "standin/host/color_space_suite.h"

#include "foundation/base/vector_kernel.h"
#include "standin/host/colors.h"

namespace StandIn {

namespace {

// The sample that stands for 1, so 16 bits end at 32768 and not at 65535.
template <typename Sample>
constexpr float kFull = 255;
template <>
constexpr float kFull<uint16_t> = 32768;

// Fills the place of a step where one side is RGB already.
Color Same(const Color& color)
{
    return color;
}

template <Color (*toRgb)(const Color&), Color (*fromRgb)(const Color&), typename Sample>
void ConvertAll(Sample (*colors)[4], int32_t count)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        constexpr float full = kFull<Sample>;
        for (int32_t i = 0; i < count; ++i) {
            Sample* const color = colors[i];
            const Color converted = fromRgb(toRgb({color[1] / full, color[2] / full, color[3] / full}));
            // The cast cuts off, so the half makes it round: 0.5 in 8 bits is 127.5 and becomes
            // 128. Sample 0 of the colour stays as it was.
            color[1] = static_cast<Sample>(converted.first * full + 0.5f);
            color[2] = static_cast<Sample>(converted.second * full + 0.5f);
            color[3] = static_cast<Sample>(converted.third * full + 0.5f);
        }
    });
}

template <Color (*toRgb)(const Color&), typename Sample>
bool ConvertTo(int32_t space, Sample (*colors)[4], int32_t count)
{
    if (space == ColorSpaceSuite::kRGB)
        ConvertAll<toRgb, Same>(colors, count);
    else if (space == ColorSpaceSuite::kHSB)
        ConvertAll<toRgb, HsbFromRgb>(colors, count);
    else if (space == ColorSpaceSuite::kHSL)
        ConvertAll<toRgb, HslFromRgb>(colors, count);
    else
        return false;
    return true;
}

// Filters call this for each row of theirs, also on threads of their own.
template <typename Sample>
int32_t Convert(int32_t from, int32_t to, Sample (*colors)[4], int32_t count)
{
    const bool isKnown = from == ColorSpaceSuite::kRGB   ? ConvertTo<Same>(to, colors, count)
                         : from == ColorSpaceSuite::kHSB ? ConvertTo<RgbFromHsb>(to, colors, count)
                         : from == ColorSpaceSuite::kHSL ? ConvertTo<RgbFromHsl>(to, colors, count)
                                                         : false;
    // With an unknown code on either side no colour has been touched.
    return isKnown ? kNoError : kParameterError;
}

}  // namespace

const ColorSpaceSuite* TheColorSpaceSuite()
{
    static const ColorSpaceSuite suite = {
        .blank = {}, .convert8 = Convert<uint8_t>, .convert16 = Convert<uint16_t>};
    return &suite;
}

}  // namespace StandIn
