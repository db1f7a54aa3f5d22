#include "standin/host/modes.h"

#include <algorithm>
#include <cctype>

namespace StandIn {

namespace {

constexpr ModeInfo kModes[] = {
    {kMode_Bitmap, 1, 1, "Bitmap", "BitmapMode"},
    {kMode_GrayScale, 8, 1, "GrayScale", "GrayScaleMode"},
    {kMode_IndexedColor, 8, 1, "IndexedColor", "IndexedMode"},
    {kMode_RGBColor, 8, 3, "RGBColor", "RGBMode"},
    {kMode_CMYKColor, 8, 4, "CMYKColor", "CMYKMode"},
    {kMode_HSLColor, 8, 3, "HSLColor", "HSLMode"},
    {kMode_HSBColor, 8, 3, "HSBColor", "HSBMode"},
    {kMode_Multichannel, 8, 0, "Multichannel", "MultichannelMode"},
    {kMode_Duotone, 8, 1, "Duotone", "DuotoneMode"},
    {kMode_LabColor, 8, 3, "LABColor", "LabMode"},
    {kMode_Gray16, 16, 1, "GrayScale", "Gray16Mode"},
    {kMode_RGB48, 16, 3, "RGBColor", "RGB48Mode"},
    {kMode_Lab48, 16, 3, "LABColor", "Lab48Mode"},
    {kMode_CMYK64, 16, 4, "CMYKColor", "CMYK64Mode"},
    {kMode_DeepMultichannel, 16, 0, "Multichannel", "DeepMultichannelMode"},
    {kMode_Duotone16, 16, 1, "Duotone", "Duotone16Mode"},
    {kMode_RGB96, 32, 3, "RGBColor", "RGB96Mode"},
    {kMode_Gray32, 32, 1, "GrayScale", "Gray32Mode"},
};

bool BeginsWith(std::string_view text, std::string_view beginning)
{
    const auto isSame = [](char a, char b) {
        return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b));
    };
    return !beginning.empty() && text.size() >= beginning.size() &&
           std::ranges::equal(text.substr(0, beginning.size()), beginning, isSame);
}

}  // namespace

const ModeInfo& InfoOf(ImageMode mode)
{
    return kModes[mode];
}

const ModeInfo* FindMode(std::string_view name, int32_t depth)
{
    const auto fits = [&](const ModeInfo& info) {
        return info.depth == depth && BeginsWith(info.name, name);
    };
    const auto* info = std::ranges::find_if(kModes, fits);
    return info == std::end(kModes) ? nullptr : info;
}

ImageMode UsualMode(int32_t planes, int32_t depth)
{
    const char* name = planes <= 2   ? "GrayScale"
                       : planes <= 4 ? "RGBColor"
                       : planes == 5 ? "CMYKColor"
                                     : "Multichannel";
    const ModeInfo* info = FindMode(name, depth);
    return info ? info->mode : kMode_RGB96;
}

}  // namespace StandIn
