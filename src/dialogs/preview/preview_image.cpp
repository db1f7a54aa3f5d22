#include "dialogs/preview/preview_image.h"

#include "dialogs/common/dialog.h"
#include "dialogs/preview/own_colors.h"
#include "dialogs/preview/preview_record.h"
#include "filters/common/tiles.h"
#include "host/callbacks/rectangles.h"
#include "host/frame/filter.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

// The preview asks the host in its own way. Afterwards the record asks for what it did before.
class RequestGuard {
public:
    explicit RequestGuard(FilterRecord& record)
        : m_record(record)
        , m_before(record)
    {
    }
    ~RequestGuard()
    {
        m_record.inRect = m_before.inRect;
        m_record.inLoPlane = m_before.inLoPlane;
        m_record.inHiPlane = m_before.inHiPlane;
        m_record.outRect = m_before.outRect;
        m_record.outLoPlane = m_before.outLoPlane;
        m_record.outHiPlane = m_before.outHiPlane;
        m_record.maskRect = m_before.maskRect;
        m_record.inputPadding = m_before.inputPadding;
        m_record.outputPadding = m_before.outputPadding;
        m_record.maskPadding = m_before.maskPadding;
        m_record.inputRate = m_before.inputRate;
        m_record.maskRate = m_before.maskRate;
    }
    RequestGuard(const RequestGuard&) = delete;
    RequestGuard& operator=(const RequestGuard&) = delete;

private:
    FilterRecord& m_record;
    const FilterRecord m_before;
};

// While the filter takes its geometry from the reduced image.
class PreviewMode {
public:
    PreviewMode(PFilter& filter, bool isReduced)
        : m_filter(filter)
    {
        m_filter.SetPreviewMode(isReduced);
    }
    ~PreviewMode() { m_filter.SetPreviewMode(false); }
    PreviewMode(const PreviewMode&) = delete;
    PreviewMode& operator=(const PreviewMode&) = delete;

private:
    PFilter& m_filter;
};

int32_t Columns(const PreviewArea& area)
{
    return area.pixels.right - area.pixels.left;
}

int32_t Rows(const PreviewArea& area)
{
    return area.pixels.bottom - area.pixels.top;
}

PFilter& TheFilter()
{
    return *static_cast<PFilter*>(Velmar::CLumenoFilter::Current());
}

constexpr Rect16 kAnywhere = {0, 0, INT16_MAX, INT16_MAX};

// What the rectangle covers of the limits when it is magnified. By itself it may need more than 16 bits.
Rect16 MagnifyWithin(const Rect32& rect, int32_t factor, const Rect16& limits)
{
    const auto place = [factor](int32_t edge, int16_t low, int16_t high) {
        return static_cast<int16_t>(std::clamp<int32_t>(edge * factor, low, high));
    };
    return {place(rect.top, limits.top, limits.bottom), place(rect.left, limits.left, limits.right),
            place(rect.bottom, limits.top, limits.bottom), place(rect.right, limits.left, limits.right)};
}

Rect16 GrowWithin(const Rect16& rect, const Rect16& margins, const Rect16& limits)
{
    return {static_cast<int16_t>(std::max(rect.top - margins.top, int32_t{limits.top})),
            static_cast<int16_t>(std::max(rect.left - margins.left, int32_t{limits.left})),
            static_cast<int16_t>(std::min(rect.bottom + margins.bottom, int32_t{limits.bottom})),
            static_cast<int16_t>(std::min(rect.right + margins.right, int32_t{limits.right}))};
}

void SetRate(FilterRecord& record, int32_t factor)
{
    record.inputRate = record.maskRate = factor * kFixedOne;
}

void SetPadding(FilterRecord& record, int16_t padding)
{
    record.inputPadding = record.outputPadding = record.maskPadding = padding;
}

// As far as the pixel is selected, it takes the new sample.
uint8_t Blend(uint8_t from, uint8_t to, uint8_t selected)
{
    const int32_t sum = from * (255 - selected) + to * selected + 128;
    return static_cast<uint8_t>((sum + (sum >> 8)) >> 8);
}

uint16_t Blend(uint16_t from, uint16_t to, uint8_t selected)
{
    return static_cast<uint16_t>(((255 - selected) * from + (to * selected + 127)) / 255);
}

float Blend(float from, float to, uint8_t selected)
{
    return from + (to - from) * static_cast<float>(selected) / 255.0f;
}

}  // namespace

ResultCode PreviewImage::Update(const PreviewArea& area, bool onlySource)
{
    if (!m_source || area != m_area) {
        if (const ResultCode error = FetchSource(area))
            return error;
    }
    if (!onlySource && !m_isFiltered) {
        if (const ResultCode error = Filter())
            return error;
        m_isFiltered = true;
    }
    return Magnify(onlySource ? m_source : m_filtered);
}

ResultCode PreviewImage::FetchSource(const PreviewArea& area)
{
    const RequestGuard guard(m_record);
    m_input = {};
    m_rows.Forget();
    AskForPlanes(m_record);
    SetPadding(m_record, kPadding_RepeatEdge);
    SetRate(m_record, area.reduction);
    m_record.inRect = MagnifyWithin(area.pixels, 1, kAnywhere);
    m_record.outRect = {};
    m_record.maskRect = {};
    if (const ResultCode error = m_record.advanceState())
        return error;

    HostPixels input = {
        .data = m_record.inData,
        .rows = Rows(area),
        .columns = Columns(area),
        .rowBytes = m_record.inRowBytes,
        .planes = m_record.inHiPlane - m_record.inLoPlane + 1,
    };
    Samples samples;
    if (const ResultCode error =
            CopyOwnColors(m_record, m_dialog.GetPreviewNeeds().showsTransparency, input, samples))
        return error;

    if (area.reduction != m_area.reduction || area.magnification != m_area.magnification)
        m_isPrepared = false;
    m_source = std::move(samples);
    m_area = area;
    m_pixelBytes = input.planes * m_record.depth / 8;
    m_isFiltered = false;
    return kNoError;
}

// Some filters need the whole area for each pixel. They work on the reduced image; the others work on the
// pixels of the image itself, of which the preview then takes every second one, or third ...
ResultCode PreviewImage::Filter()
{
    if (const ResultCode error = m_filtered.Allocate(m_source.Count()))
        return error;
    std::ranges::copy(m_source, m_filtered.Data());

    const bool isReduced = m_area.magnification == 1 && TheFilter().UsesWholePreview();
    const PreviewNeeds needs = m_dialog.GetPreviewNeeds();
    const RequestGuard guard(m_record);
    const PreviewMode mode(TheFilter(), isReduced);
    const int32_t rate = isReduced ? m_area.reduction : 1;
    const Rect16 area = ReduceRect(m_record.filterRect, rate);
    SetRate(m_record, rate);
    SetPadding(m_record, needs.padding);
    AskForPlanes(m_record);
    if (needs.allInputPlanes)
        m_record.inHiPlane = m_record.outHiPlane;
    if (!m_isPrepared) {
        m_record.inRect = m_record.outRect = area;
        if (const ResultCode error = m_dialog.PreviewParametersChanged())
            return error;
        m_isPrepared = true;
    }
    const int32_t step = m_area.reduction / rate;
    const Rect16 out = MagnifyWithin(m_area.pixels, step, area);
    if (IsRectEmpty16(&out))
        return kNoError;
    const auto choose = [&](const Rect16& part) {
        m_record.outRect = part;
        m_record.inRect =
            needs.inputIsTile ? GrowWithin(part, needs.margins, area) : GrowRect(area, needs.margins);
        AskForMask(m_record);
        if (needs.maskFollowsOutput && m_record.haveMask)
            m_record.maskRect = part;
    };
    if (step == 1 || !needs.rowsStandAlone) {
        choose(out);
        if (const ResultCode error = AskForInput())
            return error;
        return FilterPart(step);
    }
    size_t number = 0;
    for (int32_t row = (out.top + step - 1) / step * step; row < out.bottom; row += step) {
        choose({static_cast<int16_t>(row), out.left, static_cast<int16_t>(row + 1), out.right});
        if (const ResultCode error = m_rows.Deliver(m_record, number++))
            return error;
        if (const ResultCode error = FilterPart(step))
            return error;
    }
    return kNoError;
}

// The host's pixels stay until it is asked for others, so that a changed value alone needs no new ones.
ResultCode PreviewImage::AskForInput()
{
    if (std::memcmp(&m_input, &m_record.inRect, sizeof(m_input)) == 0)
        return kNoError;
    m_input = {};
    if (const ResultCode error = m_record.advanceState())
        return error;
    m_input = m_record.inRect;
    return kNoError;
}

ResultCode PreviewImage::FilterPart(int32_t step)
{
    if (!m_record.outData)
        return kFilterBadParameters;
    if (const ResultCode error = m_dialog.ComputePreviewBand())
        return error;
    WithSampleType(m_record.depth, [&](auto sample) { TakeOutput<decltype(sample)>(step); });
    return kNoError;
}

// The out rectangle lies within what is in view.
template <typename Sample>
void PreviewImage::TakeOutput(int32_t step)
{
    const Rect16& out = m_record.outRect;
    const Rect16& mask = m_record.maskRect;
    const int32_t outPlanes = m_record.outHiPlane - m_record.outLoPlane + 1;
    const int32_t planes = std::min<int32_t>(outPlanes, m_pixelBytes / sizeof(Sample));
    const OwnColors<Sample> colors(m_record, m_dialog.GetPreviewNeeds().showsTransparency);
    const bool isBlended = m_record.haveMask && m_record.autoMask && m_record.maskData;
    const int32_t firstRow = (out.top + step - 1) / step;
    const int32_t firstColumn = (out.left + step - 1) / step;
    for (int32_t row = firstRow; row * step < out.bottom; ++row) {
        const int32_t y = row * step;
        const auto* from =
            reinterpret_cast<const Sample*>(m_record.outData + int64_t{y - out.top} * m_record.outRowBytes);
        const char* selection = m_record.maskData + int64_t{y - mask.top} * m_record.maskRowBytes - mask.left;
        char* to = m_filtered.Data() +
                   (int64_t{row - m_area.pixels.top} * Columns(m_area) - m_area.pixels.left) * m_pixelBytes;
        for (int32_t column = firstColumn; column * step < out.right; ++column) {
            const int32_t x = column * step;
            const Sample* computed = from + int64_t{x - out.left} * outPlanes;
            auto* shown = reinterpret_cast<Sample*>(to + int64_t{column} * m_pixelBytes);
            for (int32_t plane = 0; plane < planes; ++plane) {
                const Sample sample = colors.Get(computed, plane);
                shown[plane] =
                    isBlended ? Blend(shown[plane], sample, static_cast<uint8_t>(selection[x])) : sample;
            }
        }
    }
}

// ---- on the screen --------------------------------------------------------------------------------------

ResultCode PreviewImage::Magnify(const Samples& samples)
{
    const int32_t factor = m_area.magnification;
    const int32_t columns = Columns(m_area);
    const int64_t rowBytes = int64_t{columns} * factor * m_pixelBytes;
    if (const ResultCode error = m_shown.Reserve(rowBytes * factor * Rows(m_area)))
        return error;
    const char* from = samples.Data();
    char* to = m_shown.Data();
    m_shownArea = m_area;
    for (int32_t row = 0; row < Rows(m_area); ++row) {
        const char* firstRow = to;
        for (int32_t column = 0; column < columns; ++column, from += m_pixelBytes) {
            for (int32_t i = 0; i < factor; ++i, to += m_pixelBytes)
                std::memcpy(to, from, m_pixelBytes);
        }
        for (int32_t i = 1; i < factor; ++i, to += rowBytes)
            std::memcpy(to, firstRow, rowBytes);
    }
    return kNoError;
}

void PreviewImage::Draw(Velmar::CSystemPort& port, const Velmar::CPointD& corner)
{
    const int32_t factor = m_shownArea.magnification;
    const HostPixels pixels = {
        .data = m_shown.Data(),
        .rows = Rows(m_shownArea) * factor,
        .columns = Columns(m_shownArea) * factor,
        .rowBytes = Columns(m_shownArea) * factor * m_pixelBytes,
        .planes = m_pixelBytes * 8 / m_record.depth,
    };
    DisplayHostPixels(m_record, pixels, m_dialog.GetPreviewNeeds().showsTransparency, port, corner);
}

}  // namespace Project
