#pragma once
// How a dispatcher gets the object of a plug-in. The plug-ins' own files enter their classes here when the
// module is loaded, with a constant such as
//
//     const FilterEntry<PFilterTwirl> entry(kPlugin_Twirl);

#include "host/plugin_index.h"

#include <memory>

namespace Project {

class PFilter;

// Null where no class is entered.
std::unique_ptr<PFilter> CreateFilterPlugin(int32_t index);

using FilterMaker = std::unique_ptr<PFilter> (*)();
// Answers the maker that stood there before.
FilterMaker EnterFilter(PluginIndex index, FilterMaker maker);

template <typename Filter>
struct FilterEntry {
    explicit FilterEntry(PluginIndex index)
    {
        EnterFilter(index, []() -> std::unique_ptr<PFilter> { return std::make_unique<Filter>(); });
    }
};

} // namespace Project
