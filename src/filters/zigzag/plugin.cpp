#include "filters/common/plugin.h"
#include "filters/zigzag/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = ZigzagMain,
    .processName = "$$$/ZigzagFilter/Process/Name=ZigZag",
    .preferenceFile = "$$$/ZigzagFilter/Prefs/FileName=ZigZag Filter Prefs.qxp",
    .registryPath = "$$$/private/ZigzagFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return zigzagGlobals; },
};

}  // namespace

class PFilterZigzag : public PDescribedFilter {
public:
    PFilterZigzag()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterZigzag> entry(kPlugin_ZigZag);

}  // namespace Project
