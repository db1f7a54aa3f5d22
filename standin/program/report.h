#pragma once
// What came of a run: the result for the caller, the recorded parameters and the log in their files.

#include "standin/host/export.h"
#include "standin/host/filter.h"
#include "standin/host/format.h"
#include "standin/program/command_line.h"

namespace StandIn {

// "Twirl: result -128 (the user cancelled)"
void PrintResult(const std::string& what, ResultCode result);

// One selector's line of the log.
Json LogLine(const FilterStep& step);
Json LogLine(const FormatStep& step);
Json LogLine(const ExportStep& step);

template <typename Step>
Json::List LogLines(const std::vector<Step>& steps)
{
    Json::List lines;
    for (const Step& step : steps)
        lines.push_back(LogLine(step));
    return lines;
}

// Prints the result and writes the files that the caller asked for. Answers the program's exit code.
int Report(const CommandLine& line, const PlugIn& plugIn, const Outcome& outcome, const Json::List& logLines);

}  // namespace StandIn
