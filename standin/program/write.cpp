#include "standin/program/forms.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunWriteForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindPlugIn(line, line.words[0], "Format");
    throw std::runtime_error(plugIn.name + ": this host can't drive formats yet");
}

}  // namespace StandIn
