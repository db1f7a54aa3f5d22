#pragma once

#include "formats/common/plugin.h"
#include "formats/electricimage/globals.h"

namespace Project {

inline constexpr PluginDescription<ElectricImageGlobals> kElectricImageDescription = {
    .main = ElectricImageMain,
    .preferenceFile = "$$$/PFormatElectricImage/Prefs/FileName=Electric Image Format Prefs.qxp",
    .registryPath =
        "$$$/private/PFormatElectricImage/Prefs/RegPath/Lumeno=Software^LTarvik^LElectric Image Format^L",
};

// Not entered for the host, which isn't offered this format yet.
using PFormatElectricImage = PDescribedFormat<kElectricImageDescription>;

}  // namespace Project
