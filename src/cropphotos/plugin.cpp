#include "cropphotos/main.h"
#include "foundation/text/string.h"
#include "host/frame/filter.h"
#include "host/frame/preferences.h"

namespace Project {

class PFilterCropPhotos : public PFilter {
public:
    void GetProcessName(CString& name) const override
    {
        name = CString("$$$/CropPhotosFilter/Process/Name=CropPhotos");
    }
    void GetPreferenceNames(CString& registryPath, CString& fileName) const override
    {
        registryPath = VersionedRegistryPath(
            "$$$/private/CropPhotosFilter/Prefs/RegPath/Lumeno=Software^LTarvik^LVelmar Filter^L");
        fileName = CString("$$$/CropPhotosFilter/Prefs/FileName=CropPhotos Filter Prefs.qxp");
    }
    void CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result) override
    {
        CropPhotosMain(selector, record, data, result);
    }
    bool UsesWholePreview() const override { return true; }
};

static const FilterEntry<PFilterCropPhotos> entry(kPlugin_CropPhotos);

}  // namespace Project
