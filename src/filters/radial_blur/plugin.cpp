#include "filters/common/plugin.h"
#include "filters/radial_blur/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<RadialBlurGlobals> description = {
    .main = RadialBlurMain,
    .processName = "$$$/RadialBlurFilter/Process/Name=Radial Blur",
    .preferenceFile = "$$$/RadialBlurFilter/Prefs/FileName=RadialBlur Filter Prefs.qxp",
    .registryPath = "$$$/private/RadialBlurFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LRadialBlur Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_RadialBlur);

}  // namespace Project
