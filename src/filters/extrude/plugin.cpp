#include "filters/common/plugin.h"
#include "filters/extrude/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = ExtrudeMain,
    .processName = "$$$/ExtrudeFilter/Process/Name=Extrude",
    .preferenceFile = "$$$/ExtrudeFilter/Prefs/FileName=Extrude Filter Prefs.qxp",
    .registryPath = "$$$/private/ExtrudeFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LExtrude Filter^L",
};

}  // namespace

class PFilterExtrude : public PDescribedFilter {
public:
    PFilterExtrude()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterExtrude> entry(kPlugin_Extrude);

}  // namespace Project
