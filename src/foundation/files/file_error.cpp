#include "foundation/files/file_error.h"

namespace Velmar {

void CFileError::GetExplanation(CString& explanation) const
{
    CSystemError::GetExplanation(explanation);
    explanation.Localize().Prepend(m_path + "\n");
}

void OSThrowFalse(BOOL result, DWORD code, const std::wstring& path)
{
    if (!result)
        throw CFileError(code, path);
}

void OSThrowLastFalse(BOOL result, const std::wstring& path)
{
    if (!result)
        throw CFileError(GetLastError(), path);
}

}  // namespace Velmar
