#include "filters/common/plugin.h"
#include "filters/ripple/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<RippleGlobals> description = {
    .main = RippleMain,
    .processName = "$$$/RippleFilter/Process/Name=Ripple",
    .preferenceFile = "$$$/RippleFilter/Prefs/FileName=Ripple Filter Prefs.qxp",
    .registryPath = "$$$/private/RippleFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Ripple);

}  // namespace Project
