#pragma once
// Runs a filter on a document, selector by selector, as the host does.

#include "standin/host/document.h"
#include "standin/host/module.h"
#include "standin/host/run.h"

#include <span>

namespace StandIn {

struct FilterStep {
    std::string selector;
    ResultCode result;
    FilterRecord record;  // as the filter left it
    BigDocument bigDocument;
};

struct FilterOutcome : Outcome {
    std::vector<FilterStep> steps;
};

// The filter's parameters and its data word live on from run to run.
class Filter {
public:
    explicit Filter(const PlugIn& plugIn)
        : m_plugIn(plugIn)
    {
    }
    // Of the library that was built with this program.
    explicit Filter(std::string_view name)
        : Filter(Module::Built().Find(name))
    {
    }

    // The document changes only when the filter succeeds.
    FilterOutcome Run(Document& document, const RunOptions& options = {});
    // Only these selectors, one after another, whatever they answer.
    FilterOutcome Call(Document& document, std::span<const int16_t> selectors,
                       const RunOptions& options = {});

private:
    const PlugIn& m_plugIn;
    intptr_t m_data = 0;
    Handle m_parameters = nullptr;
};

}  // namespace StandIn
