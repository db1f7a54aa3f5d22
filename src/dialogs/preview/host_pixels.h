#pragma once

#include "host/records.h"

namespace Velmar {
class CSystemPort;
struct CPointD;
}  // namespace Velmar

namespace Project {

// Pixels as the host has delivered them: the colours, then the planes that hide parts of a layer.
struct HostPixels {
    char* data;
    int32_t rows;
    int32_t columns;
    int32_t rowBytes;
    int32_t planes;
    char* selection = nullptr;     // the record's mask, for a floating selection on the same area
    char* transparency = nullptr;  // the layer's in the record's input, where the planes don't tell it
};

// The host paints them, one for each pixel of the screen, with their corner at the point.
void DisplayHostPixels(const FilterRecord& record, const HostPixels& pixels, bool showsTransparency,
                       Velmar::CSystemPort& port, const Velmar::CPointD& corner);

}  // namespace Project
