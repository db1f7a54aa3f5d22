#include "standin/host/filter.h"

#include "standin/host/picture_file.h"
#include "standin/program/forms.h"
#include "standin/program/outlines.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunFilterForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindPlugIn(line, line.words[0], "Filter");
    const std::filesystem::path result = ResultPath(line.words[2]);
    Document document = OpenDocument(line, PathOf(line.words[1]));
    const FilterOutcome outcome = Filter(plugIn).Run(document, ChosenRunOptions(line, plugIn));
    const int exitCode = Report(line, plugIn, outcome, LogLines(outcome.steps));
    if (outcome.Succeeded()) {
        const std::vector<Outline> outlines = OutlinesIn(outcome.recorded.value_or(Script()));
        PrintOutlines(outlines);
        DrawOutlines(outlines, document.picture);
        WritePicture(result, document.picture);
    }
    return exitCode;
}

}  // namespace StandIn
