#include "standin/host/export.h"

#include "standin/host/files.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

namespace {

// What the save dialog proposes comes from the document.
void NameAfter(const std::filesystem::path& file, Document& document)
{
    const std::u16string name = (file.parent_path() / file.stem()).u16string() + u'\0';
    document.properties.Set("neun", std::u16string_view(name));
}

}  // namespace

int RunExportForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindPlugIn(line, line.words[0], "Export");
    const std::filesystem::path file = PathOfNewFile(line.words[1]);
    Document document = NewDocument(line);
    NameAfter(file, document);
    RunOptions options = ChosenRunOptions(line, plugIn);
    if (!options.script.Find("PthS"))
        options.script.Set("PthS", Enumeration{"AllP"});
    const ExportOutcome outcome = Export(plugIn).Run(document, file, options);
    return Report(line, plugIn, outcome, LogLines(outcome.steps));
}

}  // namespace StandIn
