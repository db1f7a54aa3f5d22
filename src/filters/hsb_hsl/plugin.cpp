#include "filters/common/plugin.h"
#include "filters/hsb_hsl/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<HSBHSLGlobals> description = {
    .main = HSBHSLMain,
    .processName = "$$$/HSBHSLFilter/Process/Name=HSB/HSL",
    .preferenceFile = "$$$/HSBHSLFilter/Prefs/FileName=HSBHSL Filter Prefs.qxp",
    .registryPath = "$$$/private/HSBHSLFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LHSBHSL Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Hsbhsl);

}  // namespace Project
