#include "filters/common/plugin.h"
#include "filters/color_halftone/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<ColorHalftoneGlobals> description = {
    .main = ColorHalftoneMain,
    .processName = "$$$/ColorHalftoneFilter/Process/Name=Color Halftone",
    .preferenceFile = "$$$/ColorHalftoneFilter/Prefs/FileName=ColorHalftone Filter Prefs.qxp",
    .registryPath =
        "$$$/private/ColorHalftoneFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LColorHalftone Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_ColorHalftone);

}  // namespace Project
