#pragma once
// What the module takes from the system for itself is counted and made to fail like the host's own calls:
// global memory as "allocation", the memory of its run-time library as "malloc", what it draws with as
// "drawing object". The last two count only on the host's thread.

#include "standin/host/calls.h"

#include <cstdint>
#include <string>
#include <vector>

namespace StandIn {

// From now on the module's requests pass through here.
void WatchMemoryOf(void* library);

// How many blocks of global memory the module holds.
int32_t BlocksOfModule();

// A place in the code that asks the system for something.
struct Request {
    std::string call;
    std::vector<void*> place;  // the nearest callers
    std::string callers;       // all, a line each, which tools/run_tests.py turns into names
};

// Notes the places from which requests come while it exists, but for those that were known before in this
// process.
class RequestSearch {
public:
    RequestSearch();
    ~RequestSearch();
    RequestSearch(const RequestSearch&) = delete;
    RequestSearch& operator=(const RequestSearch&) = delete;

    void Note(const char* call, const std::vector<void*>& callers);
    const std::vector<Request>& Found() const { return m_found; }

private:
    std::vector<Request> m_found;
};

// While it exists, the first request from that place fails. Its number would tell less: idle work and timers
// come at another moment in each run.
class Refusal {
public:
    explicit Refusal(const Request& request);
    ~Refusal();
    Refusal(const Refusal&) = delete;
    Refusal& operator=(const Refusal&) = delete;

    bool IsDue(const std::vector<void*>& callers);

private:
    const Request& m_request;
};

}  // namespace StandIn
