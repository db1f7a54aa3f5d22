#include "formats/common/warning.h"
#include "formats/electricimage/globals.h"

namespace Project {

namespace {

ResultCode Prepare(ElectricImageGlobals& globals)
{
    return AreBufferProcsPresent(globals.record->bufferProcs) ? kNoError : kHostLacksCapability;
}

ResultCode StartEstimate(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const int64_t rowBytes = (int64_t{record.imageWidth} * record.depth + 7) / 8;
    StoreEstimate(record, rowBytes * record.imageHeight * record.planes + 100);
    return kNoError;
}

ResultCode AnswerOther(ElectricImageGlobals&, int16_t selector)
{
    return selector == kFormat_AskWhetherAccepted ? kNoError : kFormatBadParameters;
}

}  // namespace

ResultCode ElectricImageReportError(const ElectricImageGlobals& globals, const char* text, ResultCode error)
{
    if (!IsSilent(*globals.record))
        WarnUser(text);
    return error;
}

ResultCode ElectricImageMain(ElectricImageGlobals& globals, int16_t selector)
{
    constexpr FormatSteps<ElectricImageGlobals> steps = {
        .workingMemory = 1 << 20,
        .prepare = Prepare,
        .startReading = ElectricImageReadStart,
        .read = ElectricImageReadContinue,
        .startEstimate = StartEstimate,
        .startWriting = ElectricImageWriteStart,
        .write = ElectricImageWriteContinue,
        .finishWriting = ElectricImageWriteFinish,
        .other = AnswerOther,
    };
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
