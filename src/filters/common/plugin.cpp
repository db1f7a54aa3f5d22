#include "filters/common/plugin.h"

#include "foundation/text/string.h"

namespace Project {

void PDescribedFilter::GetProcessName(CString& name) const
{
    name = CString(m_description.processName);
}

void PDescribedFilter::GetPreferenceNames(CString& registryPath, CString& fileName) const
{
    registryPath = VersionedRegistryPath(m_description.registryPath);
    fileName = CString(m_description.preferenceFile);
}

void PDescribedFilter::CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result)
{
    m_description.main(selector, record, data, result);
}

FilterGlobals* PDescribedFilter::CurrentGlobals() const
{
    return m_description.currentGlobals ? m_description.currentGlobals() : nullptr;
}

bool PDescribedFilter::IsPreviewMode() const
{
    const FilterGlobals* globals = CurrentGlobals();
    return globals && globals->previewMode;
}

void PDescribedFilter::SetPreviewMode(bool isPreview)
{
    if (FilterGlobals* globals = CurrentGlobals())
        globals->previewMode = isPreview;
}

}  // namespace Project
