#include "filters/common/plugin.h"
#include "filters/tiles/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<TilesGlobals> description = {
    .main = TilesMain,
    .processName = "$$$/TilesFilter/Process/Name=Tiles",
    .preferenceFile = "$$$/TilesFilter/Prefs/FileName=Tiles Filter Prefs.qxp",
    .registryPath = "$$$/private/TilesFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LTiles Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Tiles);

}  // namespace Project
