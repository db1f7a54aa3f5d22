#include "formats/paths/globals.h"
#include "host/frame/export.h"

namespace Project {

class PExportPathsToDraftel : public PExport {
public:
    void GetProcessName(CString& name) const override
    {
        name = "$$$/DftExportFilter/Process/Name=Export Paths";
    }
    void GetPreferenceNames(CString& registryPath, CString& fileName) const override
    {
        registryPath = VersionedRegistryPath("$$$/private/DftExportFilter/Prefs/RegPath/Lumeno=Software"
                                             "^LTarvik^LDftExport Filter^L");
        fileName = "$$$/DftExportFilter/Prefs/FileName=DftExport Filter Prefs.qxp";
    }
    void CallMain(int16_t selector, ExportRecord* record, intptr_t* data, ResultCode* result) override
    {
        PathsExportMain(selector, record, data, result);
    }
};

static const ExportEntry<PExportPathsToDraftel> entry(kPlugin_DraftelExport);

}  // namespace Project
