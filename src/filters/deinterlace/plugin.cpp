#include "filters/common/plugin.h"
#include "filters/deinterlace/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<DeinterlaceGlobals> description = {
    .main = DeinterlaceMain,
    .processName = "$$$/DeinterlaceFilter/Process/Name=De-Interlace",
    .preferenceFile = "$$$/DeinterlaceFilter/Prefs/FileName=Deinterlace Filter Prefs.qxp",
    .registryPath =
        "$$$/private/DeinterlaceFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LDeinterlace Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Deinterlace);

}  // namespace Project
