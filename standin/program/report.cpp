/*
 * Turns the outcome of a run into text for people and JSON for programs. The LogLine overloads
 * make one line of each step's record, and the caller hands these to Report. Report prints the
 * result and the faults, adds a line that sums up the whole run, writes the log and the recorded
 * parameters if files were named for them, and answers the exit code.
 */
#include "standin/program/report.h"

#include "standin/host/files.h"
#include "standin/host/script_json.h"

#include <iostream>

namespace StandIn {

namespace {

// Null for a result that isn't in the table; PrintResult then shows the number alone.
const char* MeaningOf(ResultCode result)
{
    static constexpr struct {
        ResultCode result;
        const char* meaning;
    } kMeanings[] = {
        {kReadError, "read error"},
        {kWriteError, "write error"},
        {kDiskFull, "the disk is full"},
        {kIoError, "read or write error"},
        {kEndOfFile, "the file ended too early"},
        {kFileNotFound, "file not found"},
        {kWriteProtected, "write protected"},
        {kParameterError, "wrong parameter"},
        {kOutOfMemory, "out of memory"},
        {kUserCancelled, "the user cancelled"},
        {kFilterBadParameters, "wrong parameters or an unknown selector"},
        {kFilterBadMode, "not for pictures of this mode"},
        {kExportBadParameters, "wrong parameters or an unknown selector"},
        {kFormatBadParameters, "wrong parameters or an unknown selector"},
        {kFormatCannotRead, "the format can't read this"},
        {kHostLacksCapability, "the host lacks something that the plug-in needs"},
    };
    for (const auto& each : kMeanings) {
        if (each.result == result)
            return each.meaning;
    }
    return nullptr;
}

// Both kinds of rectangle are listed as left, top, right, bottom, so a reader of the log needn't
// know which one the plug-in used.
Json RectLine(const Rect32& rect)
{
    return Json::List{rect.left, rect.top, rect.right, rect.bottom};
}

Json RectLine(const Rect16& rect)
{
    return Json::List{rect.left, rect.top, rect.right, rect.bottom};
}

// Begins with empty members, so that no counts at all still give an object.
Json CountsLine(const Counts& counts)
{
    Json line{Json::Members()};
    for (const auto& [name, count] : counts)
        line.Set(name, count);
    return line;
}

// The line after those of the steps, about the run as a whole. "refusal" and "faults" appear only
// when there are some, while "progressReports" is there even when it is 0.
Json LastLogLine(const Outcome& outcome)
{
    const auto progress = outcome.calls.find("progress");
    Json line = Json::Members{
        {"callbacks", CountsLine(outcome.calls)},
        {"progressReports", progress == outcome.calls.end() ? 0 : progress->second},
        {"left", CountsLine(outcome.left)},
    };
    if (!outcome.refusal.empty())
        line.Set("refusal", outcome.refusal);
    for (const std::string& fault : outcome.faults) {
        // The list is taken out, lengthened and set again for each fault.
        Json faults = line["faults"];
        faults.Append(fault);
        line.Set("faults", faults);
    }
    return line;
}

// Besides the faults, tells the caller when the failure that he asked for never came about, as
// such a run tested nothing.
void PrintFaults(const Failure& failure, const Outcome& outcome)
{
    for (const std::string& fault : outcome.faults)
        std::cerr << "Fault: " << fault << '\n';
    for (const auto& [kind, count] : outcome.left)
        std::cerr << "Left open: " << count << ' ' << kind << '\n';
    if (failure.call.empty())
        return;
    const auto calls = outcome.calls.find(failure.call);
    // The failure was due at the call of that number. If the third call should fail, three calls
    // or more end this quietly. After two, the message names all callbacks that were called, to
    // choose a better one from.
    if (calls != outcome.calls.end() && calls->second >= failure.number)
        return;
    std::cerr << "Nothing failed: " << failure.call << " was called "
              << (calls == outcome.calls.end() ? 0 : calls->second) << " times. These were called:";
    for (const auto& [name, count] : outcome.calls)
        std::cerr << ' ' << name << ':' << count;
    std::cerr << '\n';
}

}  // namespace

void PrintResult(const std::string& what, ResultCode result)
{
    std::cout << what << ": result " << result;
    if (const char* meaning = MeaningOf(result))
        std::cout << " (" << meaning << ')';
    std::cout << '\n';
}

// The size and the filter's area are taken from the big document in any case. The other areas
// depend on which fields the plug-in works with.
Json LogLine(const FilterStep& step)
{
    const FilterRecord& record = step.record;
    Json line = Json::Members{
        {"selector", step.selector},
        {"result", step.result},
        {"maximumSpace", record.maxSpace},
        {"bufferSpace", record.bufferSpace},
        {"imageSize", Json::List{step.bigDocument.imageSize.h, step.bigDocument.imageSize.v}},
        {"planes", record.planes},
        {"depth", record.depth},
        {"filterArea", RectLine(step.bigDocument.filterRect)},
    };
    // A plug-in that uses the big document sets its areas there, and those in the record itself
    // wouldn't tell what it asked for.
    if (step.bigDocument.inUse) {
        line.Set("inArea", RectLine(step.bigDocument.inRect));
        line.Set("outArea", RectLine(step.bigDocument.outRect));
        line.Set("maskArea", RectLine(step.bigDocument.maskRect));
    } else {
        line.Set("inArea", RectLine(record.inRect));
        line.Set("outArea", RectLine(record.outRect));
        line.Set("maskArea", RectLine(record.maskRect));
    }
    line.Set("inPlanes", Json::List{record.inLoPlane, record.inHiPlane});
    line.Set("outPlanes", Json::List{record.outLoPlane, record.outHiPlane});
    return line;
}

Json LogLine(const FormatStep& step)
{
    const FormatRecord& record = step.record;
    // Picks the size and the area from the same set of fields, the 32-bit or the narrower ones.
    // Beware of two similar names below: maxData is logged as "maximumSpace", maxDataSize as
    // "estimatedSize".
    const bool isLarge = record.pluginUses32BitCoordinates;
    return Json::Members{
        {"selector", step.selector},
        {"result", step.result},
        {"maximumSpace", record.maxData},
        {"estimatedSize", record.maxDataSize},
        {"imageSize", Json::List{isLarge ? record.imageWidth32 : record.imageWidth,
                                 isLarge ? record.imageHeight32 : record.imageHeight}},
        {"mode", record.imageMode},
        {"planes", record.planes},
        {"depth", record.depth},
        {"area", isLarge ? RectLine(record.rect32) : RectLine(record.rect)},
        {"areaPlanes", Json::List{record.loPlane, record.hiPlane}},
        {"steps", Json::Members{{"column", record.columnBytes},
                                {"row", record.rowBytes},
                                {"plane", record.planeBytes}}},
    };
}

// Here the size and the area have one source each, so nothing has to be chosen as for formats.
Json LogLine(const ExportStep& step)
{
    const ExportRecord& record = step.record;
    return Json::Members{
        {"selector", step.selector},
        {"result", step.result},
        {"maximumSpace", record.maxData},
        {"imageSize", Json::List{record.imageWidth, record.imageHeight}},
        {"mode", record.imageMode},
        {"area", RectLine(record.rect)},
        {"areaPlanes", Json::List{record.loPlane, record.hiPlane}},
    };
}

// The messages about refusals and faults go to the error stream and the result to the standard
// output, so the two can be told apart. The files are written after a failed run too, when the log
// is needed most.
int Report(const CommandLine& line, const PlugIn& plugIn, const Outcome& outcome, const Json::List& logLines)
{
    if (!outcome.refusal.empty())
        std::cerr << "The host doesn't call the plug-in: " << outcome.refusal << '\n';
    PrintResult(plugIn.name, outcome.result);
    PrintFaults(line.failure, outcome);
    // The log has one JSON value per line: three steps give four lines, the last from LastLogLine.
    // It is put together first and written at once.
    if (!line.log.empty()) {
        std::string log;
        for (const Json& logLine : logLines)
            log += WriteJson(logLine) + '\n';
        WriteFile(line.log, log + WriteJson(LastLogLine(outcome)) + '\n');
    }
    // Without recorded parameters no file is written, even if the caller named one.
    if (!line.record.empty() && outcome.recorded)
        WriteFile(line.record, WriteIndentedJson(JsonFromScript(*outcome.recorded)));
    // A plug-in that reports success but has faults still gives 1.
    return outcome.Succeeded() && outcome.faults.empty() ? 0 : 1;
}

}  // namespace StandIn
