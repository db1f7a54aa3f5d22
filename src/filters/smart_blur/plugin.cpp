#include "filters/common/plugin.h"
#include "filters/smart_blur/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = SmartBlurMain,
    .processName = "$$$/SmartBlurFilter/Process/Name=Smart Blur",
    .preferenceFile = "$$$/SmartBlurFilter/Prefs/FileName=SmartBlur Filter Prefs.qxp",
    .registryPath = "$$$/private/SmartBlurFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L",
    .currentGlobals = []() -> FilterGlobals* { return smartBlurGlobals; },
};

}  // namespace

class PFilterSmartBlur : public PDescribedFilter {
public:
    PFilterSmartBlur()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterSmartBlur> entry(kPlugin_SmartBlur);

}  // namespace Project
