#include "filters/common/plugin.h"
#include "filters/displace/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<DisplaceGlobals> description = {
    .main = DisplaceMain,
    .processName = "$$$/DisplaceFilter/Process/Name=Displace",
    .preferenceFile = "$$$/DisplaceFilter/Prefs/FileName=Displace Filter Prefs.qxp",
    .registryPath = "$$$/private/DisplaceFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LDisplace Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Displace);

}  // namespace Project
