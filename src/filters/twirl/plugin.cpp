#include "filters/common/plugin.h"
#include "filters/twirl/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<TwirlGlobals> description = {
    .main = TwirlMain,
    .processName = "$$$/TwirlFilter/Process/Name=Twirl",
    .preferenceFile = "$$$/TwirlFilter/Prefs/FileName=Twirl Filter Prefs.qxp",
    .registryPath = "$$$/private/TwirlFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LTwirl Filter^L",
    .usesWholePreview = true,
};

}  // namespace

static const FilterEntry<PDescribedFilter<description>> entry(kPlugin_Twirl);

}  // namespace Project
