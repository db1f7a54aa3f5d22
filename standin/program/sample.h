#pragma once
// Documents for the forms that need no picture from the caller.

#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"
#include "standin/program/command_line.h"

namespace StandIn {

// The caller's picture, or a made-up one of the size that he wants, else of this.
Document SampleDocument(const CommandLine& line, const Point32& usualSize);

// The picture as the format takes it: as it is, in floats, or else with a palette. Writes it to find out.
Document DocumentFor(const PlugIn& format, const Document& original, const std::filesystem::path& file,
                     const RunOptions& options);

}  // namespace StandIn
