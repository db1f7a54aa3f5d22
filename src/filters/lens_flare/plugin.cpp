#include "filters/common/plugin.h"
#include "filters/lens_flare/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<LensFlareGlobals> description = {
    .main = LensFlareMain,
    .processName = "$$$/LensFlareFilter/Process/Name=Lens Flare",
    .preferenceFile = "$$$/LensFlareFilter/Prefs/FileName=LensFlare Filter Prefs.qxp",
    .registryPath = "$$$/private/LensFlareFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_LensFlare);

}  // namespace Project
