#pragma once
// A second program beside the tests: the test program itself, started in another role.

#include "foundation/base/platform.h"

#include <map>
#include <string_view>

// Wine may take the keys from all windows when a program with windows ends; after so many milliseconds it no
// longer does.
constexpr DWORD kTimeToSettle = 200;

// Ends with the object.
class OtherProgram {
public:
    explicit OtherProgram(const char* role);
    ~OtherProgram();
    OtherProgram(const OtherProgram&) = delete;
    OtherProgram& operator=(const OtherProgram&) = delete;

    // Until its window of this title is up; null after ten seconds.
    HWND WaitForWindow(const wchar_t* title) const;

private:
    PROCESS_INFORMATION m_process = {};
};

// What the test program does when it is started with such a name in place of arguments for tests.
std::map<std::string_view, void (*)()>& ProgramRoles();
