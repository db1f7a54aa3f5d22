#include "filters/common/plugin.h"
#include "filters/shear/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<ShearGlobals> description = {
    .main = ShearMain,
    .processName = "$$$/ShearFilter/Process/Name=Shear",
    .preferenceFile = "$$$/ShearFilter/Prefs/FileName=Shear Filter Prefs.qxp",
    .registryPath = "$$$/private/ShearFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LShear Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Shear);

}  // namespace Project
