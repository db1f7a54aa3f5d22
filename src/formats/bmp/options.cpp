#include "formats/bmp/globals.h"
#include "host/callbacks/script_table.h"

#include <algorithm>

namespace Project {

namespace {

constexpr BMPMasks k555 = {0x7C00, 0x03E0, 0x001F, 0};
constexpr BMPMasks k888 = {0xFF0000, 0xFF00, 0xFF, 0xFF000000};

constexpr BMPLayout kLayouts[] = {
    {kBMP_1Bit, "BD1 "_4cc, 1, kBMP_Plain, {}},
    {kBMP_4Bits, "BD4 "_4cc, 4, kBMP_Plain, {}},
    {kBMP_8Bits, "BD8 "_4cc, 8, kBMP_Plain, {}},
    {kBMP_X1R5G5B5, "BD16"_4cc, 16, kBMP_Plain, k555},
    {kBMP_R8G8B8, "BD24"_4cc, 24, kBMP_Plain, {}},
    {kBMP_A1R5G5B5, "1565"_4cc, 16, kBMP_Masks, {0x7C00, 0x03E0, 0x001F, 0x8000}},
    {kBMP_R5G6B5, "x565"_4cc, 16, kBMP_Masks, {0xF800, 0x07E0, 0x001F, 0}},
    {kBMP_X4R4G4B4, "x444"_4cc, 16, kBMP_Masks, {0x0F00, 0x00F0, 0x000F, 0}},
    {kBMP_A4R4G4B4, "4444"_4cc, 16, kBMP_Masks, {0x0F00, 0x00F0, 0x000F, 0xF000}},
    {kBMP_X8R8G8B8, "x888"_4cc, 32, kBMP_Masks, {0xFF000000, 0xFF0000, 0xFF00, 0}},
    {kBMP_A8R8G8B8, "BD32"_4cc, 32, kBMP_Plain, k888},
};

constexpr auto kLayoutChoices = [] {
    std::array<ScriptChoice, std::size(kLayouts)> choices = {};
    for (size_t i = 0; i < choices.size(); ++i)
        choices[i] = {kLayouts[i].keyword, kLayouts[i].code};
    return choices;
}();

constexpr ScriptChoice kPlatforms[] = {{"OS2 "_4cc, true}, {"Win "_4cc, false}};

constexpr ScriptParameter kScriptParameters[] = {
    ScriptEnumeration<&BMPChoice::isOS2>("Pltf"_4cc, "Pltf"_4cc, kPlatforms),
    ScriptEnumeration<&BMPChoice::layout>("BtDp"_4cc, "BtDp"_4cc, kLayoutChoices),
    ScriptBoolean<&BMPChoice::isRunLength>("Cmpr"_4cc),
    ScriptBoolean<&BMPChoice::isTopDown>("FlpV"_4cc),
};
const ScriptTable script("EntryBMP", kScriptParameters);

bool FitsImage(const BMPFileOptions& options, int16_t imageMode)
{
    const auto is = [&](uint16_t bitsPerPixel, uint32_t compression) {
        return options.bitsPerPixel == bitsPerPixel && options.compression == compression;
    };
    if (options.isOS2 && (options.compression != kBMP_Plain || options.isTopDown ||
                          options.bitsPerPixel == 16 || options.bitsPerPixel == 32))
        return false;
    switch (imageMode) {
    case kMode_Bitmap:
        return is(1, kBMP_Plain);
    case kMode_RGBColor:
        return is(16, kBMP_Plain) || is(24, kBMP_Plain) || is(32, kBMP_Plain) || is(16, kBMP_Masks) ||
               is(32, kBMP_Masks);
    default:
        return is(4, kBMP_Plain) || is(4, kBMP_RunLength4) || is(8, kBMP_Plain) || is(8, kBMP_RunLength8);
    }
}

uint32_t PixelsPerMetre(Fixed pixelsPerInch)
{
    return static_cast<uint32_t>(std::max(pixelsPerInch, 0) * 0.0006007397268700791);
}

// OS/2 files always have a full table of three bytes an entry, Windows files one of four bytes an entry.
void PlaceData(BMPFileOptions& options, int32_t colorCount)
{
    constexpr int64_t kFileHeader = 14;
    const int64_t fullTable = options.bitsPerPixel <= 8 ? 1 << options.bitsPerPixel : 0;
    if (options.isOS2) {
        options.tableOffset = kFileHeader + 12;
        options.dataOffset = options.tableOffset + fullTable * 3;
    } else {
        options.tableOffset = kFileHeader + (options.compression == kBMP_Masks ? 56 : 40);
        options.dataOffset = options.tableOffset + (colorCount ? colorCount : fullTable) * 4;
    }
}

// As the file that was read last had it.
BMPChoice ChoiceOf(const BMPFileOptions& options)
{
    BMPChoice choice;
    const uint32_t maskCompression = options.compression == kBMP_Masks ? kBMP_Masks : kBMP_Plain;
    for (const BMPLayout& layout : kLayouts) {
        if (layout.bitsPerPixel == options.bitsPerPixel && layout.compression == maskCompression &&
            (maskCompression == kBMP_Plain || layout.masks == options.masks))
            choice.layout = layout.code;
    }
    choice.isRunLength = IsRunLength(options);
    choice.isOS2 = options.isOS2;
    choice.isTopDown = options.isTopDown;
    return choice;
}

void TakeChoice(const BMPChoice& choice, BMPFileOptions& options)
{
    const BMPLayout* layout = FindBMPLayout(choice.layout);
    options.bitsPerPixel = layout ? layout->bitsPerPixel : 0;
    options.compression = layout ? layout->compression : kBMP_Plain;
    options.masks = layout ? layout->masks : BMPMasks();
    if (choice.isRunLength)
        options.compression = options.bitsPerPixel == 4 ? kBMP_RunLength4 : kBMP_RunLength8;
    options.isOS2 = choice.isOS2;
    options.isTopDown = choice.isTopDown;
}

// Four bits hold sixteen colours, and levels of grey only roughly.
bool LacksColors(const BMPFileOptions& options, const FormatRecord& record)
{
    return options.bitsPerPixel == 4 &&
           (record.imageMode == kMode_GrayScale || CountColors(record).count > 16);
}

bool LacksAlpha(const BMPFileOptions& options, const FormatRecord& record)
{
    return options.bitsPerPixel >= 16 && record.imageMode == kMode_RGBColor && HasAlpha(record) &&
           !options.masks[kBMP_Alpha];
}

ResultCode Choose(BMPGlobals& globals)
{
    FormatRecord& record = *globals.record;
    BMPChoice& choice = globals.choice;
    globals.showDialog = true;
    choice = HasScript(record) ? BMPChoice() : ChoiceOf(FileOptionsOf(globals));
    if (const ResultCode error = script.Read(globals, &choice))
        return error;
    TakeChoice(choice, FileOptionsOf(globals));
    const ResultCode fit = BMPPixelFormat(globals);
    if (fit && fit != kBMP_DoesNotFit)
        return fit;
    if (!fit && !globals.showDialog)
        return kNoError;
    if (IsSilent(record))
        return kFormatBadParameters;
    if (const ResultCode error = RunBMPFormatDialog(globals))
        return error;
    TakeChoice(choice, FileOptionsOf(globals));
    return BMPPixelFormat(globals) ? kFormatBadParameters : kNoError;
}

}  // namespace

const BMPLayout* FindBMPLayout(int32_t code)
{
    const auto* layout = std::ranges::find(kLayouts, code, &BMPLayout::code);
    return layout == std::end(kLayouts) ? nullptr : layout;
}

bool BMPFits(const BMPGlobals& globals, const BMPChoice& choice)
{
    BMPFileOptions options;
    TakeChoice(choice, options);
    return FitsImage(options, globals.record->imageMode);
}

ResultCode BMPInitOptions(BMPGlobals& globals)
{
    FormatRecord& record = *globals.record;
    if (const ResultCode error = CreateOptions<BMPFileOptions>(record))
        return error;
    if (IsStillChosen<BMPFileOptions>(record))
        return kNoError;
    BMPFileOptions& options = FileOptionsOf(globals);
    BMPChoice choice = ChoiceOf(options);
    if (LacksColors(options, record))
        choice.layout = kBMP_8Bits;
    else if (LacksAlpha(options, record))
        choice = {.layout = kBMP_A8R8G8B8, .isTopDown = choice.isTopDown};
    else
        return kNoError;
    TakeChoice(choice, options);
    return kNoError;
}

ResultCode BMPPixelFormat(BMPGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    BMPFileOptions& options = FileOptionsOf(globals);
    if (record.imageMode < kMode_Bitmap || record.imageMode > kMode_RGBColor)
        return kFormatBadParameters;
    globals.colors = CountColors(record);
    options.width = record.imageWidth;
    options.height = record.imageHeight;
    options.horizontalPixelsPerMetre = PixelsPerMetre(record.hRes);
    options.verticalPixelsPerMetre = PixelsPerMetre(record.vRes);
    // No table of colours is longer than the pixels can tell.
    const int32_t entries =
        options.bitsPerPixel == 4 ? std::min(globals.colors.count, 16) : globals.colors.count;
    options.colorsUsed = options.importantColors = entries;
    PlaceData(options, entries);
    if (IsRunLength(options))
        options.isTopDown = false;  // such rows always start at the bottom
    return FitsImage(options, record.imageMode) ? kNoError : kBMP_DoesNotFit;
}

ResultCode BMPStartOptions(BMPGlobals& globals)
{
    if (const ResultCode error = BMPInitOptions(globals))
        return error;
    return ChooseOptions<BMPFileOptions>(*globals.record, [&] { return Choose(globals); });
}

ResultCode BMPWriteScriptParameters(BMPGlobals& globals)
{
    return script.Write(globals, &globals.choice);
}

ResultCode BMPStartEstimate(BMPGlobals& globals)
{
    FormatRecord& record = *globals.record;
    if (const ResultCode error = BMPInitOptions(globals))
        return error;
    const ResultCode fit = BMPPixelFormat(globals);
    if (fit && fit != kBMP_DoesNotFit)
        return fit;
    constexpr int64_t kHeaders = 56;
    const BMPFileOptions& options = FileOptionsOf(globals);
    const int64_t rowBytes =
        fit ? int64_t{options.width} * 4 : BMPRowBytes(options.bitsPerPixel, options.width);
    StoreEstimate(record, options.dataOffset + rowBytes * options.height + kHeaders);
    return kNoError;
}

ResultCode BMPFinishEstimate(BMPGlobals& globals)
{
    constexpr int64_t kEndOfBitmap = 2;
    FormatRecord& record = *globals.record;
    if (const ResultCode error = CreateOptions<BMPFileOptions>(record))
        return error;
    if (IsRunLength(FileOptionsOf(globals)))
        StoreEstimate(record, record.maxDataSize + kEndOfBitmap);
    return kNoError;
}

}  // namespace Project
