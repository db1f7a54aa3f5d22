/*
 * Starts the running executable a second time with a role as its argument, and stops it when the
 * object goes; the roles are in a map that other files fill.
 */
#include "support/program.h"

#include <cstring>
#include <string>

std::map<std::string_view, void (*)()>& ProgramRoles()
{
    // Made at the first call, so that static initialisers elsewhere can already add roles, in
    // whatever order they run.
    static std::map<std::string_view, void (*)()> roles;
    return roles;
}

OtherProgram::OtherProgram(const char* role)
{
    wchar_t program[MAX_PATH] = {};
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    std::wstring command = L"\"" + std::wstring(program) + L"\" " + std::wstring(role, role + strlen(role));
    STARTUPINFOW startup = {};
    startup.cb = sizeof(startup);
    CreateProcessW(nullptr, command.data(), nullptr, nullptr, false, 0, nullptr, nullptr, &startup,
                   &m_process);
}

OtherProgram::~OtherProgram()
{
    // This only begins the end, so the wait must come before the time to settle.
    TerminateProcess(m_process.hProcess, 0);
    WaitForSingleObject(m_process.hProcess, INFINITE);
    Sleep(kTimeToSettle);
    CloseHandle(m_process.hThread);
    CloseHandle(m_process.hProcess);
}

HWND OtherProgram::WaitForWindow(const wchar_t* title) const
{
    HWND window = nullptr;
    for (int tries = 0; tries < 1000 && !IsWindowVisible(window); ++tries) {
        Sleep(10);
        window = FindWindowW(nullptr, title);
    }
    return window;
}
