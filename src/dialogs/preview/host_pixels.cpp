#include "dialogs/preview/host_pixels.h"

#include "host/bridge/lumeno_plugin.h"

#include <vector>

namespace Project {

namespace {

constexpr int32_t kPlainMask = 0;
constexpr int32_t kInvertedMask = 4;

// The host takes deep samples under the names of the 8-bit modes; the steps tell the depth.
int32_t DisplayMode(int32_t imageMode)
{
    switch (imageMode) {
    case kMode_Gray16:
    case kMode_Gray32:
        return kMode_GrayScale;
    case kMode_RGB48:
    case kMode_RGB96:
        return kMode_RGBColor;
    case kMode_Lab48:
        return kMode_LabColor;
    case kMode_CMYK64:
        return kMode_CMYKColor;
    case kMode_DeepMultichannel:
        return kMode_Multichannel;
    default:
        return imageMode;
    }
}

}  // namespace

void DisplayHostPixels(const FilterRecord& record, const HostPixels& pixels, bool showsTransparency,
                       Velmar::CSystemPort& port, const Velmar::CPointD& corner)
{
    const int32_t sampleBytes = record.depth / 8;
    PixelMap map = {};
    map.version = 3;
    map.bounds = {0, 0, pixels.rows, pixels.columns};
    map.imageMode = DisplayMode(record.imageMode);
    map.rowBytes = pixels.rowBytes;
    map.columnBytes = pixels.planes * sampleBytes;
    map.planeBytes = sampleBytes;
    map.data = pixels.data;

    std::vector<PixelMask> masks;
    if (pixels.selection)
        masks.push_back({nullptr, pixels.selection, record.maskRowBytes, 1, kPlainMask});
    if (pixels.transparency)
        masks.push_back({nullptr, pixels.transparency, record.inRowBytes, record.inColumnBytes, kPlainMask});
    if (!record.isFloating && record.inLayerPlanes) {
        const int32_t firstMask = record.inLayerPlanes + record.inTransparencyMask;
        const int32_t firstInverted = firstMask + record.inLayerMasks;
        const int32_t firstShown = showsTransparency ? record.inLayerPlanes : firstMask;
        for (int32_t plane = firstShown; plane < pixels.planes; ++plane)
            masks.push_back({nullptr, map.data + plane * sampleBytes, map.rowBytes, map.columnBytes,
                             plane < firstInverted ? kPlainMask : kInvertedMask});
    }
    for (size_t i = 1; i < masks.size(); ++i)
        masks[i - 1].next = &masks[i];
    map.masks = masks.empty() ? nullptr : masks.data();
    Velmar::CLumenoPlugin::Current()->DisplayPixels(map, port, corner);
}

}  // namespace Project
