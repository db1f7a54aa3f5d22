#include "host/callbacks/sampling.h"

#include <algorithm>
#include <limits>

namespace {

constexpr int16_t kAllPlanesRoutines = 4;  // older tables have no routine for all planes

template <typename Coordinate>
struct Limits {
    Limits(int32_t low, int32_t high, int16_t method)
    {
        const int64_t offset = method ? 128 : 32768;
        lowest = Pin(int64_t{low} * 65536 + offset);
        highest = Pin((int64_t{high} - 1) * 65536 + offset);
    }

    static Coordinate Pin(int64_t value)
    {
        return static_cast<Coordinate>(std::clamp<int64_t>(value, std::numeric_limits<Coordinate>::min(),
                                                           std::numeric_limits<Coordinate>::max()));
    }

    Coordinate Apply(Coordinate value) const
    {
        return value < lowest ? lowest : value > highest ? highest : value;
    }

    Coordinate lowest;
    Coordinate highest;
};

template <typename Coordinate>
void ClampColumns(Coordinate* columns, const SampleRequest& request)
{
    const Limits<Coordinate> limits(request.left, request.right, request.method);
    const int64_t count = int64_t{request.rows} * request.columns;
    for (int64_t i = 0; i < count; ++i)
        columns[i] = limits.Apply(columns[i]);
}

template <typename Coordinate>
void ClampPoints(Coordinate* points, const SampleRequest& request)
{
    const Limits<Coordinate> vertical(request.top, request.bottom, request.method);
    const Limits<Coordinate> horizontal(request.left, request.right, request.method);
    const int64_t count = int64_t{request.rows} * request.columns;
    for (int64_t i = 0; i < count; ++i) {
        points[2 * i] = vertical.Apply(points[2 * i]);
        points[2 * i + 1] = horizontal.Apply(points[2 * i + 1]);
    }
}

template <typename Rect>
Rect SourceBounds(const SampleRequest& request)
{
    using Edge = decltype(Rect::top);
    return {
        .top = static_cast<Edge>(request.top),
        .left = static_cast<Edge>(request.left),
        .bottom = static_cast<Edge>(request.bottom),
        .right = static_cast<Edge>(request.right),
    };
}

template <typename Rect>
Rect DestinationArea(const SampleRequest& request)
{
    using Edge = decltype(Rect::top);
    return {.top = 0,
            .left = 0,
            .bottom = static_cast<Edge>(request.rows),
            .right = static_cast<Edge>(request.columns)};
}

// A map of columns keeps every pixel in its row, so the source has the rows of the destination.
SampleRequest WithRowsOfDestination(SampleRequest request)
{
    request.top = 0;
    request.bottom = request.rows;
    return request;
}

ResultCode Sample8(SamplingProcs::Sample8 routine, const int32_t* map, const SampleRequest& request,
                   int32_t firstPlane, int32_t planes)
{
    const SampleBlock8 source = {
        .data = request.source + firstPlane,
        .bounds = SourceBounds<Rect16>(request),
        .rowBytes = request.sourceRowBytes,
        .columnBytes = request.sourceColumnBytes,
        .planes = static_cast<int16_t>(planes),
    };
    const Rect16 area = DestinationArea<Rect16>(request);
    const SampleBlock8 destination = {
        .data = request.destination + firstPlane,
        .bounds = area,
        .rowBytes = request.destinationRowBytes,
        .columnBytes = request.destinationColumnBytes,
        .planes = static_cast<int16_t>(planes),
    };
    return routine(&source, &destination, &area, map, request.method);
}

ResultCode SampleAllPlanes8(const SamplingProcs* procs, SamplingProcs::Sample8 onePlane,
                            SamplingProcs::Sample8 allPlanes, const int32_t* map,
                            const SampleRequest& request)
{
    if (procs->routineCount >= kAllPlanesRoutines)
        return Sample8(allPlanes, map, request, 0, request.planes);
    ResultCode result = kNoError;
    for (int32_t plane = 0; plane < request.planes && !result; ++plane)
        result = Sample8(onePlane, map, request, plane, 1);
    return result;
}

ResultCode SampleDeep(SamplingProcs::SampleDeep routine, const FilterRecord* record, const int64_t* map,
                      const SampleRequest& request)
{
    const SampleBlockDeep source = {
        .data = request.source,
        .bounds = SourceBounds<Rect32>(request),
        .rowBytes = request.sourceRowBytes,
        .columnBytes = request.sourceColumnBytes,
        .planes = static_cast<int16_t>(request.planes),
        .depth = static_cast<int16_t>(record->depth),
    };
    const Rect32 area = DestinationArea<Rect32>(request);
    const SampleBlockDeep destination = {
        .data = request.destination,
        .bounds = area,
        .rowBytes = request.destinationRowBytes,
        .columnBytes = request.destinationColumnBytes,
        .planes = static_cast<int16_t>(request.planes),
        .depth = static_cast<int16_t>(record->depth),
    };
    return routine(&source, &destination, &area, map, request.method);
}

}  // namespace

ResultCode SampleFixedOneAxisA(const FilterRecord* record, int32_t* columns, const SampleRequest& request)
{
    ClampColumns(columns, request);
    return Sample8(record->samplingProcs->columnsOnePlane, columns, WithRowsOfDestination(request), 0, 1);
}

ResultCode SampleFixedOneAxisB(const FilterRecord* record, int64_t* columns, const SampleRequest& request)
{
    ClampColumns(columns, request);
    return SampleDeep(record->samplingProcs->columnsDeep, record, columns, WithRowsOfDestination(request));
}

ResultCode SampleFixedOneAxisC(const FilterRecord* record, int32_t* columns, const SampleRequest& request)
{
    ClampColumns(columns, request);
    const SamplingProcs* procs = record->samplingProcs;
    return SampleAllPlanes8(procs, procs->columnsOnePlane, procs->columnsAllPlanes, columns,
                            WithRowsOfDestination(request));
}

ResultCode SampleFixedTwoAxes(const FilterRecord* record, int32_t* points, const SampleRequest& request)
{
    ClampPoints(points, request);
    return Sample8(record->samplingProcs->pointsOnePlane, points, request, 0, 1);
}

ResultCode SampleFixedPoints8(const FilterRecord* record, int32_t* points, const SampleRequest& request)
{
    ClampPoints(points, request);
    const SamplingProcs* procs = record->samplingProcs;
    return SampleAllPlanes8(procs, procs->pointsOnePlane, procs->pointsAllPlanes, points, request);
}

ResultCode SampleFixedPoints16(const FilterRecord* record, int64_t* points, const SampleRequest& request)
{
    ClampPoints(points, request);
    return SampleDeep(record->samplingProcs->pointsDeep, record, points, request);
}

int16_t GetInterpolationMethod(const FilterRecord* record)
{
    intptr_t value = 0;
    record->propertyProcs->get(kHostSignature, "intp"_4cc, 0, &value, nullptr);
    return static_cast<int16_t>(value - 1);
}
