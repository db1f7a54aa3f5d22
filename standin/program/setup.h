#pragma once
// What the command line says of the plug-in, its document and its run.

#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"
#include "standin/program/command_line.h"

namespace StandIn {

const Module& ChosenModule(const CommandLine& line);
// "Filter", "Format" or "Export".
std::string KindOf(const PlugIn& plugIn);
// One of another kind is an ArgumentError.
const PlugIn& FindPlugIn(const CommandLine& line, const std::string& name, std::string_view kind);
// Says so when the format's main has to be called directly.
const PlugIn& FindFormat(const CommandLine& line, const std::string& name);

// What the host knows of a document beside its picture.
void DescribeDocument(const CommandLine& line, Document& document);
Document OpenDocument(const CommandLine& line, const std::filesystem::path& picture);
// An empty picture of the chosen size.
Document NewDocument(const CommandLine& line);
// The name of a picture to be written, which must say its kind.
std::filesystem::path ResultPath(const std::string& name);

RunOptions ChosenRunOptions(const CommandLine& line);
// With the script as the plug-in declares it.
RunOptions ChosenRunOptions(const CommandLine& line, const PlugIn& plugIn);

}  // namespace StandIn
