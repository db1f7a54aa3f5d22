#include "filters/common/plugin.h"
#include "filters/lens_flare/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = LensFlareMain,
    .processName = "$$$/LensFlareFilter/Process/Name=Lens Flare",
    .preferenceFile = "$$$/LensFlareFilter/Prefs/FileName=LensFlare Filter Prefs.qxp",
    .registryPath = "$$$/private/LensFlareFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return lensFlareGlobals; },
};

}  // namespace

class PFilterLensFlare : public PDescribedFilter {
public:
    PFilterLensFlare()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterLensFlare> entry(kPlugin_LensFlare);

}  // namespace Project
