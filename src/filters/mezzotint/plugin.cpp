#include "filters/common/plugin.h"
#include "filters/mezzotint/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<MezzotintGlobals> description = {
    .main = MezzotintMain,
    .processName = "$$$/MezzoTintFilter/Process/Name=Mezzotint",
    .preferenceFile = "$$$/MezzotintFilter/Prefs/FileName=Mezzotint Filter Prefs.qxp",
    .registryPath = "$$$/private/MezzotintFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Mezzotint);

}  // namespace Project
