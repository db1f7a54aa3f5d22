#include "formats/common/plugin.h"

#include "foundation/text/string.h"

namespace Project {

void PDescribedFormat::GetPreferenceNames(CString& registryPath, CString& fileName) const
{
    registryPath = VersionedRegistryPath(m_description.registryPath);
    fileName = CString(m_description.preferenceFile);
}

void PDescribedFormat::CallMain(int16_t selector, FormatRecord* record, intptr_t* data, ResultCode* result)
{
    m_description.main(selector, record, data, result);
}

}  // namespace Project
