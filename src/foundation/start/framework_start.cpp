#include "foundation/start/framework_start.h"

#include "foundation/base/system_function.h"
#include "foundation/base/system_info.h"
#include "foundation/start/activation_context.h"

#include <atomic>
#include <commctrl.h>

namespace Velmar {

namespace {

std::atomic<DWORD> s_uiThread;

void MakeProcessDpiAware()
{
    if (!IsOSAtLeast6_0())
        return;
    using SetAware = BOOL(WINAPI*)();
    if (const auto setAware = FindSystemFunction<SetAware>(L"user32.dll", "SetProcessDPIAware"))
        setAware();
}

void InitCommonControls()
{
    constexpr DWORD kAllClasses = 0x7FF;
    const CActivationContext manifest;
    const INITCOMMONCONTROLSEX request = {sizeof(request), kAllClasses};
    InitCommonControlsEx(&request);
}

}  // namespace

void StartFramework()
{
    MakeProcessDpiAware();
    InitCommonControls();
    s_uiThread = GetCurrentThreadId();
}

bool IsUiThread()
{
    return s_uiThread == GetCurrentThreadId();
}

}  // namespace Velmar
