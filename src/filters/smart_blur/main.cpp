#include "filters/common/preview.h"
#include "filters/common/script.h"
#include "filters/common/tiles.h"
#include "filters/smart_blur/globals.h"

#include <algorithm>
#include <cmath>

namespace Project {

SmartBlurGlobals* smartBlurGlobals;

namespace {

// For the radius and the threshold alike.
template <auto kField>
constexpr ScriptParameter ScriptExtent(FourCharCode key)
{
    return {
        .key = key,
        .type = "doub"_4cc,
        .read = [](const ScriptParameter&, const ScriptReader& script, void* parameters) -> ResultCode {
            double value = 0;
            const ResultCode result = script.procs->getFloat(script.reader, &value);
            if (!result)
                FieldOf<kField>(parameters) = static_cast<float>(std::fmin(std::fmax(value, 0.1), 100));
            return result;
        },
        .write = [](const ScriptParameter& self, const ScriptWriter& script,
                    const void* parameters) -> ResultCode {
            const double value = FieldOf<kField>(parameters);
            return script.procs->putFloat(script.writer, self.key, &value);
        },
    };
}

constexpr ScriptChoice kQualities[] = {
    {"SBQM"_4cc, kSmartBlur_Medium},
    {"SBQH"_4cc, kSmartBlur_High},
    {"SBQL"_4cc, kSmartBlur_Low},
};
constexpr ScriptChoice kModes[] = {
    {"SBME"_4cc, kSmartBlur_EdgeOnly},
    {"SBMO"_4cc, kSmartBlur_OverlayEdge},
    {"SBMN"_4cc, kSmartBlur_Normal},
};
constexpr ScriptParameter kScriptParameters[] = {
    ScriptExtent<&SmartBlurParameters::radius>("Rds "_4cc),
    ScriptExtent<&SmartBlurParameters::threshold>("Thsh"_4cc),
    ScriptEnumeration<&SmartBlurParameters::quality>("SmBQ"_4cc, "SmBQ"_4cc, kQualities),
    ScriptEnumeration<&SmartBlurParameters::mode>("SmBM"_4cc, "SmBM"_4cc, kModes),
};
const FilterScript script("EntrySmartBlur", kScriptParameters);

SmartBlurParameters& Parameters(const SmartBlurGlobals& globals)
{
    return ParametersOf<SmartBlurParameters>(*globals.record);
}

struct Area {
    int32_t height;
    int32_t width;
    int32_t planes;
};

// Bands overlap by one row, and each is blurred with what lies around it.
struct Band {
    int32_t firstRow;
    int32_t endRow;
    int32_t firstSourceRow;
    int32_t endSourceRow;
};

struct BandPixels {
    PixelBlock source;
    PixelBlock destination;
};

// The rows of a band whose pixels and work fit in half of the space that the filter has asked for.
int32_t RowsThatFit(const SmartBlurGlobals& globals, const Area& area)
{
    const int32_t budget = globals.record->bufferSpace / 2;
    const float space = static_cast<float>(budget - 65536) -
                        static_cast<float>(8 * area.width) * (globals.settings.radius + 1);
    return static_cast<int32_t>(space / static_cast<float>(2 * area.width * (area.planes + 2)));
}

// Calls work(plane, number) for each plane, several at once.
template <typename Work>
void ForPlanes(SmartBlurGlobals::Run& run, int32_t firstPlane, int32_t planes, const Work& work)
{
    run.pool.ForRows(planes, [&](int32_t first, int32_t end) {
        for (int32_t i = first; i < end; ++i)
            work(run.planes[i], firstPlane + i);
    });
}

ResultCode BlurPlanes(SmartBlurGlobals& globals, const Area& area, const Band& band, const BandPixels& pixels,
                      int32_t firstPlane, int32_t planes)
{
    SmartBlurGlobals::Run& run = globals.run;
    for (int32_t i = 0; i < planes; ++i) {
        if (const ResultCode error =
                ReserveSmartBlurPlane(run.planes[i], band.endSourceRow - band.firstSourceRow, area.width))
            return error;
    }
    ForPlanes(run, firstPlane, planes, [&](SmartBlurPlane& plane, int32_t number) {
        LoadSmartBlurPlane(plane, pixels.source, number);
    });
    for (int32_t scale = 0; scale < run.influence.scales; ++scale) {
        ForPlanes(run, firstPlane, planes, [&](SmartBlurPlane& plane, int32_t) {
            SweepSmartBlurPlane(plane, run.influence, scale, globals.settings.quality);
        });
        if (globals.record->abortProc())
            return kUserCancelled;
    }
    ForPlanes(run, firstPlane, planes, [&](const SmartBlurPlane& plane, int32_t number) {
        StoreSmartBlurPlane(plane, band.firstRow - band.firstSourceRow, band.endRow - band.firstRow,
                            pixels.destination, number);
    });
    return kNoError;
}

ResultCode BlurBand(SmartBlurGlobals& globals, const Area& area, const Band& band, const BandPixels& pixels)
{
    for (int32_t plane = 0; plane < area.planes; plane += kSmartBlurPlanesAtOnce) {
        if (const ResultCode error = BlurPlanes(globals, area, band, pixels, plane,
                                                std::min(area.planes - plane, kSmartBlurPlanesAtOnce)))
            return error;
    }
    if (globals.settings.mode != kSmartBlur_Normal && area.height > 1)
        PaintSmartBlurEdges(pixels.destination, band.endRow - band.firstRow, area.width, area.planes,
                            globals.settings);
    return kNoError;
}

// deliver(band, pixels) finds the band's pixels, report(done, total) is told of each band.
template <typename Deliver, typename Report>
ResultCode BlurBands(SmartBlurGlobals& globals, const Area& area, int32_t bandRows, const Deliver& deliver,
                     const Report& report)
{
    const SmartBlurParameters& settings = globals.settings;
    if (const ResultCode error =
            BuildSmartBlurInfluence(globals.run.influence, settings.radius, settings.threshold))
        return error;
    const int32_t step = std::max(bandRows, 2) - 1;
    const int32_t margin = static_cast<int32_t>(std::ceil(settings.radius));
    const int32_t bands = (area.height - 1 + step) / step;
    for (int32_t number = 0; number < bands; ++number) {
        const int32_t firstRow = number * step;
        const Band band = {
            .firstRow = firstRow,
            .endRow = std::min(firstRow + step + 1, area.height),
            .firstSourceRow = std::max(firstRow - margin, 0),
            .endSourceRow = std::min(firstRow + step + 1 + margin, area.height),
        };
        BandPixels pixels;
        if (const ResultCode error = deliver(band, pixels))
            return error;
        if (const ResultCode error = BlurBand(globals, area, band, pixels))
            return error;
        report(number, bands);
    }
    return kNoError;
}

BandPixels DeliveredPixels(const FilterRecord& record)
{
    return {{record.inData, record.inRowBytes, record.inHiPlane - record.inLoPlane + 1},
            {record.outData, record.outRowBytes, record.outHiPlane - record.outLoPlane + 1}};
}

ResultCode FetchBand(FilterRecord& record, const Band& band, BandPixels& pixels)
{
    const Rect16& area = record.filterRect;
    record.inRect.top = static_cast<int16_t>(area.top + band.firstSourceRow);
    record.inRect.bottom = static_cast<int16_t>(area.top + band.endSourceRow);
    record.outRect.top = static_cast<int16_t>(area.top + band.firstRow);
    record.outRect.bottom = static_cast<int16_t>(area.top + band.endRow);
    if (const ResultCode error = record.advanceState())
        return error;
    pixels = DeliveredPixels(record);
    return HasPixels(record) ? kNoError : kFilterBadParameters;
}

void AskForFirstRow(FilterRecord& record)
{
    record.inLoPlane = record.outLoPlane = 0;
    record.inHiPlane = record.outHiPlane = static_cast<int16_t>(record.planes - 1);
    AskForFirstTile(record, record.filterRect.right - record.filterRect.left, 1);
    record.inRect = record.outRect;
}

ResultCode Initialize(SmartBlurGlobals& globals)
{
    globals.showDialog = true;
    if (const ResultCode error = CreateParameters<SmartBlurParameters>(*globals.record))
        return error;
    return IsPresent(globals.record->advanceState) ? kNoError : kHostLacksCapability;
}

ResultCode Prepare(SmartBlurGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (const ResultCode error = script.Read(globals, &Parameters(globals)))
        return error;
    globals.settings = Parameters(globals);
    if (!IsPresent(record.advanceState))
        return kHostLacksCapability;
    record.bufferSpace = record.maxSpace / 4;
    return globals.showDialog ? ReservePreviewMemory(record) : kNoError;
}

ResultCode Start(SmartBlurGlobals& globals)
{
    FilterRecord& record = *globals.record;
    record.inputPadding = record.outputPadding = record.maskPadding = kPadding_RepeatEdge;
    AskForFirstRow(record);
    if (record.haveMask)
        record.maskRect = record.outRect;
    globals.run.pool.Start();
    return kNoError;
}

ResultCode Continue(SmartBlurGlobals& globals)
{
    FilterRecord& record = *globals.record;
    if (globals.showDialog) {
        if (const ResultCode error = EndDialog(globals, RunSmartBlurDialog()))
            return error;
    }
    globals.settings = Parameters(globals);
    AskForFirstRow(record);
    if (record.haveMask)
        record.maskRect = {};  // the host applies it

    const Rect16& rect = record.filterRect;
    const Area area = {rect.bottom - rect.top, rect.right - rect.left, record.planes};
    const int32_t bandRows = RowsThatFit(globals, area);
    if (bandRows < 0)
        return kOutOfMemory;
    constexpr int32_t mostRows = 256;
    const ResultCode result = BlurBands(
        globals, area, std::min(bandRows, mostRows),
        [&](const Band& band, BandPixels& pixels) { return FetchBand(record, band, pixels); },
        record.progressProc);
    ClearRectangles(record);
    return result;
}

ResultCode Finish(SmartBlurGlobals& globals)
{
    return script.Write(globals, &Parameters(globals));
}

}  // namespace

int32_t SmartBlurMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result)
{
    constexpr FilterSteps<SmartBlurGlobals> steps = {Initialize, Prepare, Start, Continue, Finish};
    RunFilterMain(smartBlurGlobals, steps, selector, record, data, result);
    return 0;
}

ResultCode SmartBlurPreviewBand(SmartBlurGlobals& globals, int32_t rows, int32_t width)
{
    const FilterRecord& record = *globals.record;
    if (!HasPixels(record))
        return kNoError;
    const Area area = {rows, width, record.outHiPlane - record.outLoPlane + 1};
    return BlurBands(
        globals, area, RowsThatFit(globals, area),
        [&](const Band& band, BandPixels& pixels) {
            pixels = DeliveredPixels(record);
            pixels.source.data = pixels.source.Row<char>(band.firstSourceRow);
            pixels.destination.data = pixels.destination.Row<char>(band.firstRow);
            return kNoError;
        },
        [](int32_t, int32_t) {});
}

void SmartBlurStoreParameters(bool reset)
{
    Parameters(*smartBlurGlobals) = reset ? SmartBlurParameters() : smartBlurGlobals->settings;
}

}  // namespace Project
