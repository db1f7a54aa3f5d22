#pragma once
// One frame of an animation file: indexes, grey levels, colours with or without alpha, or depths, which are
// shown as grey levels. Files are written with a single frame.

#include "formats/common/bands.h"
#include "formats/common/depth_range.h"
#include "formats/common/file.h"
#include "formats/common/main.h"
#include "formats/common/packets.h"

namespace Project {

struct ElectricImageFrame {
    enum Type : uint8_t { kColors, kIndexes, kDepths };

    int32_t PixelBits() const { return colorBits + alphaBits; }

    uint8_t colorBits = 0;
    uint8_t type = kColors;
    Rect16 area = {};
    uint8_t packing = 0;
    uint8_t alphaBits = 0;
    uint32_t dataSize = 0;
    uint16_t colorCount = 0;  // entries of its colour table
};

struct ElectricImageGlobals : FormatGlobals {
    struct Run {
        HostFile file;
        ElectricImageFrame frame;
        int64_t dataPosition = 0;
        Bands bands;
        WorkBuffer<uint8_t> fileRow;
        PacketReader packets;
        DepthRange depths;
    } run;
};

ResultCode ElectricImageMain(ElectricImageGlobals& globals, int16_t selector);

ResultCode ElectricImageReadStart(ElectricImageGlobals& globals);
ResultCode ElectricImageReadContinue(ElectricImageGlobals& globals);

ResultCode ElectricImageWriteStart(ElectricImageGlobals& globals);
ResultCode ElectricImageWriteContinue(ElectricImageGlobals& globals);
ResultCode ElectricImageWriteFinish(ElectricImageGlobals& globals);

// Tells the user, unless the run is silent, and answers the error. The text is a localisation key.
ResultCode ElectricImageReportError(const ElectricImageGlobals& globals, const char* text, ResultCode error);

// Asks which of the frames to open; the first is 1. kUserCancelled when the user wants none.
ResultCode RunElectricImageFormatDialog(ElectricImageGlobals& globals, uint32_t frameCount, int32_t& frame);

}  // namespace Project
