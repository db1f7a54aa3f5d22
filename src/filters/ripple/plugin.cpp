#include "filters/common/plugin.h"
#include "filters/ripple/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = RippleMain,
    .processName = "$$$/RippleFilter/Process/Name=Ripple",
    .preferenceFile = "$$$/RippleFilter/Prefs/FileName=Ripple Filter Prefs.qxp",
    .registryPath = "$$$/private/RippleFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return rippleGlobals; },
};

}  // namespace

class PFilterRipple : public PDescribedFilter {
public:
    PFilterRipple()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterRipple> entry(kPlugin_Ripple);

}  // namespace Project
