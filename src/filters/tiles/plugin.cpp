#include "filters/common/plugin.h"
#include "filters/tiles/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = TilesMain,
    .processName = "$$$/TilesFilter/Process/Name=Tiles",
    .preferenceFile = "$$$/TilesFilter/Prefs/FileName=Tiles Filter Prefs.qxp",
    .registryPath = "$$$/private/TilesFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LTiles Filter^L",
};

}  // namespace

class PFilterTiles : public PDescribedFilter {
public:
    PFilterTiles()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterTiles> entry(kPlugin_Tiles);

}  // namespace Project
