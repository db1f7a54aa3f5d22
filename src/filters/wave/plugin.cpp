#include "filters/common/plugin.h"
#include "filters/wave/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = WaveMain,
    .processName = "$$$/WaveFilter/Process/Name=Wave",
    .preferenceFile = "$$$/WaveFilter/Prefs/FileName=Wave Filter Prefs.qxp",
    .registryPath = "$$$/private/WaveFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LWave Filter^L",
};

}  // namespace

class PFilterWave : public PDescribedFilter {
public:
    PFilterWave()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterWave> entry(kPlugin_Wave);

}  // namespace Project
