#include "filters/common/plugin.h"
#include "filters/pinch/globals.h"

namespace Project {

namespace {

constexpr PluginDescription<PinchGlobals> description = {
    .main = PinchMain,
    .processName = "$$$/PinchFilter/Process/Name=Pinch",
    .preferenceFile = "$$$/PinchFilter/Prefs/FileName=Pinch Filter Prefs.qxp",
    .registryPath = "$$$/private/PinchFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LPinch Filter^L",
    .usesWholePreview = true,
};

}  // namespace

class PFilterPinch : public PDescribedFilter<description> {
public:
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
