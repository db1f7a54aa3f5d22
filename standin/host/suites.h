#pragma once
// The suites that the host offers by name and version.

#include "host/records.h"
#include "standin/host/script.h"

#include <map>
#include <set>
#include <string>

namespace StandIn {

class Suites {
public:
    // The names of suites that this host is to lack.
    void Start(std::set<std::string> missing);

    const void* Acquire(const char* name, int32_t version);  // null when the host hasn't got it
    bool Release(const char* name, int32_t version);         // false when it isn't acquired
    // How often suites are acquired, by name and version.
    const std::map<std::string, int32_t>& Acquired() const { return m_acquired; }

private:
    std::set<std::string> m_missing;
    std::map<std::string, int32_t> m_acquired;
};

BasicSuite* TheBasicSuite();

// A file as the plug-in gets it: a handle that only the host can read.
Handle NewFileHandle(const FileName& file);
FileName FileOf(Handle handle);

}  // namespace StandIn
