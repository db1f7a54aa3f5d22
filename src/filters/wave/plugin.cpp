#include "filters/common/plugin.h"
#include "filters/wave/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<WaveGlobals> description = {
    .main = WaveMain,
    .processName = "$$$/WaveFilter/Process/Name=Wave",
    .preferenceFile = "$$$/WaveFilter/Prefs/FileName=Wave Filter Prefs.qxp",
    .registryPath = "$$$/private/WaveFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LWave Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Wave);

}  // namespace Project
