/*
 * Has a format plug-in read a file and saves what it read as a picture. The names are checked
 * before the plug-in is called, the document starts with an empty picture, and the result is
 * written only after a successful read.
 */
#include "standin/host/format.h"

#include "standin/host/picture_file.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunReadForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindFormat(line, line.words[0]);
    const std::filesystem::path file = PathOf(line.words[1]);
    const std::filesystem::path result = ResultPath(line.words[2]);
    if (!std::filesystem::exists(file))
        throw FileError(file, "there is no such file");
    Document document((Picture()));
    DescribeDocument(line, document);
    const FormatOutcome outcome = Format(plugIn).Read(file, document, ChosenRunOptions(line, plugIn));
    const int exitCode = Report(line, plugIn, outcome, LogLines(outcome.steps));
    if (outcome.Succeeded())
        WritePicture(result, document.picture);
    return exitCode;
}

}  // namespace StandIn
