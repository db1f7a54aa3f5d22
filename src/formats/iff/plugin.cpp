#include "formats/common/plugin.h"
#include "formats/iff/globals.h"

namespace Project {

namespace {

constexpr FormatDescription<AIFFGlobals> description = {
    .main = AIFFMain,
    .preferenceFile = "$$$/PFormatAIFF/Prefs/FileName=AIFF Format Prefs.qxp",
    .registryPath = "$$$/private/PFormatAIFF/Prefs/RegPath/Lumeno=Software^LTarvik^LAIFF Format^L",
};

}  // namespace

class PFormatAIFF : public PDescribedFormat<AIFFGlobals> {
public:
    PFormatAIFF()
        : PDescribedFormat(description)
    {
    }
};

static const FormatEntry<PFormatAIFF> entry(kPlugin_AIFF);

}  // namespace Project
