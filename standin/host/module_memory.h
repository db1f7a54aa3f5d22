#pragma once
// What the module takes from the system for itself is counted and made to fail like the host's own calls:
// global memory as "allocation", the memory of its run-time library as "malloc", what it draws with as
// "drawing object". The last two count only on the host's thread.

#include "standin/host/calls.h"

#include <cstdint>
#include <vector>

namespace StandIn {

// From now on the module's requests pass through here.
void WatchMemoryOf(void* library);

// How many blocks of global memory the module holds.
int32_t BlocksOfModule();

struct Request : Failure {
    std::string callers;  // a line each, which tools/run_tests.py turns into names
};

// Finds the places in the code that ask the system for something: notes the requests made while it exists
// whose callers had made none before in this process. When the run is repeated, each can be made to fail.
class RequestSearch {
public:
    RequestSearch();
    ~RequestSearch();
    RequestSearch(const RequestSearch&) = delete;
    RequestSearch& operator=(const RequestSearch&) = delete;

    void Note(const char* call, int32_t number);
    const std::vector<Request>& Found() const { return m_found; }

private:
    std::vector<Request> m_found;
};

}  // namespace StandIn
