#include "filters/common/plugin.h"
#include "filters/polar/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<PolarGlobals> description = {
    .main = PolarMain,
    .processName = "$$$/PolarFilter/Process/Name=Polar",
    .preferenceFile = "$$$/PolarFilter/Prefs/FileName=Polar Filter Prefs.qxp",
    .registryPath = "$$$/private/PolarFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Polar);

}  // namespace Project
