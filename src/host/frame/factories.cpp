/*
 * Keeps a table of makers for each kind of frame, with a place for each plug-in index. EnterPlugin
 * fills a place while the module is loaded, and the Create functions later call the maker found
 * there, so each successful call gives a new object.
 */
#include "host/frame/factories.h"

#include "host/frame/export.h"
#include "host/frame/filter.h"
#include "host/frame/format.h"

#include <array>
#include <utility>

namespace Project {

namespace {

// Filled by constructors of other files, in any order, so they need none of their own.
template <typename Frame>
constinit std::array<PluginMaker<Frame>, kPluginCount> s_makers = {};

template <typename Frame>
std::unique_ptr<Frame> CreatePlugin(int32_t index)
{
    // The index comes as a plain number, so both ends are checked before the table is read.
    if (index < 0 || index >= kPluginCount || !s_makers<Frame>[index])
        return nullptr;
    return s_makers<Frame>[index]();
}

}  // namespace

template <typename Frame>
PluginMaker<Frame> EnterPlugin(PluginIndex index, PluginMaker<Frame> maker)
{
    return std::exchange(s_makers<Frame>[index], maker);
}
// The template's body stands only here, so PluginEntry needs these instantiations to link.
template PluginMaker<PFilter> EnterPlugin(PluginIndex index, PluginMaker<PFilter> maker);
template PluginMaker<PFormat> EnterPlugin(PluginIndex index, PluginMaker<PFormat> maker);
template PluginMaker<PExport> EnterPlugin(PluginIndex index, PluginMaker<PExport> maker);

std::unique_ptr<PFilter> CreateFilterPlugin(int32_t index)
{
    return CreatePlugin<PFilter>(index);
}

std::unique_ptr<PFormat> CreateFormatPlugin(int32_t index)
{
    return CreatePlugin<PFormat>(index);
}

std::unique_ptr<PExport> CreateExportPlugin(int32_t index)
{
    return CreatePlugin<PExport>(index);
}

}  // namespace Project
