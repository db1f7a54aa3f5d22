/*
 * Runs an export plug-in by calling its entry point with one selector after another on a shared
 * record, and gathers what happened in an outcome. The constructor of ExportRun starts the run and
 * fills the record, each call adds a step, and Finish collects the recorded script and ends the
 * run. Export::Run goes through the usual sequence after a check of availability, while
 * Export::Call sends just the selectors that it is given. SetPaths stands apart and stores paths
 * among the document's properties.
 */
#include "standin/host/export.h"

#include "host/selectors.h"
#include "standin/host/availability.h"
#include "standin/host/host.h"

namespace StandIn {

namespace {

std::string NameOf(int16_t selector)
{
    // Indexed by selector, so the order has to follow the selectors' values. One outside the
    // range, such as -1, becomes "selector -1".
    static constexpr const char* kNames[] = {"about", "start", "continue", "finish", "prepare"};
    const bool isKnown = selector >= kExport_About && selector <= kExport_Prepare;
    return isKnown ? kNames[selector] : "selector " + std::to_string(selector);
}

// One run from the first selector to the last.
class ExportRun {
public:
    ExportRun(const PlugIn& plugIn, Document& document, const RunOptions& options, intptr_t& data);

    // Either one ends the run and moves the outcome out, so an object serves for a single call.
    ExportOutcome Run();
    ExportOutcome Call(std::span<const int16_t> selectors);

private:
    void DescribeDocument(const Document& document);
    ResultCode Call(int16_t selector);
    void Finish(ResultCode result);

    const PlugIn& m_plugIn;
    // Refers to the caller's value, so what the plug-in stores there lasts from one selector to
    // the next and beyond this object.
    intptr_t& m_data;

    DocumentDescription m_description;
    ExportRecord m_record = {};
    DescriptorParameters m_descriptorParameters = {};
    ExportOutcome m_outcome;
};

ExportRun::ExportRun(const PlugIn& plugIn, Document& document, const RunOptions& options, intptr_t& data)
    : m_plugIn(plugIn)
    , m_data(data)
    , m_description(document)
{
    StartRun(options, document);
    TheHost().plugInName = plugIn.name;
    m_descriptorParameters = MakeDescriptorParameters(options);
    OfferServices(m_record, m_descriptorParameters);
    // Fails whatever Enter answers, as this host has no pixels to deliver.
    m_record.advanceState = [] {
        TheHost().calls.Enter("advanceState");
        return kIoError;
    };
    m_record.documentInfo = m_description.Info();
    m_record.maxData = document.maximumSpace;
    DescribeDocument(document);
    // Comes last, so that a caller can override anything set above.
    if (options.changeExportRecord)
        options.changeExportRecord(m_record);
}

void ExportRun::DescribeDocument(const Document& document)
{
    const Picture& picture = document.picture;
    m_record.imageMode = document.mode;
    // The 16-bit fields keep only the low bits: a width of 40000 arrives there as -25536. The flag
    // below tells the plug-in that it can use the 32-bit ones.
    m_record.imageWidth32 = picture.width;
    m_record.imageHeight32 = picture.height;
    m_record.imageWidth = static_cast<int16_t>(picture.width);
    m_record.imageHeight = static_cast<int16_t>(picture.height);
    m_record.hostSupports32BitCoordinates = 1;
    m_record.depth = static_cast<int16_t>(document.mode == kMode_Bitmap ? 1 : picture.depth);
    m_record.planes = static_cast<int16_t>(picture.planes);
    m_record.hRes = m_record.vRes = static_cast<Fixed>(document.resolution * kFixedOne);
}

ResultCode ExportRun::Call(int16_t selector)
{
    // A plug-in that never writes a result thus counts as successful.
    ResultCode result = kNoError;
    AboutRecord about = MakeAboutRecord();
    void* record = selector == kExport_About ? static_cast<void*>(&about) : &m_record;
    m_plugIn.entry(selector, record, &m_data, &result);
    // Noted after the entry returns, so the step shows the record as the plug-in left it.
    m_outcome.steps.push_back({NameOf(selector), result, m_record});
    return result;
}

ExportOutcome ExportRun::Run()
{
    ResultCode result = Call(kExport_Prepare);
    if (!result)
        result = Call(kExport_Start);
    // Finish is sent only when prepare and start both succeeded; otherwise the first error is the
    // outcome. A rectangle that isn't empty after start is a request for pixels: it is blamed, but
    // the sequence goes on.
    if (!result) {
        const Rect16& wanted = m_record.rect;
        if (wanted.top < wanted.bottom && wanted.left < wanted.right)
            TheHost().calls.Blame("the export asks for pixels, which this host doesn't deliver");
        result = Call(kExport_Finish);
    }
    Finish(result);
    return std::move(m_outcome);
}

ExportOutcome ExportRun::Call(std::span<const int16_t> selectors)
{
    // Goes on after errors, so the outcome has the last selector's result, and kNoError for an
    // empty list. Earlier errors are found in the steps.
    ResultCode result = kNoError;
    for (const int16_t selector : selectors)
        result = Call(selector);
    Finish(result);
    return std::move(m_outcome);
}

void ExportRun::Finish(ResultCode result)
{
    m_outcome.result = result;
    TakeRecordedScript(m_descriptorParameters, m_outcome);
    EndRun(m_outcome);
}

}  // namespace

void SetPaths(Document& document, std::span<const Path> paths)
{
    // Stays -1 when no path is the target; with several, the last one wins.
    int32_t target = -1;
    for (int32_t index = 0; index < std::ssize(paths); ++index) {
        const Path& path = paths[index];
        document.properties.Set("unmp", std::u16string_view(Utf16Of(path.name) + u'\0'), index);
        document.properties.Set("paQZ", path.text, index);
        if (path.isTarget)
            target = index;
    }
    document.properties.Set("nupa", paths.size());
    document.properties.Set("tgpa", target);
}

ExportOutcome Export::Run(Document& document, const std::filesystem::path& file, RunOptions options)
{
    ExportOutcome outcome;
    // A refusal returns before a run is started, so the plug-in isn't called and there are no
    // steps.
    outcome.refusal = WhyUnavailable(m_plugIn.properties, document);
    if (!outcome.refusal.empty()) {
        outcome.result = kExportBadParameters;
        return outcome;
    }
    options.script.Set("In  ", FileName{file});
    return ExportRun(m_plugIn, document, options, m_data).Run();
}

ExportOutcome Export::Call(Document& document, std::span<const int16_t> selectors, const RunOptions& options)
{
    // Neither checks availability nor adds a file to the script.
    return ExportRun(m_plugIn, document, options, m_data).Call(selectors);
}

}  // namespace StandIn
