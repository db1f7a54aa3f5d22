#include "formats/gif/plugin.h"

namespace Project {

namespace {

constexpr FormatDescription<GIFGlobals> description = {
    .main = GIFMain,
    .preferenceFile = "$$$/PFormatGIF/Prefs/FileName=GIF Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatGIF/Prefs/RegPath/Lumeno=Software^LTarvik^LGIF Format^L",
};

}  // namespace

PFormatGIF::PFormatGIF()
    : PDescribedFormat(description)
{
}

}  // namespace Project
