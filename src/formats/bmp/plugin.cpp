#include "formats/common/plugin.h"
#include "formats/bmp/globals.h"

namespace Project {

namespace {

constexpr FormatDescription<BMPGlobals> description = {
    .main = BMPMain,
    .preferenceFile = "$$$/PFormatBMP/Prefs/FileName=BMP Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatBMP/Prefs/RegPath/Lumeno=Software^LTarvik^LBMP Format^L",
};

}  // namespace

class PFormatBMP : public PDescribedFormat<BMPGlobals> {
public:
    PFormatBMP()
        : PDescribedFormat(description)
    {
    }
};

static const FormatEntry<PFormatBMP> entry(kPlugin_BMP);

}  // namespace Project
