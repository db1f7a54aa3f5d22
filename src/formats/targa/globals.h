#pragma once
// Truevision files: grey, indexed and colour pictures of 8 to 32 bits a pixel, raw or run-length encoded.
// They carry the host's image resources.

#include "formats/common/bands.h"
#include "formats/common/file.h"
#include "formats/common/main.h"
#include "formats/common/packets.h"

namespace Project {

enum TargaImageType : uint8_t {
    kTarga_Indexed = 1,
    kTarga_Color = 2,
    kTarga_Grey = 3,
    kTarga_RunLength = 8,  // on top of the others
};

constexpr int64_t kTargaHeaderBytes = 18;
constexpr int64_t kTargaFooterBytes = 26;
constexpr char kTargaSignature[] = "TRUEVISION-XFILE.";  // and its zero
constexpr uint16_t kTargaResourcesTag = 20;

// What the host keeps with the document, for colour pictures.
struct TargaOptions {
    PictureNeeds chosenFor = {};  // the depth, for the save that comes
    int32_t bitsPerPixel = 24;
    KeptFlag isRunLength = false;
};

struct TargaGlobals : FormatGlobals {
    struct Run {
        HostFile file;
        Bands bands;
        LentBuffer fileRow;  // where rows differ from the host's
        int64_t fileRowBytes = 0;
        int32_t bitsPerPixel = 0;
        bool isIndexed = false;
        bool isRunLength = false;

        // For reading.
        PacketReader packets;
        bool isRightToLeft = false;
        int64_t dataEnd = 0;  // nothing behind it belongs to the picture
        LentHandle resources;
    } run;
};

ResultCode TargaMain(TargaGlobals& globals, int16_t selector);

ResultCode TargaReadStart(TargaGlobals& globals);
ResultCode TargaReadContinue(TargaGlobals& globals);
// The host has taken them by the first row, or wants none. The handle ends with the run.
ResultCode TargaTakeBackResources(TargaGlobals& globals);
ResultCode TargaEstimate(TargaGlobals& globals);
ResultCode TargaWriteStart(TargaGlobals& globals);
ResultCode TargaWriteContinue(TargaGlobals& globals);
ResultCode TargaWriteFinish(TargaGlobals& globals);

// Shows the dialog, which edits the options. kUserCancelled unless the user closes it with OK.
ResultCode RunTargaFormatDialog(TargaGlobals& globals);

}  // namespace Project
