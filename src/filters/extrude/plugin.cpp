#include "filters/common/plugin.h"
#include "filters/extrude/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<ExtrudeGlobals> description = {
    .main = ExtrudeMain,
    .processName = "$$$/ExtrudeFilter/Process/Name=Extrude",
    .preferenceFile = "$$$/ExtrudeFilter/Prefs/FileName=Extrude Filter Prefs.qxp",
    .registryPath = "$$$/private/ExtrudeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LExtrude Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Extrude);

}  // namespace Project
