#include "filters/common/plugin.h"
#include "filters/fibers/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<FibersGlobals> description = {
    .main = FibersMain,
    .processName = "$$$/FibersFilter/Process/Name=Fibers",
    .preferenceFile = "$$$/FibersFilter/Prefs/FileName=Fibers Filter Prefs.qxp",
    .registryPath = "$$$/private/FibersFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Fibers);

}  // namespace Project
