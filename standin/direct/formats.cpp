/*
 * Replaces a module's plug-in entry by one that calls the linked dispatcher directly, when the
 * name is among the three listed here. FindFormat asks the module first and falls back on its
 * entry.
 */
#include "standin/direct/formats.h"

#include "formats/electricimage/plugin.h"
#include "formats/gif/plugin.h"
#include "formats/png/plugin.h"
#include "host/dispatch/dispatchers.h"

#include <algorithm>

namespace StandIn {

namespace {

const Project::FormatEntry<Project::PFormatGIF> gif(kPlugin_GIF);
const Project::FormatEntry<Project::PFormatPNG> png(kPlugin_PNG);
const Project::FormatEntry<Project::PFormatElectricImage> electricImage(kPlugin_ElectricImage);

// An entry point has no parameter for the plug-in's index, so each index gets a function of its
// own.
template <PluginIndex index>
void Call(int16_t selector, void* record, intptr_t* data, int16_t* result)
{
    Project::DispatchFormatSelector(selector, record, data, result, index);
}

const std::vector<PlugIn>& DirectFormats()
{
    // Built once and kept, so references to its entries stay valid after FindFormat returns.
    static const std::vector<PlugIn> formats = {
        {"GIF", Call<kPlugin_GIF>, {}},
        {"ElectricImage", Call<kPlugin_ElectricImage>, {}},
        {"PNG", Call<kPlugin_PNG>, {}},
    };
    return formats;
}

}  // namespace

const PlugIn& FindFormat(const Module& module, std::string_view name)
{
    const PlugIn& plugIn = module.Find(name);
    const auto format = std::ranges::find(DirectFormats(), plugIn.name, &PlugIn::name);
    return format == DirectFormats().end() ? plugIn : *format;
}

bool IsDrivenDirectly(const PlugIn& format)
{
    return std::ranges::find(DirectFormats(), format.name, &PlugIn::name) != DirectFormats().end();
}

}  // namespace StandIn
