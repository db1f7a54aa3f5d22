#include "filters/common/plugin.h"
#include "filters/twirl/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = TwirlMain,
    .processName = "$$$/TwirlFilter/Process/Name=Twirl",
    .preferenceFile = "$$$/TwirlFilter/Prefs/FileName=Twirl Filter Prefs.qxp",
    .registryPath = "$$$/private/TwirlFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LTwirl Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return twirlGlobals; },
};

}  // namespace

class PFilterTwirl : public PDescribedFilter {
public:
    PFilterTwirl()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterTwirl> entry(kPlugin_Twirl);

}  // namespace Project
