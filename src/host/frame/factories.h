#pragma once
// How a dispatcher gets the object of a plug-in. The plug-ins' own files enter their classes here when the
// module is loaded (description.h).

#include "host/plugin_index.h"

#include <memory>

namespace Project {

class PExport;
class PFilter;
class PFormat;

// Null where no class is entered.
std::unique_ptr<PFilter> CreateFilterPlugin(int32_t index);
std::unique_ptr<PFormat> CreateFormatPlugin(int32_t index);
std::unique_ptr<PExport> CreateExportPlugin(int32_t index);

template <typename Frame>
using PluginMaker = std::unique_ptr<Frame> (*)();

// Answers the maker that stood there before.
template <typename Frame>
PluginMaker<Frame> EnterPlugin(PluginIndex index, PluginMaker<Frame> maker);

template <typename Frame, typename Plugin>
struct PluginEntry {
    explicit PluginEntry(PluginIndex index)
    {
        EnterPlugin<Frame>(index, []() -> std::unique_ptr<Frame> { return std::make_unique<Plugin>(); });
    }
};

template <typename Filter>
using FilterEntry = PluginEntry<PFilter, Filter>;
template <typename Format>
using FormatEntry = PluginEntry<PFormat, Format>;
template <typename Export>
using ExportEntry = PluginEntry<PExport, Export>;

}  // namespace Project
