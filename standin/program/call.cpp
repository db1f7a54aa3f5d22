#include "standin/host/export.h"
#include "standin/host/filter.h"
#include "standin/host/format.h"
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

// The host is a Filter, a Format or an Export.
template <typename Host>
std::vector<ResultCode> CallWith(const PlugIn& plugIn, std::span<const int16_t> selectors,
                                 const CommandLine& line)
{
    Document document = NewDocument(line);
    std::vector<ResultCode> results;
    for (const auto& step : Host(plugIn).Call(document, selectors, ChosenRunOptions(line, plugIn)).steps)
        results.push_back(step.result);
    return results;
}

}  // namespace

int RunCallForm(const CommandLine& line)
{
    const PlugIn& plugIn = ChosenModule(line).Find(line.words[0]);
    const std::vector<int16_t> selectors = Selectors(line);
    const std::string kind = KindOf(plugIn);
    const std::vector<ResultCode> results = kind == "Filter"   ? CallWith<Filter>(plugIn, selectors, line)
                                            : kind == "Format" ? CallWith<Format>(plugIn, selectors, line)
                                                               : CallWith<Export>(plugIn, selectors, line);
    bool succeeded = true;
    for (size_t i = 0; i < results.size(); ++i) {
        PrintResult("Entry" + plugIn.name + " " + std::to_string(selectors[i]), results[i]);
        succeeded &= results[i] == kNoError;
    }
    return succeeded ? 0 : 1;
}

}  // namespace StandIn
