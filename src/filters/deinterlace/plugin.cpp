#include "filters/common/plugin.h"
#include "filters/deinterlace/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = DeinterlaceMain,
    .processName = "$$$/DeinterlaceFilter/Process/Name=De-Interlace",
    .preferenceFile = "$$$/DeinterlaceFilter/Prefs/FileName=Deinterlace Filter Prefs.qxp",
    .registryPath =
        "$$$/private/DeinterlaceFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LDeinterlace Filter^L",
};

}  // namespace

class PFilterDeinterlace : public PDescribedFilter {
public:
    PFilterDeinterlace()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterDeinterlace> entry(kPlugin_Deinterlace);

}  // namespace Project
