#include "filters/common/plugin.h"
#include "filters/color_halftone/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = ColorHalftoneMain,
    .processName = "$$$/ColorHalftoneFilter/Process/Name=Color Halftone",
    .preferenceFile = "$$$/ColorHalftoneFilter/Prefs/FileName=ColorHalftone Filter Prefs.qxp",
    .registryPath =
        "$$$/private/ColorHalftoneFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LColorHalftone Filter^L",
};

}  // namespace

class PFilterColorHalftone : public PDescribedFilter {
public:
    PFilterColorHalftone()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterColorHalftone> entry(kPlugin_ColorHalftone);

}  // namespace Project
