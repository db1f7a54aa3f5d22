#include "standin/host/format.h"

#include "standin/host/files.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunWriteForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindFormat(line, line.words[0]);
    Document document = OpenDocument(line, PathOf(line.words[1]));
    const FormatOutcome outcome =
        Format(plugIn).Write(document, PathOf(line.words[2]), ChosenRunOptions(line));
    return Report(line, plugIn, outcome, LogLines(outcome.steps));
}

}  // namespace StandIn
