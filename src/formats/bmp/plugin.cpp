#include "formats/common/plugin.h"
#include "formats/bmp/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<BMPGlobals> description = {
    .main = BMPMain,
    .preferenceFile = "$$$/PFormatBMP/Prefs/FileName=BMP Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatBMP/Prefs/RegPath/Lumeno=Software^LTarvik^LBMP Format^L",
};

}  // namespace

static const FormatEntry<PDescribedFormat<description>> entry(kPlugin_BMP);

}  // namespace Project
