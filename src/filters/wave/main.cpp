#include "filters/common/preview.h"
#include "filters/common/script.h"
#include "filters/wave/globals.h"

namespace Project {

WaveGlobals* waveGlobals;

namespace {

constexpr ScriptChoice kTypes[] = {
    {"WvTr"_4cc, kWave_Triangle},
    {"WvSq"_4cc, kWave_Square},
    {"WvSn"_4cc, kWave_Sine},
};
constexpr ScriptChoice kUndefinedAreas[] = {
    {"RptE"_4cc, 1},
    {"WrpA"_4cc, 0},
};
constexpr ScriptParameter kScriptParameters[] = {
    ScriptEnumeration<&WaveSettings::type>("Wvtp"_4cc, "Wvtp"_4cc, kTypes),
    ScriptInteger<&WaveSettings::generators>("NmbG"_4cc, 1, 999),
    ScriptInteger<&WaveSettings::minimumWavelength>("WLMn"_4cc, 1, 999),
    ScriptInteger<&WaveSettings::maximumWavelength>("WLMx"_4cc, 1, 999),
    ScriptInteger<&WaveSettings::minimumAmplitude>("AmMn"_4cc, 1, 999),
    ScriptInteger<&WaveSettings::maximumAmplitude>("AmMx"_4cc, 1, 999),
    ScriptInteger<&WaveSettings::horizontalScale>("SclH"_4cc, 1, 100),
    ScriptInteger<&WaveSettings::verticalScale>("SclV"_4cc, 1, 100),
    ScriptEnumeration<&WaveParameters::repeatsEdges>("UndA"_4cc, "UndA"_4cc, kUndefinedAreas),
    ScriptInteger<&WaveParameters::seed>("RndS"_4cc),
};
const FilterScript script("EntryWave", kScriptParameters);

WaveParameters& Parameters(const WaveGlobals& globals)
{
    return ParametersOf<WaveParameters>(*globals.record);
}

void ShowReducedImage(FilterRecord& record)
{
    constexpr int32_t previewWidth = 200;
    constexpr int32_t previewHeight = 150;
    ChooseProxyFactor(record.filterRect, record.inRect, record.inputRate, 1, previewWidth, previewHeight);
    record.outRect = record.inRect;
}

ResultCode Prepare(WaveGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (const ResultCode error = script.Read(globals, &Parameters(globals)))
        return error;
    if (globals.showDialog)
        ShowReducedImage(record);

    const Rect16& area = record.filterRect;
    const AreaSize tile = DistortionTileSize(record);
    record.bufferSpace =
        (area.bottom - area.top + (tile.height + 2) * tile.width * 2 + 502 + area.right - area.left) * 4;
    return kNoError;
}

ResultCode TakeSettings(WaveGlobals& globals)
{
    const WaveParameters& parameters = Parameters(globals);
    globals.settings = parameters.settings;
    globals.repeatsEdges = parameters.repeatsEdges;
    return WaveBuildGenerators(globals);
}

ResultCode Start(WaveGlobals& globals)
{
    const DistortionOptions options = {.choosesTiles = !globals.showDialog};
    if (const ResultCode error = StartDistortion(globals.run.distortion, *globals.record, options))
        return error;
    return globals.showDialog ? kNoError : TakeSettings(globals);
}

ResultCode AskUser(WaveGlobals& globals)
{
    if (const ResultCode error = EndDialog(globals, RunWaveDialog() ? kNoError : kGeneralFailure))
        return error;
    RestartDistortion(*globals.record);
    return TakeSettings(globals);
}

ResultCode Continue(WaveGlobals& globals)
{
    const FilterRecord& record = *globals.record;
    if (globals.showDialog)
        return AskUser(globals);
    return RunTiles(record, [&]() -> ResultCode {
        if (const ResultCode error = AskAbort(record))
            return error;
        if (const ResultCode error = WaveProcessTile(globals))
            return error;
        ShowDistortionProgress(record);
        return kNoError;
    });
}

ResultCode Finish(WaveGlobals& globals)
{
    return script.Write(globals, &Parameters(globals));
}

}  // namespace

int32_t WaveMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result)
{
    constexpr auto initialize =
        InitializeDistortion<WaveParameters, WithoutParameters::kTakeDefaults, WaveGlobals>;
    constexpr FilterSteps<WaveGlobals> steps = {initialize, Prepare, Start, Continue, Finish};
    RunFilterMain(waveGlobals, steps, selector, record, data, result);
    return 0;
}

ResultCode WaveBuildGenerators(WaveGlobals& globals)
{
    const FilterRecord& record = *globals.record;
    WaveField& field = globals.run.field;
    const Rect16& area = globals.showDialog ? record.outRect : record.filterRect;
    const int32_t reduction = globals.showDialog ? ReductionFactor(record) : 1;
    if (const ResultCode error =
            ClearWaves(field, area.right - area.left, area.bottom - area.top, globals.repeatsEdges))
        return error;
    int32_t state = Parameters(globals).seed;
    for (int32_t generator = 0; generator < globals.settings.generators; ++generator) {
        const WaveDraw draw = DrawWave(state);
        if (!globals.showDialog) {
            if (const ResultCode error = AskAbort(record))
                return error;
        }
        AddWave(field, globals.run.distortion.pool, globals.settings, reduction, draw);
    }
    WrapWaves(field);
    return kNoError;
}

ResultCode WaveProcessTile(WaveGlobals& globals)
{
    return ProcessDistortedTile(globals.run.distortion, *globals.record, globals.showDialog,
                                [&](const MapStrip& strip) { WaveWorker(globals.run.field, strip); });
}

WaveParameters& WaveStoredParameters()
{
    return Parameters(*waveGlobals);
}

}  // namespace Project
