#pragma once

#include "formats/common/plugin.h"
#include "formats/gif/globals.h"

namespace Project {

inline constexpr PluginDescription<GIFGlobals> kGIFDescription = {
    .main = GIFMain,
    .preferenceFile = "$$$/PFormatGIF/Prefs/FileName=GIF Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatGIF/Prefs/RegPath/Lumeno=Software^LTarvik^LGIF Format^L",
};

// Not entered for the host, which isn't offered this format yet.
using PFormatGIF = PDescribedFormat<kGIFDescription>;

}  // namespace Project
