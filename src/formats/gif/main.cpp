#include "formats/gif/globals.h"

#include "host/callbacks/script_table.h"

namespace Project {

namespace {

constexpr ScriptParameter kScriptParameters[] = {ScriptBoolean<&GIFOptions::isInterlaced>("Intr"_4cc)};
const ScriptTable script("EntryGIF", kScriptParameters);

ResultCode StartOptions(GIFGlobals& globals)
{
    if (const ResultCode error = CreateOptions<GIFOptions>(*globals.record))
        return error;
    globals.showDialog = !IsSilent(*globals.record);
    if (const ResultCode error = script.Read(globals, &FileOptionsOf(globals)))
        return error;
    return globals.showDialog ? GIFRunOptionsDialog(globals) : kNoError;
}

ResultCode FinishOptions(GIFGlobals& globals)
{
    return script.Write(globals, &FileOptionsOf(globals));
}

ResultCode StartEstimate(GIFGlobals& globals)
{
    if (const ResultCode error = GIFPrepareWriteOptions(globals))
        return error;
    const FormatRecord& record = *globals.record;
    const int64_t colors = int64_t{1} << globals.run.bits;
    const int64_t minimum = 3 * colors + 16;
    const int64_t rowBytes = ((colors + 1) * record.imageWidth + 15) / 16 * 2;
    StoreEstimate(*globals.record, minimum, record.imageHeight * rowBytes + minimum);
    return kNoError;
}

ResultCode AnswerOther(GIFGlobals& globals, int16_t selector)
{
    switch (selector) {
    case kFormat_About:
    case kFormat_FramePrepare:
    case kFormat_FrameFinish:
        return kNoError;
    case kFormat_FrameContinue:
        return globals.startedBy == kFormat_ReadStart ? GIFReadNextFrame(globals) : kFormatCannotRead;
    default:
        return kFormatBadParameters;
    }
}

}  // namespace

int32_t GIFInterlacedRow(int32_t place, int32_t height)
{
    constexpr struct {
        int32_t first;
        int32_t step;
    } kPasses[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    for (const auto& pass : kPasses) {
        const int32_t rows = (height - pass.first + pass.step - 1) / pass.step;
        if (place < rows)
            return pass.first + place * pass.step;
        place -= rows;
    }
    return height;
}

ResultCode GIFMain(GIFGlobals& globals, int16_t selector)
{
    constexpr FormatSteps<GIFGlobals> steps = {
        .workingMemory = 16448,
        .startReading = GIFStartReading,
        .read = GIFReadFirstFrame,
        .finishReading = GIFFinishReading,
        .startOptions = StartOptions,
        .finishOptions = FinishOptions,
        .startEstimate = StartEstimate,
        .startWriting = GIFStartWriting,
        .write = GIFEncodeImage,
        .finishWriting = GIFFinishWriting,
        .other = AnswerOther,
    };
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
