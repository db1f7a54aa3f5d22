#include "filters/common/plugin.h"
#include "filters/spherize/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<SpherizeGlobals> description = {
    .main = SpherizeMain,
    .processName = "$$$/SpherizeFilter/Process/Name=Spherize",
    .preferenceFile = "$$$/SpherizeFilter/Prefs/FileName=Spherize Filter Prefs.qxp",
    .registryPath = "$$$/private/SpherizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Spherize);

}  // namespace Project
