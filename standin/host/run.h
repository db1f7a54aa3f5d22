#pragma once
// How a plug-in is run, and what came of it.

#include "standin/host/calls.h"
#include "standin/host/script.h"

#include "host/records.h"

#include <optional>
#include <set>

namespace StandIn {

// Where a host has something when it calls: at a place of the document's, at one for all documents, which
// then can't run on two threads at a time, or elsewhere at each call.
enum class Place { OfItsOwn, Shared, Anywhere };

struct RunOptions {
    Script script = {};
    PlayInfo playInfo = kPlay_Silent;
    Failure failure = {};
    int32_t cancel = 0;                        // the abort question of this number is answered with yes
    std::set<std::string> missingSuites = {};  // by name
    // Called with the record before the first selector, to take away what a host may lack.
    std::function<void(FilterRecord&)> changeFilterRecord = {};
    std::function<void(FormatRecord&)> changeFormatRecord = {};
    std::function<void(ExportRecord&)> changeExportRecord = {};
    // What the host does before it calls a format with the selector. An exception gives up the run.
    std::function<void(int16_t selector)> beforeSelector = {};
    Place formatRecord = Place::OfItsOwn;
    Place fileName = Place::OfItsOwn;
};

struct Outcome {
    bool Succeeded() const { return result == kNoError && refusal.empty(); }
    // Nothing was left open and nothing forbidden was done.
    bool IsClean() const { return left.empty() && faults.empty(); }

    ResultCode result = kNoError;
    std::string refusal;             // why the host didn't call the plug-in
    std::optional<Script> recorded;  // the parameters that the plug-in handed back
    Counts calls;                    // by name, such as "advanceState"
    Counts left;                     // what is still open, by kind: buffers, handles, suites, threads ...
    std::vector<std::string> faults;
    int64_t mostLent = 0;      // bytes in buffers at one time
    int32_t memoryBlocks = 0;  // of the system that the module holds, such as its parameters between runs
};

// For people: the result, what is left and the faults, on one line.
std::string Describe(const Outcome& outcome);

}  // namespace StandIn
