#include "filters/common/plugin.h"
#include "filters/zigzag/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<ZigzagGlobals> description = {
    .main = ZigzagMain,
    .processName = "$$$/ZigzagFilter/Process/Name=ZigZag",
    .preferenceFile = "$$$/ZigzagFilter/Prefs/FileName=ZigZag Filter Prefs.qxp",
    .registryPath = "$$$/private/ZigzagFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_ZigZag);

}  // namespace Project
