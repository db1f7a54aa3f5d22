#include "filters/common/plugin.h"
#include "filters/wind/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = WindMain,
    .processName = "$$$/WindFilter/Process/Name=Wind",
    .preferenceFile = "$$$/WindFilter/Prefs/FileName=Wind Filter Prefs.qxp",
    .registryPath = "$$$/private/WindFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return windGlobals; },
};

}  // namespace

class PFilterWind : public PDescribedFilter {
public:
    PFilterWind()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterWind> entry(kPlugin_Wind);

}  // namespace Project
