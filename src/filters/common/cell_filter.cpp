#include "filters/common/cell_filter.h"

#include "filters/common/fixed_point.h"
#include "filters/common/preview.h"
#include "filters/common/tiles.h"
#include "host/callbacks/rectangles.h"

#include <algorithm>

namespace Project {

namespace {

CellParameters& Parameters(const CellGlobals& globals)
{
    return ParametersOf<CellParameters>(*globals.record);
}

void StartTiles(const CellGlobals& globals)
{
    AskForFirstTile(*globals.record, globals.style.tileEdge, globals.style.tileEdge);
}

const Rect16& Area(const CellGlobals& globals)
{
    return globals.previewMode ? globals.record->outRect : globals.record->filterRect;
}

// Every row of cells counts as one of pixels.
ResultCode ReportCells(const CellGlobals& globals)
{
    const CellPoints& cells = globals.run.cells;
    return ReportProgress(*globals.record, globals.run.done, (cells.Rows() + cells.height) * cells.width);
}

ResultCode Initialize(CellGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (!record.parameters) {
        globals.showDialog |= globals.style.asksWithoutParameters;
        if (const ResultCode error = CreateParameters<CellParameters>(record))
            return error;
        StoreCellSize(globals, true);
    }
    return IsPresent(record.advanceState) ? kNoError : kHostLacksCapability;
}

ResultCode Prepare(CellGlobals& globals)
{
    FilterRecord& record = *globals.record;
    CellParameters& parameters = Parameters(globals);
    parameters.seed = SeedFromClock();
    if (const ResultCode error = globals.style.script.Read(globals, &parameters))
        return error;
    globals.cellSize = parameters.cellSize;
    const int64_t pixelBytes = record.depth / 8 * record.planes;
    const Rect16& filter = record.filterRect;
    record.bufferSpace =
        PinTo32Bits((pixelBytes + 4) * (RectHeight(filter) / 3 + 2) * (RectWidth(filter) / 3 + 2) * 2);
    return globals.showDialog ? ReservePreviewMemory(record) : kNoError;
}

ResultCode Start(CellGlobals& globals)
{
    FilterRecord& record = *globals.record;
    record.inRect = record.filterRect;
    StartTiles(globals);
    AskForMask(record);
    AskForPlanes(record);
    record.inputPadding = record.outputPadding = record.maskPadding = kPadding_None;
    globals.run.pool.Start();
    return SetUpCells(globals);
}

ResultCode RunDialog(CellGlobals& globals)
{
    if (const ResultCode error = EndDialog(globals, globals.style.runDialog()))
        return error;
    globals.cellSize = Parameters(globals).cellSize;
    globals.run.random = SeededRandom(Parameters(globals).seed);  // the points that the preview has shown
    return SetUpCells(globals);
}

ResultCode PaintTile(CellGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (!record.outData)
        return kFilterBadParameters;
    PaintCells(globals);
    globals.run.done += RectWidth(record.outRect) * RectHeight(record.outRect);
    MoveToNextTile(record, globals.style.tileEdge, globals.style.tileEdge);
    return ReportCells(globals);
}

ResultCode Continue(CellGlobals& globals)
{
    globals.run.random = SeededRandom(Parameters(globals).seed);
    if (globals.showDialog) {
        if (const ResultCode error = RunDialog(globals))
            return error;
    }
    if (const ResultCode error = PlaceCells(globals))
        return error;
    return RunTiles(*globals.record, [&] { return PaintTile(globals); });
}

ResultCode Finish(CellGlobals& globals)
{
    return globals.style.script.Write(globals, &Parameters(globals));
}

// The host has delivered the pixels beneath a row of cells.
ResultCode PlaceRow(CellGlobals& globals, int32_t row)
{
    const FilterRecord& record = *globals.record;
    CellGlobals::Run& run = globals.run;
    if (!record.inData)
        return kFilterBadParameters;
    PlaceCellPoints(run.cells, row, globals.style.spread(run.cells.cellSize),
                    {record.inData, record.inRowBytes, record.inColumnBytes}, run.random);
    run.done += run.cells.width;
    return globals.showDialog ? kNoError : ReportCells(globals);
}

}  // namespace

constinit const FilterSteps<CellGlobals> kCellSteps = {Initialize, Prepare, Start, Continue, Finish};

ResultCode SetUpCells(CellGlobals& globals)
{
    const FilterRecord& record = *globals.record;
    const Rect16& area = Area(globals);
    globals.run.origin = {area.top, area.left};
    return SetUpCellPoints(globals.run.cells, RectWidth(area), RectHeight(area), globals.cellSize,
                           record.outHiPlane - record.outLoPlane + 1, record.depth);
}

ResultCode PlaceCells(CellGlobals& globals)
{
    FilterRecord& record = *globals.record;
    const Rect16 area = Area(globals);
    const int32_t cellSize = globals.run.cells.cellSize;
    ClearRectangles(record);  // nothing is painted yet
    globals.run.done = 0;
    record.inRect = area;
    for (int32_t row = 0, top = area.top; top < area.bottom; ++row, top += cellSize) {
        record.inRect.top = static_cast<int16_t>(top);
        record.inRect.bottom = static_cast<int16_t>(std::min<int32_t>(top + cellSize, area.bottom));
        if (const ResultCode error = record.advanceState())
            return error;
        if (const ResultCode error = PlaceRow(globals, row))
            return error;
    }
    if (globals.style.finishColours)
        globals.style.finishColours(globals);
    if (globals.showDialog)  // its preview asks for what it shows
        return kNoError;
    ClearRectangles(record);
    StartTiles(globals);
    return record.advanceState();
}

void PaintCells(const CellGlobals& globals)
{
    const FilterRecord& record = *globals.record;
    const CellGlobals::Run& run = globals.run;
    const Rect16& out = record.outRect;
    const int32_t top = out.top - run.origin.v;
    const int32_t left = out.left - run.origin.h;
    const int32_t reach = run.cells.cellSize * globals.style.reach;
    run.pool.ForRows(RectHeight(out), [&](int32_t firstRow, int32_t endRow) {
        PaintCellPoints(run.cells, {top + firstRow, left, top + endRow, left + RectWidth(out)}, reach,
                        {record.outData + int64_t{firstRow} * record.outRowBytes, record.outRowBytes,
                         run.cells.planes * run.cells.depth / 8});
    });
}

void StoreCellSize(const CellGlobals& globals, bool reset)
{
    Parameters(globals).cellSize = reset ? globals.style.usualCellSize : globals.cellSize;
}

}  // namespace Project
