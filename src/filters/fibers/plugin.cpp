#include "filters/common/plugin.h"
#include "filters/fibers/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = FibersMain,
    .processName = "$$$/FibersFilter/Process/Name=Fibers",
    .preferenceFile = "$$$/FibersFilter/Prefs/FileName=Fibers Filter Prefs.qxp",
    .registryPath = "$$$/private/FibersFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .currentGlobals = []() -> FilterGlobals* { return fibersGlobals; },
};

}  // namespace

class PFilterFibers : public PDescribedFilter {
public:
    PFilterFibers()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterFibers> entry(kPlugin_Fibers);

}  // namespace Project
