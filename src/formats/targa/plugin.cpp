#include "formats/common/plugin.h"
#include "formats/targa/globals.h"

namespace Project {

namespace {

constexpr FormatDescription<TargaGlobals> description = {
    .main = TargaMain,
    .preferenceFile = "$$$/PFormatTarga/Prefs/FileName=Targa Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatTarga/Prefs/RegPath/Lumeno=Software^LTarvik^LTarga Format^L",
};

}  // namespace

class PFormatTarga : public PDescribedFormat<TargaGlobals> {
public:
    PFormatTarga()
        : PDescribedFormat(description)
    {
    }
};

static const FormatEntry<PFormatTarga> entry(kPlugin_Targa);

}  // namespace Project
