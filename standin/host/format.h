#pragma once
// Opens and saves documents through a file format, selector by selector, as the host does.

#include "standin/host/animation_suite.h"
#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"

#include <span>

namespace StandIn {

struct FormatStep {
    std::string selector;
    ResultCode result;
    FormatRecord record;  // as the format left it
};

struct FormatOutcome : Outcome {
    std::vector<FormatStep> steps;
    Animation animation;
};

// The format's data word lives on from run to run.
class Format {
public:
    explicit Format(const PlugIn& plugIn)
        : m_plugIn(plugIn)
    {
    }
    // Of the library that was built with this program.
    explicit Format(std::string_view name)
        : Format(Module::Built().Find(name))
    {
    }

    // The document becomes what the file holds, and stays as it is when the format fails.
    FormatOutcome Read(const std::filesystem::path& file, Document& document, const RunOptions& options = {});
    // The same with all frames of an animation.
    FormatOutcome ReadAnimation(const std::filesystem::path& file, Document& document,
                                const RunOptions& options = {});
    // Options, estimate and save. An older file stays until the new one is complete.
    FormatOutcome Write(Document& document, const std::filesystem::path& file,
                        const RunOptions& options = {});
    // The same without the options, as of a document that has been opened or saved before.
    FormatOutcome WriteAgain(Document& document, const std::filesystem::path& file,
                             const RunOptions& options = {});
    // Only these selectors, one after another, whatever they answer.
    FormatOutcome Call(Document& document, std::span<const int16_t> selectors,
                       const RunOptions& options = {});

private:
    FormatOutcome Read(const std::filesystem::path& file, Document& document, const RunOptions& options,
                       bool withAllFrames);
    FormatOutcome Write(Document& document, const std::filesystem::path& file, const RunOptions& options,
                        int16_t firstSelector);

    const PlugIn& m_plugIn;
    intptr_t m_data = 0;
};

}  // namespace StandIn
