#include "filters/common/plugin.h"
#include "filters/displace/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = DisplaceMain,
    .processName = "$$$/DisplaceFilter/Process/Name=Displace",
    .preferenceFile = "$$$/DisplaceFilter/Prefs/FileName=Displace Filter Prefs.qxp",
    .registryPath = "$$$/private/DisplaceFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LDisplace Filter^L",
};

}  // namespace

class PFilterDisplace : public PDescribedFilter {
public:
    PFilterDisplace()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterDisplace> entry(kPlugin_Displace);

}  // namespace Project
