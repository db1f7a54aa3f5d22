#include "standin/program/forms.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunExportForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindPlugIn(line, line.words[0], "Export");
    throw std::runtime_error(plugIn.name + ": this host can't drive the export yet");
}

}  // namespace StandIn
