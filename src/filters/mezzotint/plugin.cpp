#include "filters/common/plugin.h"
#include "filters/mezzotint/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = MezzotintMain,
    .processName = "$$$/MezzoTintFilter/Process/Name=Mezzotint",
    .preferenceFile = "$$$/MezzotintFilter/Prefs/FileName=Mezzotint Filter Prefs.qxp",
    .registryPath = "$$$/private/MezzotintFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
};

}  // namespace

class PFilterMezzotint : public PDescribedFilter {
public:
    PFilterMezzotint()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterMezzotint> entry(kPlugin_Mezzotint);

}  // namespace Project
