#include "filters/common/plugin.h"
#include "filters/smart_blur/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<SmartBlurGlobals> description = {
    .main = SmartBlurMain,
    .processName = "$$$/SmartBlurFilter/Process/Name=Smart Blur",
    .preferenceFile = "$$$/SmartBlurFilter/Prefs/FileName=SmartBlur Filter Prefs.qxp",
    .registryPath = "$$$/private/SmartBlurFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_SmartBlur);

}  // namespace Project
