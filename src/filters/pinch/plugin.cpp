#include "filters/common/plugin.h"
#include "filters/pinch/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = PinchMain,
    .processName = "$$$/PinchFilter/Process/Name=Pinch",
    .preferenceFile = "$$$/PinchFilter/Prefs/FileName=Pinch Filter Prefs.qxp",
    .registryPath = "$$$/private/PinchFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LPinch Filter^L",
    .usesWholePreview = true,
    .currentGlobals = []() -> FilterGlobals* { return pinchGlobals; },
};

}  // namespace

class PFilterPinch : public PDescribedFilter {
public:
    PFilterPinch()
        : PDescribedFilter(description)
    {
    }

    // Only the picture.
    void GetAboutTexts(CString& title, CString& first, CString& second, CString& third,
                       CString& version) const override
    {
        for (CString* text : {&title, &first, &second, &third, &version})
            text->Empty();
    }
};

static const FilterEntry<PFilterPinch> entry(kPlugin_Pinch);

}  // namespace Project
