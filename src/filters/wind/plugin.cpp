#include "filters/common/plugin.h"
#include "filters/wind/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<WindGlobals> description = {
    .main = WindMain,
    .processName = "$$$/WindFilter/Process/Name=Wind",
    .preferenceFile = "$$$/WindFilter/Prefs/FileName=Wind Filter Prefs.qxp",
    .registryPath = "$$$/private/WindFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Wind);

}  // namespace Project
