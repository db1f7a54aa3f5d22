#include "filters/common/distortion.h"

#include "drawing/scale/dpi_awareness.h"
#include "host/callbacks/rectangles.h"
#include "host/callbacks/sampling.h"

#include <algorithm>
#include <utility>

namespace Project {

namespace {

constexpr int32_t kBaseTileEdge = 256;

void AskForFirstTile(FilterRecord& record)
{
    const AreaSize tile = DistortionTileSize(record);
    record.inRect = record.filterRect;
    ++record.inRect.bottom;  // the neighbours for the interpolation
    ++record.inRect.right;
    Project::AskForFirstTile(record, tile.width, tile.height);
}

// The corner of the filter's rectangle in the coordinates of the other rectangles, which the preview reduces.
Point32 Origin(const FilterRecord& record)
{
    const int32_t factor = ReductionFactor(record);
    return {record.filterRect.top / factor, record.filterRect.left / factor};
}

}  // namespace

AreaSize DistortionTileSize(const FilterRecord& record)
{
    const int32_t edge = kBaseTileEdge * Velmar::GetDpiAwarenessFlag();
    return {std::min(edge, RectWidth(record.filterRect)), std::min(edge, RectHeight(record.filterRect))};
}

int32_t ReductionFactor(const FilterRecord& record)
{
    return std::max(record.inputRate >> 16, 1);
}

const Rect16& DistortedArea(const FilterGlobals& globals)
{
    return globals.previewMode ? globals.record->outRect : globals.record->filterRect;
}

ResultCode StartDistortion(Distortion& distortion, FilterRecord& record, const DistortionOptions& options)
{
    if (!record.propertyProcs || !record.samplingProcs)
        return kHostLacksCapability;
    distortion.method = GetInterpolationMethod(&record);
    if (options.choosesTiles)
        AskForFirstTile(record);
    AskForMask(record);
    if (options.weighsSelection && record.haveMask && !record.isFloating)
        record.autoMask = 0;
    AskForPlanes(record);
    record.inputPadding = record.outputPadding = record.maskPadding = kPadding_RepeatEdge;
    distortion.pool.Start();
    return kNoError;
}

void RestartDistortion(FilterRecord& record)
{
    AskForFirstTile(record);
    if (!IsRectEmpty16(&record.maskRect))
        record.maskRect = record.inRect;
}

void ShowDistortionProgress(const FilterRecord& record)
{
    const Rect16& filter = record.filterRect;
    const Rect16& out = record.outRect;
    const int32_t total = RectWidth(filter) * RectHeight(filter);
    const int32_t before =
        (out.top - filter.top) * RectWidth(filter) + (out.left - filter.left) * RectHeight(out);
    ShowProgress(record, HasRectangles(record) ? before : total, total);
}

ResultCode ReportDistortion(const FilterRecord& record)
{
    ShowDistortionProgress(record);
    return AskAbort(record);
}

const uint8_t* SelectionToWeight(const FilterRecord& record)
{
    const bool isToWeight = record.haveMask && !record.isFloating && !IsRectEmpty16(&record.maskRect);
    return isToWeight ? reinterpret_cast<const uint8_t*>(record.maskData) : nullptr;
}

TileStrip StripOfTile(const FilterRecord& record, int32_t firstRow, int32_t endRow)
{
    const Point32 origin = Origin(record);
    return {
        .firstRow = record.outRect.top - origin.v + firstRow,
        .endRow = record.outRect.top - origin.v + endRow,
        .firstColumn = record.outRect.left - origin.h,
        .endColumn = record.outRect.right - origin.h,
        .mask = SelectionToWeight(record),
        .maskRowBytes = record.maskRowBytes,
    };
}

SampleRequest RequestForTile(const Distortion& distortion, const FilterRecord& record)
{
    const int32_t planes = record.outHiPlane - record.outLoPlane + 1;
    const int32_t sampleBytes = record.depth / 8;
    return {
        .source = record.inData,
        .destination = record.outData,
        .rows = RectHeight(record.outRect),
        .columns = RectWidth(record.outRect),
        .planes = planes,
        .sourceRowBytes = record.inRowBytes,
        .sourceColumnBytes = (record.inHiPlane - record.inLoPlane + 1) * sampleBytes,
        .destinationRowBytes = record.outRowBytes,
        .destinationColumnBytes = planes * sampleBytes,
        .top = 0,
        .bottom = RectHeight(record.inRect) - 1,
        .left = 0,
        .right = RectWidth(record.inRect) - 1,
        .method = distortion.method,
    };
}

ResultCode SampleTile(Distortion& distortion, const FilterRecord& record)
{
    SampleRequest request = RequestForTile(distortion, record);
    static_assert(sizeof(MapPoint) == 2 * sizeof(int32_t) && sizeof(DeepMapPoint) == 2 * sizeof(int64_t));
    if (record.depth == 8)
        return SampleFixedPoints8(&record, &distortion.map.Data()->v, request);

    if (const ResultCode error = distortion.deepMap.Reserve(request.columns))
        return error;
    const MapPoint* points = distortion.map.Data();
    const int32_t rows = std::exchange(request.rows, 1);
    for (int32_t row = 0; row < rows; ++row, points += request.columns) {
        std::transform(points, points + request.columns, distortion.deepMap.Data(),
                       [](const MapPoint& point) {
                           return DeepMapPoint{point.v, point.h};
                       });
        if (const ResultCode error = SampleFixedPoints16(&record, &distortion.deepMap.Data()->v, request))
            return error;
        request.destination += record.outRowBytes;
    }
    return kNoError;
}

void AskForNextTile(FilterRecord& record)
{
    const AreaSize tile = DistortionTileSize(record);
    MoveToNextTile(record, tile.width, tile.height);
}

}  // namespace Project
