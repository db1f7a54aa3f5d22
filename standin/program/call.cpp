#include "standin/host/filter.h"
#include "standin/host/format.h"
#include "standin/host/host.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

namespace {

std::vector<int16_t> Selectors(const CommandLine& line)
{
    std::vector<int16_t> selectors;
    for (size_t i = 1; i < line.words.size(); ++i)
        selectors.push_back(ParseSelector(line.words[i]));
    return selectors;
}

// Without a document: every plug-in finds the host's services and nothing else.
template <typename Record>
std::vector<ResultCode> CallWithoutDocument(const PlugIn& plugIn, std::span<const int16_t> selectors,
                                            const RunOptions& options)
{
    Document document((Picture()));
    StartRun(options, document);
    DescriptorParameters parameters = {};
    parameters.playInfo = options.playInfo;
    parameters.write = TheWriteDescriptorProcs();
    parameters.read = TheReadDescriptorProcs();
    Record record = {};
    OfferServices(record, parameters);
    record.advanceState = [] { return kIoError; };
    AboutRecord about = MakeAboutRecord();

    intptr_t data = 0;
    std::vector<ResultCode> results;
    for (const int16_t selector : selectors) {
        ResultCode result = kNoError;
        plugIn.entry(selector, selector == 0 ? static_cast<void*>(&about) : &record, &data, &result);
        results.push_back(result);
    }
    return results;
}

// The host is a Filter or a Format.
template <typename Host>
std::vector<ResultCode> CallWithDocument(const PlugIn& plugIn, std::span<const int16_t> selectors,
                                         const CommandLine& line)
{
    const Point32 size = line.size.value_or(Point32{480, 640});
    Document document(Picture(size.h, size.v, 3));
    std::vector<ResultCode> results;
    for (const auto& step : Host(plugIn).Call(document, selectors, ChosenRunOptions(line)).steps)
        results.push_back(step.result);
    return results;
}

}  // namespace

int RunCallForm(const CommandLine& line)
{
    const PlugIn& plugIn = ChosenModule(line).Find(line.words[0]);
    const std::vector<int16_t> selectors = Selectors(line);
    const std::string kind = KindOf(plugIn);
    const std::vector<ResultCode> results =
        kind == "Filter"   ? CallWithDocument<Filter>(plugIn, selectors, line)
        : kind == "Format" ? CallWithDocument<Format>(plugIn, selectors, line)
                           : CallWithoutDocument<ExportRecord>(plugIn, selectors, ChosenRunOptions(line));
    bool succeeded = true;
    for (size_t i = 0; i < results.size(); ++i) {
        PrintResult("Entry" + plugIn.name + " " + std::to_string(selectors[i]), results[i]);
        succeeded &= results[i] == kNoError;
    }
    return succeeded ? 0 : 1;
}

}  // namespace StandIn
