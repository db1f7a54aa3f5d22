#include "standin/host/export.h"

#include "standin/host/files.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunExportForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindPlugIn(line, line.words[0], "Export");
    const std::filesystem::path file = std::filesystem::absolute(PathOfNewFile(line.words[1]));
    Document document = NewDocument(line);
    RunOptions options = ChosenRunOptions(line);
    if (!options.script.Find("PthS"))
        options.script.Set("PthS", Enumeration{"AllP"});
    const ExportOutcome outcome = Export(plugIn).Run(document, file, options);
    return Report(line, plugIn, outcome, LogLines(outcome.steps));
}

}  // namespace StandIn
