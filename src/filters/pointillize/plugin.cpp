#include "filters/common/plugin.h"
#include "filters/pointillize/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = PointillizeMain,
    .processName = "$$$/PointillizeFilter/Process/Name=Pointillize",
    .preferenceFile = "$$$/PointillizeFilter/Prefs/FileName=Pointillize Filter Prefs.qxp",
    .registryPath = "$$$/private/PointillizeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return pointillizeGlobals; },
};

}  // namespace

class PFilterPointillize : public PDescribedFilter {
public:
    PFilterPointillize()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterPointillize> entry(kPlugin_Pointillize);

}  // namespace Project
