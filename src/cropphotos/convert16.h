#pragma once
// The detector knows bytes only: a document with 16 bits a sample is copied for it.

#include "cropphotos/globals.h"

#include <span>

namespace CropPhotos {

struct ConversionData {
    const CropGlobals& globals;
    GenProgress* progress;
};

// The task that the host runs: copies all planes and the transparency. The context is a ConversionData, the
// answer a RunCode.
int32_t ConvertSixteenBitSource(void* context);

// Each plane of the image gets the samples of its port. The buffers, of 16 and 8 bits, hold a tile.
DetectorCode ConvertPlanesToEightBit(std::span<const ChannelPort> ports, const CropRect& area, TileSize tile,
                                     const CropBuffer& samples, const CropBuffer& bytes, An8BitImage& image,
                                     const PortSuite* suite, GenProgress* progress);

// The host's white is 32768.
void ConvertRows16To8(const uint16_t* source, uint8_t* target, int32_t rows, int32_t columns,
                      int32_t sourceStride, int32_t targetStride);

}  // namespace CropPhotos
