/*
 * Hands the format's constant description, with its main function, preference file and registry
 * path, to the base class on construction.
 */
#include "formats/png/plugin.h"

namespace Project {

namespace {

constexpr FormatDescription<PNGGlobals> description = {
    .main = PNGMain,
    .preferenceFile = "$$$/PFormatPNG/Prefs/FileName=PNG Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatPNG/Prefs/RegPath/Lumeno=Software^LTarvik^LPNG Format^L",
};

}  // namespace

PFormatPNG::PFormatPNG()
    : PDescribedFormat(description)
{
}

}  // namespace Project
