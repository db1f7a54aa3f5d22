#include "drawing/cursor/cursor.h"
#include "filters/common/preview.h"
#include "filters/common/script.h"
#include "filters/twirl/globals.h"

namespace Project {

TwirlGlobals* twirlGlobals;

namespace {

constexpr ScriptParameter kScriptParameters[] = {
    ScriptInteger<&TwirlParameters::angle>("Angl"_4cc, -999, 999),
};
const FilterScript script("EntryTwirl", kScriptParameters);

TwirlParameters& Parameters(const TwirlGlobals& globals)
{
    return ParametersOf<TwirlParameters>(*globals.record);
}

ResultCode Prepare(TwirlGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (const ResultCode error = script.Read(globals, &Parameters(globals)))
        return error;
    globals.angle = Parameters(globals).angle;

    const int32_t longerSide = LongerSide(record.filterRect);
    if (longerSide > kLongestRoundSide)
        return kGeneralFailure;
    const AreaSize tile = DistortionTileSize(record);
    record.bufferSpace =
        (tile.width * tile.height + LargestDistance(globals.hypotTable, 2 * longerSide)) * 8 + 3808;
    return globals.showDialog ? ReservePreviewMemory(record) : kNoError;
}

ResultCode Start(TwirlGlobals& globals)
{
    if (const ResultCode error = StartDistortion(globals.run.distortion, *globals.record))
        return error;
    Velmar::GetWaitCursor().Set();
    return TwirlBuildTables(globals);
}

ResultCode TakeSettings(TwirlGlobals& globals)
{
    globals.angle = Parameters(globals).angle;
    RestartDistortion(*globals.record);
    return TwirlBuildTables(globals);
}

ResultCode Continue(TwirlGlobals& globals)
{
    const FilterRecord& record = *globals.record;
    if (globals.showDialog) {
        if (const ResultCode error = EndDialog(globals, RunTwirlDialog()))
            return error;
        if (const ResultCode error = TakeSettings(globals))
            return error;
    }
    return AdvanceAndRunTiles(record, [&]() -> ResultCode {
        if (const ResultCode error = ReportDistortion(record))
            return error;
        return TwirlProcessTile(globals);
    });
}

ResultCode Finish(TwirlGlobals& globals)
{
    return script.Write(globals, &Parameters(globals));
}

}  // namespace

int32_t TwirlMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result)
{
    constexpr auto initialize =
        InitializeDistortion<TwirlParameters, WithoutParameters::kTakeDefaults, TwirlGlobals>;
    constexpr FilterSteps<TwirlGlobals> steps = {initialize, Prepare, Start, Continue, Finish};
    RunFilterMain(twirlGlobals, steps, selector, record, data, result);
    return 0;
}

ResultCode TwirlBuildTables(TwirlGlobals& globals)
{
    const Rect16& area = DistortedArea(globals);
    return BuildTwirlField(globals.run.field, globals.hypotTable, area.right - area.left,
                           area.bottom - area.top, globals.angle);
}

ResultCode TwirlProcessTile(TwirlGlobals& globals)
{
    return ProcessDistortedTile(
        globals.run.distortion, *globals.record, globals.showDialog,
        [&](const MapStrip& strip) { TwirlWorker(globals.run.field, globals.hypotTable, strip); });
}

void TwirlStoreParameters(bool reset)
{
    Parameters(*twirlGlobals).angle = reset ? TwirlParameters().angle : twirlGlobals->angle;
}

}  // namespace Project
