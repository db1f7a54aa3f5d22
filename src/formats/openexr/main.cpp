#include "formats/openexr/globals.h"

namespace Project {

namespace {

ResultCode Prepare(OpenEXRGlobals& globals)
{
    return AreBufferProcsPresent(globals.record->bufferProcs) ? kNoError : kGeneralFailure;
}

ResultCode FinishReading(OpenEXRGlobals& globals)
{
    return OpenEXRWriteScriptParameters(globals, OpenEXRTask::Read);
}

ResultCode StartOptions(OpenEXRGlobals& globals)
{
    if (const ResultCode error = OpenEXRInitOptions(globals))
        return error;
    return ChooseOptions<OpenEXROptions>(*globals.record,
                                         [&] { return OpenEXRRunOptions(globals, OpenEXRTask::Write); });
}

ResultCode FinishOptions(OpenEXRGlobals& globals)
{
    return OpenEXRWriteScriptParameters(globals, OpenEXRTask::Write);
}

ResultCode StartEstimate(OpenEXRGlobals& globals)
{
    constexpr int64_t kHeaderBytes = 100;
    FormatRecord& record = *globals.record;
    StoreEstimate(record, int64_t{ImageWidth(record)} * ImageHeight(record) * 8 + kHeaderBytes);
    return kNoError;
}

ResultCode AnswerOther(OpenEXRGlobals& globals, int16_t selector)
{
    if (selector == kFormat_About)
        return kFormatBadParameters;
    if (selector == kFormat_AskWhetherAccepted)
        return kNoError;
    return AnswerOtherSelector(*globals.record, selector);
}

}  // namespace

ResultCode OpenEXRMain(OpenEXRGlobals& globals, int16_t selector)
{
    constexpr FormatSteps<OpenEXRGlobals> steps = {
        .workingMemory = 1 << 20,
        .uses32BitCoordinates = true,
        .prepare = Prepare,
        .startReading = OpenEXRReadStart,
        .read = OpenEXRReadContinue,
        .finishReading = FinishReading,
        .startOptions = StartOptions,
        .finishOptions = FinishOptions,
        .startEstimate = StartEstimate,
        .startWriting = OpenEXRWriteStart,
        .write = OpenEXRWriteContinue,
        .finishWriting = OpenEXRWriteFinish,
        .other = AnswerOther,
    };
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
