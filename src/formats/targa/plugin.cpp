/*
 * Registers the Targa format as a plug-in, with TargaMain as its entry and the places where its
 * preferences are kept.
 */
#include "formats/common/plugin.h"
#include "formats/targa/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<TargaGlobals> description = {
    .main = TargaMain,
    .preferenceFile = "$$$/PFormatTarga/Prefs/FileName=Targa Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatTarga/Prefs/RegPath/Lumeno=Software^LTarvik^LTarga Format^L",
};

}  // namespace

static const FormatEntry<PDescribedFormat<description>> entry(kPlugin_Targa);

}  // namespace Project
