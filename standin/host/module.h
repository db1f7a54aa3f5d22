#pragma once
// The library with the plug-ins, loaded as a host loads it: by its property list and its entry points.

#include "standin/host/json.h"

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace StandIn {

using EntryPoint = void (*)(int16_t selector, void* record, intptr_t* data, int16_t* result);

struct PlugIn {
    std::string name;  // the entry point's name without "Entry"
    EntryPoint entry;
    Json properties;  // its entry of the property list; null when it isn't declared
};

class ModuleError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Module {
public:
    explicit Module(const std::filesystem::path& path);
    // The library that was built with this program and lies beside it.
    static const Module& Built();

    // In any case of letters, with or without "Entry". A name that there isn't is a ModuleError that lists
    // those there are.
    const PlugIn& Find(std::string_view name) const;
    // The declared ones in the property list's order, then the others.
    const std::vector<PlugIn>& PlugIns() const { return m_plugIns; }

private:
    std::vector<PlugIn> m_plugIns;
};

}  // namespace StandIn
