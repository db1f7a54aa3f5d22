#include "filters/common/plugin.h"
#include "filters/crystallize/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<CrystallizeGlobals> description = {
    .main = CrystallizeMain,
    .processName = "$$$/CrystallizeFilter/Process/Name=Crystallize",
    .preferenceFile = "$$$/CrystallizeFilter/Prefs/FileName=Crystallize Filter Prefs.qxp",
    .registryPath = "$$$/private/CrystallizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Crystallize);

}  // namespace Project
