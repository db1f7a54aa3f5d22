#include "filters/common/plugin.h"
#include "filters/radial_blur/globals.h"

namespace Project {

namespace {

const FilterDescription description = {
    .main = RadialBlurMain,
    .processName = "$$$/RadialBlurFilter/Process/Name=Radial Blur",
    .preferenceFile = "$$$/RadialBlurFilter/Prefs/FileName=RadialBlur Filter Prefs.qxp",
    .registryPath = "$$$/private/RadialBlurFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LRadialBlur Filter^L",
};

}  // namespace

class PFilterRadialBlur : public PDescribedFilter {
public:
    PFilterRadialBlur()
        : PDescribedFilter(description)
    {
    }
};

static const FilterEntry<PFilterRadialBlur> entry(kPlugin_RadialBlur);

}  // namespace Project
