#include "formats/png/globals.h"
#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/text/string.h"
#include "host/callbacks/script_table.h"

namespace Project {

namespace {

constexpr ScriptChoice kInterlacing[] = {{"PGIA"_4cc, true}, {"PGIN"_4cc, false}};
constexpr ScriptChoice kFilters[] = {
    {"PGSb"_4cc, Velmar::kPNGFilter_Sub},     {"PGUp"_4cc, Velmar::kPNGFilter_Up},
    {"PGAv"_4cc, Velmar::kPNGFilter_Average}, {"PGPt"_4cc, Velmar::kPNGFilter_Paeth},
    {"PGAd"_4cc, kPNG_AdaptiveFilter},        {"PGNo"_4cc, Velmar::kPNGFilter_None},
};
constexpr ScriptParameter kScriptParameters[] = {
    ScriptEnumeration<&PNGOptions::isInterlaced>("PGIT"_4cc, "PGIT"_4cc, kInterlacing),
    ScriptEnumeration<&PNGOptions::filterChoice>("PNGf"_4cc, "PNGf"_4cc, kFilters),
    ScriptInteger<&PNGOptions::compressionLevel>("Cmpr"_4cc, 0, 9),
};
const ScriptTable script("EntryPNG", kScriptParameters);

ResultCode StartOptions(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGPixels pixels;
    if (const ResultCode error = PNGOptionsFromDocument(record, pixels))
        return error;
    globals.showDialog = true;
    const ResultCode scriptError = script.Read(globals, &OptionsOf(globals));
    if (IsSilent(record))
        return scriptError;
    if (scriptError)
        globals.showDialog = true;  // the user says what the script couldn't
    return globals.showDialog ? RunPNGFormatDialog(globals) : kNoError;
}

ResultCode FinishOptions(PNGGlobals& globals)
{
    return script.Write(globals, &OptionsOf(globals));
}

ResultCode StartEstimate(PNGGlobals& globals)
{
    constexpr int64_t kHeaderBytes = 6144;
    FormatRecord& record = *globals.record;
    PNGPixels pixels;
    if (const ResultCode error = PNGOptionsFromDocument(record, pixels))
        return error;
    StoreEstimate(record,
                  int64_t{pixels.Channels()} * ImageHeight(record) * ImageWidth(record) + kHeaderBytes);
    return kNoError;
}

}  // namespace

ResultCode PNGOptionsFromDocument(FormatRecord& record, PNGPixels& pixels)
{
    const auto bitDepth = static_cast<uint8_t>(record.depth);
    switch (record.imageMode) {
    case kMode_Bitmap:
        pixels = {kPNG_Gray, 1};
        break;
    case kMode_GrayScale:
    case kMode_Gray16:
        pixels = {record.planes >= 2 ? kPNG_GrayAlpha : kPNG_Gray, bitDepth};
        break;
    case kMode_IndexedColor:
        pixels = {kPNG_Indexed, 8};
        break;
    case kMode_RGBColor:
    case kMode_RGB48:
        pixels = {record.planes >= 4 ? kPNG_ColorAlpha : kPNG_Color, bitDepth};
        break;
    default:
        return kFormatBadParameters;
    }
    return CreateOptions<PNGOptions>(record);
}

bool PNGReportForeignData()
{
    using namespace Velmar;
    CString message("$$$/PNG/QuilletWarning1=This PNG contains additional data for Tarvik Quillet, ");
    CString consequence("$$$/PNG/QuilletWarning2=which will be discarded upon save.");
    return CSystemAlert::Run(kAlertKind_OkCancel, kAlertIcon_Warning, kAlertModality_Task,
                             message.Localize() + consequence.Localize(), CString(),
                             "$$$/PNG/DialogName/QuilletData=Quillet Data Found", kAlert_Ok) == kAlert_Ok;
}

ResultCode PNGMain(PNGGlobals& globals, int16_t selector)
{
    constexpr FormatSteps<PNGGlobals> steps = {
        .uses32BitCoordinates = true,
        .startReading = PNGReadStart,
        .read = PNGReadContinue,
        .finishReading = PNGReadFinish,
        .startOptions = StartOptions,
        .finishOptions = FinishOptions,
        .startEstimate = StartEstimate,
        .startWriting = PNGWriteStart,
        .write = PNGWriteContinue,
        .finishWriting = PNGWriteFinish,
    };
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
