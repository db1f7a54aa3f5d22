#include "host/frame/factories.h"

#include "host/frame/filter.h"

#include <array>
#include <utility>

namespace Project {

namespace {

// Filled by constructors of other files, in any order: it needs none of its own.
constinit std::array<FilterMaker, kPluginCount> filters = {};

} // namespace

FilterMaker EnterFilter(PluginIndex index, FilterMaker maker)
{
    return std::exchange(filters[index], maker);
}

std::unique_ptr<PFilter> CreateFilterPlugin(int32_t index)
{
    if (index < 0 || index >= kPluginCount || !filters[index])
        return nullptr;
    return filters[index]();
}

} // namespace Project
