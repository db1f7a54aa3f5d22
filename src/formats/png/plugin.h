#pragma once

#include "formats/common/plugin.h"
#include "formats/png/globals.h"

namespace Project {

inline constexpr PluginDescription<PNGGlobals> kPNGDescription = {
    .main = PNGMain,
    .preferenceFile = "$$$/PFormatPNG/Prefs/FileName=PNG Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatPNG/Prefs/RegPath/Lumeno=Software^LTarvik^LPNG Format^L",
};

// Not entered for the host, which isn't offered this format yet.
using PFormatPNG = PDescribedFormat<kPNGDescription>;

}  // namespace Project
