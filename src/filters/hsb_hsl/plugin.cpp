#include "filters/common/plugin.h"
#include "filters/hsb_hsl/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = HSBHSLMain,
    .processName = "$$$/HSBHSLFilter/Process/Name=HSB/HSL",
    .preferenceFile = "$$$/HSBHSLFilter/Prefs/FileName=HSBHSL Filter Prefs.qxp",
    .registryPath = "$$$/private/HSBHSLFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LHSBHSL Filter^L",
};

}  // namespace

class PFilterHSBHSL : public PDescribedFilter {
public:
    PFilterHSBHSL()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterHSBHSL> entry(kPlugin_Hsbhsl);

}  // namespace Project
