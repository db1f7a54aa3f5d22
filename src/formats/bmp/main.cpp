#include "formats/bmp/globals.h"

namespace Project {

ResultCode BMPMain(BMPGlobals& globals, int16_t selector)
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
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
