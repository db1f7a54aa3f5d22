/*
 * Connects the Targa steps to the host's selectors and settles the options of a save. The options
 * come from the document's planes first, then from a script, then from the dialog if it's to be
 * shown; FinishOptions writes the outcome back to the script.
 */
#include "formats/targa/globals.h"
#include "host/callbacks/script_table.h"

#include <algorithm>

namespace Project {

namespace {

constexpr ScriptParameter kScriptParameters[] = {
    ScriptInteger<&TargaOptions::bitsPerPixel>("BtDp"_4cc),
    ScriptBoolean<&TargaOptions::isRunLength>("Cmpr"_4cc),
};
const ScriptTable script("EntryTarga", kScriptParameters);

ResultCode ReadScript(TargaGlobals& globals, TargaOptions& options)
{
    if (const ResultCode error = script.Read(globals, &options))
        return error;
    // A script can hold any number; what isn't 16 or 32 becomes 24, so that the writer meets no
    // other depth.
    if (options.bitsPerPixel != 16 && options.bitsPerPixel != 32)
        options.bitsPerPixel = 24;
    return kNoError;
}

// Only colour pictures leave a choice.
ResultCode StartOptions(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    // The range takes in grey, indexed and RGB.
    if (record.imageMode < kMode_GrayScale || record.imageMode > kMode_RGBColor)
        return kFormatBadParameters;
    if (const ResultCode error = CreateOptions<TargaOptions>(record))
        return error;
    if (record.imageMode != kMode_RGBColor)
        return kNoError;
    return ChooseOptions<TargaOptions>(record, [&]() -> ResultCode {
        auto& options = OptionsOf<TargaOptions>(record);
        // Three planes give 24 bits; four or more give 32, as further planes have no place in the
        // file.
        options.bitsPerPixel = std::min(record.planes * 8, 32);
        globals.showDialog = !IsSilent(record);
        if (const ResultCode error = ReadScript(globals, options))
            return error;
        // The dialog comes last, so it opens with the script's values.
        return globals.showDialog ? RunTargaFormatDialog(globals) : kNoError;
    });
}

ResultCode FinishOptions(TargaGlobals& globals)
{
    return script.Write(globals, &OptionsOf<TargaOptions>(*globals.record));
}

}  // namespace

ResultCode TargaMain(TargaGlobals& globals, int16_t selector)
{
    constexpr FormatSteps<TargaGlobals> steps = {
        .startReading = TargaReadStart,
        .read = TargaReadContinue,
        .finishReading = TargaTakeBackResources,
        .startOptions = StartOptions,
        .finishOptions = FinishOptions,
        .finishEstimate = TargaEstimate,
        .startWriting = TargaWriteStart,
        .write = TargaWriteContinue,
        .finishWriting = TargaWriteFinish,
    };
    return AnswerFormatSelector(globals, steps, selector);
}

}  // namespace Project
