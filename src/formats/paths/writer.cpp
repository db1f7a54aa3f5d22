// The file is a PostScript program for the drawing application's own procedures. Each of its lines ends with
// a carriage return.

#include "formats/paths/globals.h"
#include "foundation/error/exception.h"
#include "foundation/files/file_port.h"
#include "host/callbacks/run.h"

#include <cmath>

namespace Project {

namespace {

std::string MakeBounds(const PathsExportGlobals& globals)
{
    const auto line = [&](const char* name, int32_t decimals) {
        return name + std::string(": 0 0 ") + PathsExportFormatFixed(globals.width, decimals) + ' ' +
               PathsExportFormatFixed(globals.height, decimals) + '\r';
    };
    return line("%%BoundingBox", 0) + line("%%HiResBoundingBox", 4) + line("%QZ3_Cropmarks", 4);
}

std::string MakeHeader(const PathsExportGlobals& globals)
{
    return "%!PS-Tarvik-2.0\r"
           "%%Creator: Tarvik Lumeno(TM) Pen Path Export 7.0\r"
           "%%Title: (" +
           std::string(globals.outputFile.GetDisplayName().GetBytes()) +
           ")\r"
           "%%DocumentNeededResources: procset Tarvik_packedarray 2.0 0\r"
           "%%+ procset Tarvik_DraftelA_QZ3 1.0 1\r"
           "%%ColorUsage: Black&White\r" +
           MakeBounds(globals) +
           "%%DocumentPreview: None\r"
           "%%EndComments\r"
           "%%BeginProlog\r"
           "%%IncludeResource: procset Tarvik_packedarray 2.0 0\r"
           "Tarvik_packedarray /initialize get exec\r"
           "%%IncludeResource: procset Tarvik_DraftelA_QZ3 1.0 1\r"
           "%%EndProlog\r"
           "%%BeginSetup\r"
           "Tarvik_DraftelA_QZ3 /initialize get exec\r"
           "n\r"
           "%%EndSetup\r"
           "0.0 0.0 0.0 1.0 k\r"
           "0 i 0 J 0 j 1 w 4 M []0 d\r"
           "%%Note:\r";
}

bool AppendPath(PathsExportGlobals& globals, int32_t index, std::string& file)
{
    std::string path;
    if (!PathsExportGetPathText(globals, index, path))
        return false;
    file += path;
    return true;
}

void AppendAllPaths(PathsExportGlobals& globals, std::string& file)
{
    const ExportRecord& record = *globals.record;
    const int32_t count = PathsExportCountPaths(globals);
    for (int32_t index = 0; index < count; ++index) {
        ShowProgress(record, index, count);
        if (IsAborted(record)) {
            globals.result = kGeneralFailure;
            return;
        }
        if (!AppendPath(globals, index, file))
            return;
    }
}

void AppendChosenPaths(PathsExportGlobals& globals, std::string& file)
{
    if (globals.result)
        return;
    if (globals.pathChoice >= kPaths_First)
        AppendPath(globals, globals.pathChoice - kPaths_First, file);
    else if (globals.pathChoice == kPaths_All)
        AppendAllPaths(globals, file);
}

bool ReplaceContent(Velmar::CFilePort& port, const std::string& content)
{
    try {
        // A full disk shows before anything of the older file is lost.
        if (content.size() > port.GetSize())
            port.SetSize(content.size());
        port.WriteAt(content.data(), content.size(), 0);
        port.SetSize(content.size());
        return true;
    } catch (const Velmar::CException&) {
        return false;
    }
}

}  // namespace

std::string PathsExportFormatFixed(Fixed value, int32_t decimals)
{
    const double scale = std::pow(10, decimals);
    const double scaled = std::abs(static_cast<double>(value)) / kFixedOne * scale;
    const double whole = std::floor(scaled / scale);
    std::string text = (value < 0 ? "-" : "") + std::to_string(static_cast<int64_t>(whole));
    if (decimals == 0)
        return text;
    const std::string fraction = std::to_string(static_cast<int64_t>(scaled - whole * scale));
    text += '.' + std::string(decimals - fraction.size(), '0') + fraction;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    return text;
}

// When the host fails or the user stops the export, the file holds the paths up to there.
void PathsExportWriteFile(PathsExportGlobals& globals)
{
    const Velmar::CDirectory folder(globals.outputFile, 1);
    const Velmar::CFile output(folder, globals.outputFile.GetName(), true);
    Velmar::CFilePort port(output, Velmar::kOpen_ReadWrite);
    std::string file = MakeHeader(globals);
    AppendChosenPaths(globals, file);
    file += "%%Trailer\r%%EOF\r";
    if (!ReplaceContent(port, file) && !globals.result)
        globals.result = kIoError;
}

}  // namespace Project
