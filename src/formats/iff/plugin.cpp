#include "formats/common/plugin.h"
#include "formats/iff/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<AIFFGlobals> description = {
    .main = AIFFMain,
    .preferenceFile = "$$$/PFormatAIFF/Prefs/FileName=AIFF Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatAIFF/Prefs/RegPath/Lumeno=Software^LTarvik^LAIFF Format^L",
};

}  // namespace

static const FormatEntry<PDescribedFormat<description>> entry(kPlugin_AIFF);

}  // namespace Project
