/*
 * Drives a filter plug-in through its selectors and plays the host for it. Filter::Run settles
 * whether and in which case the document can be filtered; a FilterRun then fills the record, calls
 * the entry point and serves the rectangles that the filter leaves in the record. Pixels go from
 * Source() into the input buffer and from the output buffer into m_destination, a working copy
 * that replaces the document's picture only after success. Process and Advance write the output
 * back before they supply new buffers, since the next output buffer is filled from that copy.
 */
#include "standin/host/filter.h"

#include "standin/host/availability.h"
#include "standin/host/delivery.h"
#include "standin/host/filter_case.h"
#include "standin/host/host.h"
#include "standin/host/matting.h"

#include <algorithm>

namespace StandIn {

namespace {

// The values index kSelectorNames, so both lists have to keep the same order.
enum Selector : int16_t { kAbout, kParameters, kPrepare, kStart, kContinue, kFinish };
constexpr const char* kSelectorNames[] = {"about", "parameters", "prepare", "start", "continue", "finish"};

constexpr uint8_t kNeverWritten = 0xCD;

Rect32 Widen(const Rect16& rect)
{
    return {rect.top, rect.left, rect.bottom, rect.right};
}

// Coordinates above 32767 don't survive the cast: 40000 becomes -25536. The full values stay in
// m_big, which the record points to.
Rect16 Narrow(const Rect32& rect)
{
    return {static_cast<int16_t>(rect.top), static_cast<int16_t>(rect.left),
            static_cast<int16_t>(rect.bottom), static_cast<int16_t>(rect.right)};
}

Point16 Narrow(const Point32& point)
{
    return {static_cast<int16_t>(point.v), static_cast<int16_t>(point.h)};
}

// What the mask selects of the new sample; the rest stays the old one.
template <typename Sample>
Sample Blend(Sample oldSample, Sample newSample, int32_t mask)
{
    // For integers, adding 127 before the division by 255 rounds to the nearest value, and the
    // masks 0 and 255 give back exactly the old and the new sample. With 100, 200 and a mask of
    // 128, (25600 + 12700 + 127) / 255 gives 150.
    if constexpr (std::is_same_v<Sample, float>)
        return oldSample + (newSample - oldSample) * (static_cast<float>(mask) / 255);
    else
        return static_cast<Sample>((newSample * mask + oldSample * (255 - mask) + 127) / 255);
}

// Both pictures need the same size and plane count, since the two sample pointers advance in step.
// The mask has one value per pixel, which serves for all of its planes.
template <typename Sample>
void KeepUnselected(const Picture& source, const Picture& selection, Picture& destination)
{
    for (int32_t row = 0; row < source.height; ++row) {
        const Sample* oldSample = source.Row<Sample>(row);
        Sample* newSample = destination.Row<Sample>(row);
        for (int32_t column = 0; column < source.width; ++column) {
            const int32_t mask = selection.Row(row)[column];
            for (int32_t plane = 0; plane < source.planes; ++plane, ++oldSample, ++newSample)
                *newSample = Blend(*oldSample, *newSample, mask);
        }
    }
}

// One run from the first selector to the last. The callback for the next buffers finds it through `current`.
class FilterRun {
public:
    FilterRun(const PlugIn& plugIn, const FilterCase& filterCase, Document& document,
              const RunOptions& options, intptr_t& data, Handle& parameters);
    ~FilterRun() { current = nullptr; }

    FilterOutcome Run();
    FilterOutcome Call(std::span<const int16_t> selectors);

private:
    void PreparePictures();
    void SpoilDestination();
    void DescribeDocument();
    void DescribeLayer();

    ResultCode Call(int16_t selector);
    ResultCode Process();
    ResultCode Advance();
    ResultCode Supply();
    void TakeOutput();
    void SupplyNothing();
    bool WantsMore() const;
    bool WritesBesideArea() const;

    // m_big.inUse tells which rectangles count, the 32-bit ones in m_big or the 16-bit ones in the
    // record. They are read afresh each time, because the filter changes them from call to call.
    Rect32 InRect() const { return m_big.inUse ? m_big.inRect : Widen(m_record.inRect); }
    Rect32 OutRect() const { return m_big.inUse ? m_big.outRect : Widen(m_record.outRect); }
    Rect32 MaskRect() const;

    void Finish(ResultCode result);
    void ChangeDocument();

    // The document's picture, unless its transparency had to be prepared.
    const Picture& Source() const { return m_prepared.samples.empty() ? m_document.picture : m_prepared; }

    // The lambda in advanceState captures nothing, so it needs a way to the run that isn't an
    // object. The constructor replaces this pointer and the destructor clears it, hence runs must
    // not nest.
    static FilterRun* current;

    const PlugIn& m_plugIn;
    const FilterCase& m_case;
    Document& m_document;
    const RunOptions& m_options;
    intptr_t& m_data;
    Handle& m_parameters;

    DocumentDescription m_description;
    FilterRecord m_record = {};
    BigDocument m_big = {};
    DescriptorParameters m_descriptorParameters = {};
    // Stays empty when the filter takes the transparency as it is; Source() goes by that.
    Picture m_prepared;
    Picture m_destination;
    Delivery m_input;
    Delivery m_output;
    Delivery m_mask;
    FilterOutcome m_outcome;
};

FilterRun* FilterRun::current = nullptr;

// The record is complete before options.changeFilterRecord sees it, so that a caller can override
// what the host has set.
FilterRun::FilterRun(const PlugIn& plugIn, const FilterCase& filterCase, Document& document,
                     const RunOptions& options, intptr_t& data, Handle& parameters)
    : m_plugIn(plugIn)
    , m_case(filterCase)
    , m_document(document)
    , m_options(options)
    , m_data(data)
    , m_parameters(parameters)
    , m_description(document)
    , m_destination(document.picture)
{
    current = this;
    PreparePictures();
    StartRun(options, document);
    TheHost().plugInName = plugIn.name;
    m_descriptorParameters = MakeDescriptorParameters(options);
    OfferServices(m_record, m_descriptorParameters);
    m_record.advanceState = [] { return current->Advance(); };
    m_record.parameters = parameters;
    m_record.bigDocument = &m_big;
    m_record.documentInfo = m_description.Info();
    DescribeDocument();
    DescribeLayer();
    if (options.changeFilterRecord)
        options.changeFilterRecord(m_record);
}

void FilterRun::PreparePictures()
{
    // Straight data needs no preparation. Otherwise the destination starts again from the prepared
    // picture, so that it has the same form as the input. Spoiling has to come after this, or the
    // copy would undo it.
    if (m_document.HasTransparency() && m_case.inputHandling != "InStraightData") {
        m_prepared = m_document.picture;
        PrepareInput(m_case.inputHandling, m_document, m_prepared);
        m_destination = m_prepared;
    }
    if (!m_case.copiesSource)
        SpoilDestination();
}

// The filter has to write all of its area, so nothing there may look as if it had.
void FilterRun::SpoilDestination()
{
    // In the other cases the transparency isn't the filter's to write and keeps its values. An RGB
    // layer at 16 bits gets (3 + 1) * 16 / 8 = 8 spoiled bytes per pixel, a protected one only 6.
    const bool hasTransparency = m_case.number == kCase_Layer || m_case.number == kCase_LayerSelection;
    const int32_t planes = m_document.ColorPlanes() + hasTransparency;
    const Rect32 area = m_document.FilterArea();
    for (int32_t row = area.top; row < area.bottom; ++row) {
        for (int32_t column = area.left; column < area.right; ++column)
            std::fill_n(m_destination.Row(row) + column * m_destination.PixelBytes(),
                        planes * m_destination.depth / 8, kNeverWritten);
    }
}

void FilterRun::DescribeDocument()
{
    const Picture& picture = m_document.picture;
    // The 32-bit values come first, as the 16-bit fields are cut down from them. For a document
    // that doesn't float, floatCoord stays zero.
    m_big.imageSize = {picture.height, picture.width};
    m_big.filterRect = m_document.FilterArea();
    m_big.wholeSize = m_big.imageSize;
    if (m_document.floatsAt)
        m_big.floatCoord = *m_document.floatsAt;
    m_record.imageSize = Narrow(m_big.imageSize);
    m_record.filterRect = Narrow(m_big.filterRect);
    m_record.wholeSize = Narrow(m_big.wholeSize);
    m_record.floatCoord = Narrow(m_big.floatCoord);

    m_record.imageMode = m_document.mode;
    m_record.depth = picture.depth;
    m_record.hRes = m_record.vRes = static_cast<Fixed>(m_document.resolution * kFixedOne);
    std::ranges::copy(m_document.foreground, m_record.foreground);
    std::ranges::copy(m_document.background, m_record.background);
    m_record.maxSpace = m_document.maximumSpace;
    m_record.inputPadding = m_record.outputPadding = m_record.maskPadding = kPadding_None;
    m_record.samplingSupport = 1;
    m_record.inputRate = m_record.maskRate = kFixedOne;
}

void FilterRun::DescribeLayer()
{
    m_record.filterCase = m_case.number;
    m_record.isFloating = m_case.number == kCase_Floating;
    m_record.haveMask = !m_document.selection.samples.empty();
    m_record.autoMask = true;
    m_record.planes = static_cast<int16_t>(m_document.ColorPlanes());
    // Relies on the order of the enum, where 4 to 7 are the layer cases. Each has a transparency
    // plane to read, but only 4 and 5 have one to write.
    if (m_case.number >= kCase_Layer) {
        m_record.inLayerPlanes = m_record.outLayerPlanes = m_record.planes;
        m_record.inTransparencyMask = 1;
        m_record.outTransparencyMask = m_case.number < kCase_ProtectedLayer;
    }
}

// The finish selector goes out whenever start has succeeded, even after a failure in Process, and
// the first error is the one reported. If an earlier selector fails, there is no finish.
FilterOutcome FilterRun::Run()
{
    ResultCode result = Call(kParameters);
    if (!result)
        result = Call(kPrepare);
    if (!result)
        result = Call(kStart);
    if (!result) {
        result = Process();
        const ResultCode finishing = Call(kFinish);
        if (!result)
            result = finishing;
    }
    Finish(result);
    return std::move(m_outcome);
}

// Failures don't stop the list, so the last selector's result alone reaches Finish and decides
// whether the document changes. An empty list counts as success.
FilterOutcome FilterRun::Call(std::span<const int16_t> selectors)
{
    ResultCode result = kNoError;
    for (const int16_t selector : selectors) {
        result = Call(selector);
        if (selector == kContinue)
            TakeOutput();
        if (!result && (selector == kStart || selector == kContinue))
            Supply();
    }
    Finish(result);
    return std::move(m_outcome);
}

ResultCode FilterRun::Call(int16_t selector)
{
    ResultCode result = kNoError;
    AboutRecord about = MakeAboutRecord();
    void* record = selector == kAbout ? static_cast<void*>(&about) : &m_record;
    m_plugIn.entry(selector, record, &m_data, &result);
    const bool isKnown = selector >= kAbout && selector <= kFinish;
    const std::string name = isKnown ? kSelectorNames[selector] : "selector " + std::to_string(selector);
    // Checked after each call, so that the blame names the selector during which the damage was
    // done.
    if (!m_input.IsIntact() || !m_output.IsIntact() || !m_mask.IsIntact())
        TheHost().calls.Blame("something was written beside a buffer at " + name);
    m_outcome.steps.push_back({name, result, m_record, m_big});
    return result;
}

// The filter is called as long as it asks for more. What it made last, perhaps at the start already, is taken
// although it asks for nothing.
ResultCode FilterRun::Process()
{
    TakeOutput();
    ResultCode result = Supply();
    while (!result && WantsMore()) {
        result = Call(kContinue);
        if (!result) {
            TakeOutput();
            result = Supply();
        }
    }
    return result;
}

Rect32 FilterRun::MaskRect() const
{
    // Without a mask a leftover maskRect must not count, or WantsMore would keep the loop going
    // for nothing.
    if (!m_record.haveMask)
        return {};
    return m_big.inUse ? m_big.maskRect : Widen(m_record.maskRect);
}

bool FilterRun::WantsMore() const
{
    return !IsEmpty(InRect()) || !IsEmpty(OutRect()) || !IsEmpty(MaskRect());
}

// A filter that goes on after a failure must not find the old buffers.
ResultCode FilterRun::Advance()
{
    if (TheHost().calls.Enter("advanceState")) {
        SupplyNothing();
        return kIoError;
    }
    if (!m_input.IsIntact() || !m_output.IsIntact() || !m_mask.IsIntact())
        TheHost().calls.Blame("something was written beside a buffer before advanceState");
    // The output goes first: the new output buffer is filled from m_destination, which must
    // already hold what the filter has just written.
    TakeOutput();
    return Supply();
}

void FilterRun::TakeOutput()
{
    // WriteBack isn't told the rectangle, as the record may already hold the next one; m_output
    // has to go by what it was filled for. Clearing leaves no old output for a second call to
    // write.
    m_output.WriteBack(m_destination, m_big.filterRect);
    m_output.Clear();
}

// There is nothing to write beside the filter's area. Only previews leave reduced rectangles behind.
bool FilterRun::WritesBesideArea() const
{
    const Rect32 out = OutRect();
    const Rect32& area = m_big.filterRect;
    return m_options.playInfo != kPlay_ShowDialog && !IsEmpty(out) &&
           (out.top < area.top || out.left < area.left || out.bottom > area.bottom || out.right > area.right);
}

ResultCode FilterRun::Supply()
{
    if (WritesBesideArea())
        TheHost().calls.Blame("the out rectangle reaches beyond the filter's area");
    const Request input = {InRect(), m_record.inLoPlane, m_record.inHiPlane, m_record.inputRate,
                           m_record.inputPadding};
    const Request output = {OutRect(), m_record.outLoPlane, m_record.outHiPlane, m_record.inputRate,
                            m_record.outputPadding};
    const Request mask = {MaskRect(), 0, 0, m_record.maskRate, m_record.maskPadding};
    // The source stays the same during a run, so an input buffer can serve again. The output
    // buffer is filled anew from the destination and shows the filter what it has written so far.
    ResultCode result = m_input.IsWorthKeepingFor(input) ? kNoError : m_input.Fill(Source(), input);
    if (!result)
        result = m_output.Fill(m_destination, output);
    if (!result)
        result = m_mask.Fill(m_document.selection, mask);
    // All or nothing: when one of the three can't be filled, the record must not point at the
    // others.
    if (result) {
        SupplyNothing();
        return result;
    }
    m_record.inData = m_input.Data();
    m_record.inRowBytes = m_input.RowBytes();
    m_record.inColumnBytes = m_input.ColumnBytes();
    m_record.outData = m_output.Data();
    m_record.outRowBytes = m_output.RowBytes();
    m_record.outColumnBytes = m_output.ColumnBytes();
    m_record.maskData = m_mask.Data();
    m_record.maskRowBytes = m_mask.RowBytes();
    return kNoError;
}

void FilterRun::SupplyNothing()
{
    m_input.Clear();
    m_output.Clear();
    m_mask.Clear();
    m_record.inData = m_record.outData = m_record.maskData = nullptr;
}

void FilterRun::Finish(ResultCode result)
{
    // The filter may have made or replaced the handle, so it is read back from the record. Keep
    // gets it ahead of EndRun, because Filter hands it to the next run.
    m_parameters = m_record.parameters;
    m_outcome.result = result;
    TakeRecordedScript(m_descriptorParameters, m_outcome);
    TheHost().memory.Keep(m_parameters);
    EndRun(m_outcome);
    if (!result)
        ChangeDocument();
}

void FilterRun::ChangeDocument()
{
    // Restoring comes before blending, as the old samples that are blended in are the document's
    // own and not the prepared ones.
    if (m_document.HasTransparency())
        RestoreLayer(m_case.outputHandling, m_document, Source(), m_destination);
    // When the filter clears autoMask, its output is taken as it is, unselected pixels included.
    if (m_record.haveMask && m_record.autoMask) {
        if (m_document.picture.depth == 8)
            KeepUnselected<uint8_t>(m_document.picture, m_document.selection, m_destination);
        else if (m_document.picture.depth == 16)
            KeepUnselected<uint16_t>(m_document.picture, m_document.selection, m_destination);
        else
            KeepUnselected<float>(m_document.picture, m_document.selection, m_destination);
    }
    m_document.picture = std::move(m_destination);
}

FilterOutcome Refuse(std::string reason)
{
    FilterOutcome outcome;
    outcome.refusal = std::move(reason);
    outcome.result = kFilterBadMode;
    return outcome;
}

}  // namespace

FilterOutcome Filter::Run(Document& document, const RunOptions& options)
{
    const std::string refusal = WhyUnavailable(m_plugIn.properties, document);
    if (!refusal.empty())
        return Refuse(refusal);
    if (IsEmpty(document.FilterArea()))
        return Refuse("nothing is selected");
    const std::optional<FilterCase> filterCase = ChooseFilterCase(m_plugIn.properties, document);
    if (!filterCase)
        return Refuse(m_plugIn.name + " can't filter a layer with transparency");
    if (!filterCase->worksWithBlankData && document.HasTransparency() && IsBlank(document))
        return Refuse("the layer is empty");
    return FilterRun(m_plugIn, *filterCase, document, options, m_data, m_parameters).Run();
}

FilterOutcome Filter::Call(Document& document, std::span<const int16_t> selectors, const RunOptions& options)
{
    // Nothing is refused here: a document without a fitting case runs with the defaults of
    // FilterCase, so selectors can be tried on it all the same.
    const FilterCase filterCase = ChooseFilterCase(m_plugIn.properties, document).value_or(FilterCase());
    return FilterRun(m_plugIn, filterCase, document, options, m_data, m_parameters).Call(selectors);
}

}  // namespace StandIn
