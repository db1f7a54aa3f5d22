#pragma once

#include "foundation/error/exception.h"

#include <string>

namespace Velmar {

// A call of the system about a file or a folder failed. The user reads which one, and the system's reason.
class CFileError : public CSystemError {
public:
    CFileError(DWORD code, const std::wstring& path)
        : CSystemError(code)
        , m_path(path)
    {
    }

    void GetExplanation(CString& explanation) const override;

private:
    CString m_path;
};

// As without a path; what is thrown is a CFileError.
void OSThrowFalse(BOOL result, DWORD code, const std::wstring& path);
void OSThrowLastFalse(BOOL result, const std::wstring& path);

}  // namespace Velmar
