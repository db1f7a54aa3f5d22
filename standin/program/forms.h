#pragma once
// The forms of the command line, one source file each. A form answers the program's exit code.

#include "standin/program/command_line.h"

namespace StandIn {

int RunFilterForm(const CommandLine& line);
int RunReadForm(const CommandLine& line);
int RunWriteForm(const CommandLine& line);
int RunExportForm(const CommandLine& line);
int RunCallForm(const CommandLine& line);
int RunListForm(const CommandLine& line);
int RunBenchForm(const CommandLine& line);
int RunOverlapForm(const CommandLine& line);

}  // namespace StandIn
