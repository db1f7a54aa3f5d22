#include "formats/png/plugin.h"

#include "formats/png/globals.h"

namespace Project {

namespace {

constexpr FormatDescription description = {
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
