/*
 * Has a format plug-in write a picture into a new file and reports the outcome; the command's
 * words are, in order, the format, the picture and the new file.
 */
#include "standin/host/format.h"

#include "standin/host/files.h"
#include "standin/program/forms.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

namespace StandIn {

int RunWriteForm(const CommandLine& line)
{
    const PlugIn& plugIn = FindFormat(line, line.words[0]);
    const std::filesystem::path file = PathOfNewFile(line.words[2]);
    Document document = OpenDocument(line, PathOf(line.words[1]));
    const FormatOutcome outcome = Format(plugIn).Write(document, file, ChosenRunOptions(line, plugIn));
    return Report(line, plugIn, outcome, LogLines(outcome.steps));
}

}  // namespace StandIn
