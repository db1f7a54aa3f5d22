#include "filters/common/plugin.h"
#include "filters/shear/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = ShearMain,
    .processName = "$$$/ShearFilter/Process/Name=Shear",
    .preferenceFile = "$$$/ShearFilter/Prefs/FileName=Shear Filter Prefs.qxp",
    .registryPath = "$$$/private/ShearFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LShear Filter^L",
};

}  // namespace

class PFilterShear : public PDescribedFilter {
public:
    PFilterShear()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterShear> entry(kPlugin_Shear);

}  // namespace Project
