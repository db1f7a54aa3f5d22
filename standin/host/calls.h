#pragma once
// The plug-in's calls into the host: each is counted by its name, and any can be made to fail.

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace StandIn {

// The n-th call of that name fails, and as many in a row as said; without a name none does.
struct Failure {
    std::string call;
    int32_t number = 1;
    int32_t count = 1;
};

using Counts = std::map<std::string, int32_t, std::less<>>;

class Calls {
public:
    // Forgets the last run. The calling thread is the one that calls the plug-in.
    void Start(const Failure& failure);

    // Only this one may call the host.
    bool IsHostThread() const;
    // Counts the call. True when it has to fail.
    bool Enter(const char* call);
    // For what the plug-in must not do, such as writing beside a buffer.
    void Blame(std::string fault);

    const Counts& Made() const { return m_made; }
    const std::vector<std::string>& Faults() const { return m_faults; }

private:
    Failure m_failure;
    Counts m_made;
    std::vector<std::string> m_faults;
    uint32_t m_thread = 0;
};

}  // namespace StandIn
