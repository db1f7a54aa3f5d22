#include "filters/common/plugin.h"
#include "filters/crystallize/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = CrystallizeMain,
    .processName = "$$$/CrystallizeFilter/Process/Name=Crystallize",
    .preferenceFile = "$$$/CrystallizeFilter/Prefs/FileName=Crystallize Filter Prefs.qxp",
    .registryPath = "$$$/private/CrystallizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return crystallizeGlobals; },
};

}  // namespace

class PFilterCrystallize : public PDescribedFilter {
public:
    PFilterCrystallize()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterCrystallize> entry(kPlugin_Crystallize);

}  // namespace Project
