#include "formats/openexr/globals.h"
#include "host/bridge/lumeno_format.h"
#include "host/callbacks/script_table.h"

#include <algorithm>

namespace Project {

namespace {

constexpr FourCharCode kAlpha = "AChn"_4cc;

constexpr auto kAlphaParameter = [] {
    ScriptParameter parameter = ScriptInteger<&OpenEXROptions::alphaSource>(kAlpha);
    parameter.read = [](const ScriptParameter&, const ScriptReader& script, void* parameters) -> ResultCode {
        auto& options = *static_cast<OpenEXROptions*>(parameters);
        int32_t source = 0;
        const ResultCode result = script.procs->getInteger(script.reader, &source);
        if (!result) {
            options.alphaSource = source;
            options.alphaIsTransparency = source != kOpenEXR_NoAlpha;
        }
        return result;
    };
    return parameter;
}();

constexpr ScriptParameter kScriptParameters[] = {
    ScriptInteger<&OpenEXROptions::bitDepth>("BtDp"_4cc),
    ScriptInteger<&OpenEXROptions::compression>("Cmpr"_4cc),
    kAlphaParameter,
};
const ScriptTable script("EntryOpenEXR", kScriptParameters);

// An opened file records how its alpha was taken, under the same key as a saved one where its alpha was.
constexpr ScriptParameter kReadParameters[] = {ScriptInteger<&OpenEXROptions::alphaIsTransparency>(kAlpha)};
const ScriptTable readScript(kReadParameters);

int32_t SupportedDepth(int32_t depth)
{
    return depth == 16 || depth == 32 ? depth : 24;
}

int32_t SupportedCompression(int32_t compression)
{
    switch (compression) {
    case Imf::RLE_COMPRESSION:
    case Imf::ZIPS_COMPRESSION:
    case Imf::PIZ_COMPRESSION:
    case Imf::PXR24_COMPRESSION:
        return compression;
    default:
        return Imf::NO_COMPRESSION;
    }
}

bool HostTakesAlphaAsTransparency(const FormatRecord& record)
{
    constexpr FourCharCode kTakesItAsChannel = "exra"_4cc;
    const PropertyProcs* procs = record.propertyProcs;
    intptr_t takesItAsChannel = 0;
    const bool isKnown = procs && IsPresent(procs->get) &&
                         !procs->get(kHostSignature, kTakesItAsChannel, 0, &takesItAsChannel, nullptr);
    return !isKnown || !takesItAsChannel;
}

// Only a picture of five planes leaves a choice. A script may have been recorded with one of four.
void FitAlphaSource(const FormatRecord& record, OpenEXROptions& options)
{
    if (record.planes == 3)
        options.alphaSource = kOpenEXR_NoAlpha;
    else if (record.planes == 4)
        options.alphaSource = TransparencyPlane(record) ? kOpenEXR_OnlyTransparency : kOpenEXR_OnlyChannel;
    else if (options.alphaSource == kOpenEXR_OnlyTransparency)
        options.alphaSource = kOpenEXR_Transparency;
    else if (options.alphaSource == kOpenEXR_OnlyChannel)
        options.alphaSource = kOpenEXR_Channel;
}

}  // namespace

ResultCode OpenEXRInitOptions(OpenEXRGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const bool isNew = !record.options;
    if (const ResultCode error = CreateOptions<OpenEXROptions>(record))
        return error;
    auto& options = OptionsOf<OpenEXROptions>(record);
    if (isNew)
        options.alphaIsTransparency = HostTakesAlphaAsTransparency(record);
    if (!IsStillChosen<OpenEXROptions>(record))
        options.alphaSource = kOpenEXR_Transparency;
    return kNoError;
}

ResultCode OpenEXRRunOptions(OpenEXRGlobals& globals, OpenEXRTask task)
{
    FormatRecord& record = *globals.record;
    if (const ResultCode error = OpenEXRInitOptions(globals))
        return error;
    auto& options = OptionsOf<OpenEXROptions>(record);
    const bool canAsk = record.descriptorParameters && !IsSilent(record);
    const bool wasTransparency = options.alphaIsTransparency;
    globals.showDialog = true;
    // The last save may have left the alpha out; that is no reason to propose it.
    options.alphaSource = std::max<int32_t>(options.alphaSource, kOpenEXR_Transparency);
    if (const ResultCode error = script.Read(globals, &options)) {
        if (!canAsk)
            return error;
        globals.showDialog = true;
    }
    globals.showDialog &= canAsk;
    options.bitDepth = SupportedDepth(options.bitDepth);
    options.compression = SupportedCompression(options.compression);
    if (task == OpenEXRTask::Write) {
        options.alphaIsTransparency = wasTransparency;  // the script is about the file that comes
        FitAlphaSource(record, options);
    }
    return globals.showDialog ? RunOpenEXRFormatDialog(globals, task) : kNoError;
}

ResultCode OpenEXRWriteScriptParameters(OpenEXRGlobals& globals, OpenEXRTask task)
{
    if (const ResultCode error = OpenEXRInitOptions(globals))
        return error;
    const ScriptTable& table = task == OpenEXRTask::Read ? readScript : script;
    return table.Write(globals, &OptionsOf<OpenEXROptions>(*globals.record));
}

static OpenEXROptions& CurrentOptions()
{
    return OptionsOf<OpenEXROptions>(*Velmar::CLumenoFormat::Current()->GetRecord());
}

bool GetOpenEXROptionByte()
{
    return CurrentOptions().alphaIsTransparency;
}

void SetOpenEXROptionByte(bool alphaIsTransparency)
{
    CurrentOptions().alphaIsTransparency = alphaIsTransparency;
}

int32_t GetOpenEXROptionValue()
{
    return CurrentOptions().compression;
}

void SetOpenEXROptionValue(int32_t compression)
{
    CurrentOptions().compression = SupportedCompression(compression);
}

}  // namespace Project
