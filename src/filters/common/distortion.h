#pragma once
// What the displacing filters share. Every destination pixel takes its colour from a source position of its
// own: for one tile after the other the filter's worker fills a map of positions, and the host samples the
// source there. The source is always the whole of the filter's rectangle, so a tile may take pixels from
// anywhere.

#include "filters/common/main.h"
#include "filters/common/tiles.h"
#include "filters/common/work_buffer.h"
#include "filters/common/worker_pool.h"
#include "host/records.h"

namespace Project {

// A source position as 16.16 numbers, in pixels of the filter's rectangle.
struct MapPoint {
    Fixed v;
    Fixed h;
};

// A worker's part of a tile. Rows and columns count from the corner of the filter's rectangle.
struct MapStrip {
    MapPoint* map;  // one point for each pixel, row by row
    int32_t firstRow;
    int32_t endRow;
    int32_t firstColumn;
    int32_t endColumn;
    const uint8_t* mask;  // how far each pixel is selected, 0 .. 255; null when the filter needn't care
    int32_t maskRowBytes;

    const uint8_t* MaskRow(int32_t row) const { return mask ? mask + int64_t{row} * maskRowBytes : nullptr; }
};

// What a displacing filter keeps from start to finish.
struct Distortion {
    int16_t method = 0;  // of interpolation
    WorkerPool pool;
    WorkBuffer<MapPoint> map;
    WorkBuffer<int64_t> rowPositions;  // deep images are sampled row by row
};

struct AreaSize {
    int32_t width;
    int32_t height;
};
AreaSize DistortionTileSize(const FilterRecord& record);

// By how much the preview reduces the image; 1 in a run.
int32_t ReductionFactor(const FilterRecord& record);

// What the filter's geometry spans: the whole image, or the preview of it.
const Rect16& DistortedArea(const FilterGlobals& globals);

// The first step of a displacing filter: see FilterSteps.
template <typename Parameters, typename Globals>
ResultCode InitializeDistortion(Globals& globals)
{
    if (const ResultCode error = CreateParameters<Parameters>(*globals.record))
        return error;
    return CheckSamplingSupport(*globals.record);
}

struct DistortionOptions {
    bool weighsSelection = true;  // else the host blends the result with the source by it
    bool choosesTiles = true;     // else the record has its rectangles already
};

// Sets up all that a run needs and asks for the first tile.
ResultCode StartDistortion(Distortion& distortion, FilterRecord& record,
                           const DistortionOptions& options = {});

// After the dialog, whose preview has moved the rectangles.
void RestartDistortion(FilterRecord& record);

// Tells the host how many pixels the tiles before this one have, of all, and asks whether to go on.
ResultCode ReportDistortion(const FilterRecord& record);

// Works on the current out rectangle, whatever its size: worker(strip) fills a MapStrip. The preview chooses
// its own rectangles; in a run the next tile is asked for.
template <typename Worker>
ResultCode ProcessDistortedTile(Distortion& distortion, FilterRecord& record, bool isPreview,
                                const Worker& worker);

// ---- the steps of a tile

// False when the host has delivered no pixels.
bool HasPixels(const FilterRecord& record);
ResultCode ReserveMap(Distortion& distortion, const FilterRecord& record);
MapStrip StripOfTile(Distortion& distortion, const FilterRecord& record, int32_t firstRow, int32_t endRow);
ResultCode SampleTile(Distortion& distortion, const FilterRecord& record);

template <typename Worker>
ResultCode ProcessDistortedTile(Distortion& distortion, FilterRecord& record, bool isPreview,
                                const Worker& worker)
{
    if (!HasPixels(record))
        return isPreview ? kNoError : kFilterBadParameters;
    if (const ResultCode error = ReserveMap(distortion, record))
        return error;
    distortion.pool.ForRows(
        record.outRect.bottom - record.outRect.top,
        [&](int32_t firstRow, int32_t endRow) { worker(StripOfTile(distortion, record, firstRow, endRow)); });
    if (const ResultCode error = SampleTile(distortion, record))
        return error;
    if (!isPreview) {
        const AreaSize tile = DistortionTileSize(record);
        MoveToNextTile(record, tile.width, tile.height);
    }
    return kNoError;
}

}  // namespace Project
