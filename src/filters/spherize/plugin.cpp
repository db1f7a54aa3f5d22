#include "filters/common/plugin.h"
#include "filters/spherize/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = SpherizeMain,
    .processName = "$$$/SpherizeFilter/Process/Name=Spherize",
    .preferenceFile = "$$$/SpherizeFilter/Prefs/FileName=Spherize Filter Prefs.qxp",
    .registryPath = "$$$/private/SpherizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return spherizeGlobals; },
};

}  // namespace

class PFilterSpherize : public PDescribedFilter {
public:
    PFilterSpherize()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterSpherize> entry(kPlugin_Spherize);

}  // namespace Project
