#pragma once
// A folder that a test may fill; it goes with the test. Its name has letters of many languages.

#include "foundation/error/exception.h"
#include "foundation/files/entries.h"

#include <gtest/gtest.h>

class TestFolder : public testing::Test {
protected:
    TestFolder()
    {
        using namespace Velmar;
        const CDirectory temporary(kFolder_Temporary);
        const std::wstring name =
            L"Gr\u00fc\u00dfe \u65e5\u672c\u8a9e \U0001F600 " + std::to_wstring(GetCurrentProcessId());
        CDirectory(temporary, name, true).Delete();  // what a test left that was ended by force
        folder = CDirectory(temporary, name, true);
    }
    ~TestFolder() override
    {
        try {
            folder.Delete();
        } catch (const Velmar::CSystemError& error) {
            ADD_FAILURE() << error.GetReportExplanation().GetBytes();
        }
    }

    Velmar::CFile MakeFile(const Velmar::CString& name) { return Velmar::CFile(folder, name, true); }
    // The path of something in the folder.
    Velmar::CString PathOf(const wchar_t* name) const { return folder.GetPathBlock() + name; }

    Velmar::CDirectory folder;
};
