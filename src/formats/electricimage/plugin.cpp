#include "formats/electricimage/plugin.h"

namespace Project {

namespace {

constexpr FormatDescription<ElectricImageGlobals> description = {
    .main = ElectricImageMain,
    .preferenceFile = "$$$/PFormatElectricImage/Prefs/FileName=Electric Image Format Prefs.qxp",
    .registryPath =
        "$$$/private/PFormatElectricImage/Prefs/RegPath/Lumeno=Software^LTarvik^LElectric Image Format^L",
};

}  // namespace

PFormatElectricImage::PFormatElectricImage()
    : PDescribedFormat(description)
{
}

}  // namespace Project
