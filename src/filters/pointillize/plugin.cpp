#include "filters/common/plugin.h"
#include "filters/pointillize/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<PointillizeGlobals> description = {
    .main = PointillizeMain,
    .processName = "$$$/PointillizeFilter/Process/Name=Pointillize",
    .preferenceFile = "$$$/PointillizeFilter/Prefs/FileName=Pointillize Filter Prefs.qxp",
    .registryPath = "$$$/private/PointillizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Pointillize);

}  // namespace Project
