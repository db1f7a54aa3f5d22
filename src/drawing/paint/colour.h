#pragma once
// Colours are 0x00RRGGBB. The system's calls take them the other way round.

#include "foundation/base/platform.h"

#include <cstdint>

namespace Velmar {

constexpr uint32_t kColour_Black = 0x000000;
constexpr uint32_t kColour_White = 0xFFFFFF;

// For text and background colours, brushes and pens: the nearest colour where the device has a palette.
constexpr COLORREF RgbToPaletteColorRef(uint32_t colour)
{
    return PALETTERGB(colour >> 16, colour >> 8, colour);
}

// The other way, opaque: 0xFFRRGGBB.
constexpr uint32_t ColorRefToArgb(COLORREF colour)
{
    return 0xFF000000 | GetRValue(colour) << 16 | GetGValue(colour) << 8 | GetBValue(colour);
}

}  // namespace Velmar
