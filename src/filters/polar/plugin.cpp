#include "filters/common/plugin.h"
#include "filters/polar/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = PolarMain,
    .processName = "$$$/PolarFilter/Process/Name=Polar",
    .preferenceFile = "$$$/PolarFilter/Prefs/FileName=Polar Filter Prefs.qxp",
    .registryPath = "$$$/private/PolarFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return polarGlobals; },
};

}  // namespace

class PFilterPolar : public PDescribedFilter {
public:
    PFilterPolar()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterPolar> entry(kPlugin_Polar);

}  // namespace Project
