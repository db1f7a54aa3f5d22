#include "formats/bmp/globals.h"

namespace Project {

int32_t BMPMain(int16_t selector, FormatRecord* record, intptr_t* data, ResultCode* result)
{
    constexpr FormatSteps<BMPGlobals> steps = {
        .startReading = BMPReadStart,
        .read = BMPReadContinue,
        .finishReading = BMPReadFinish,
        .startOptions = BMPStartOptions,
        .finishOptions = BMPWriteScriptParameters,
        .startEstimate = BMPStartEstimate,
        .finishEstimate = BMPFinishEstimate,
        .startWriting = BMPWriteStart,
        .write = BMPWriteContinue,
        .finishWriting = BMPWriteFinish,
    };
    RunFormatMain(steps, selector, record, data, result, record->newHandle ? record->newHandle : NewHandle);
    return 0;
}

}  // namespace Project
