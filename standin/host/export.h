#pragma once
// Exports documents through an export plug-in, selector by selector, as the host does.

#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"

#include <span>

namespace StandIn {

// A path of the document. The text is what the export finds for it: the path in the form of the drawing
// application.
struct Path {
    std::string name;
    std::string text;
    bool isTarget = false;  // the one that the user is working on
};

// In place of the paths that the document had.
void SetPaths(Document& document, std::span<const Path> paths);

struct ExportStep {
    std::string selector;
    ResultCode result;
    ExportRecord record;  // as the export left it
};

struct ExportOutcome : Outcome {
    std::vector<ExportStep> steps;
};

class Export {
public:
    explicit Export(const PlugIn& plugIn)
        : m_plugIn(plugIn)
    {
    }
    // Of the library that was built with this program.
    explicit Export(std::string_view name)
        : Export(Module::Built().Find(name))
    {
    }

    // The script names the file.
    ExportOutcome Run(Document& document, const std::filesystem::path& file, RunOptions options = {});
    // Only these selectors, one after another, whatever they answer.
    ExportOutcome Call(Document& document, std::span<const int16_t> selectors,
                       const RunOptions& options = {});

private:
    const PlugIn& m_plugIn;
    intptr_t m_data = 0;
};

}  // namespace StandIn
