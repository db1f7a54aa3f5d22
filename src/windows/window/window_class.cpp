#include "windows/window/window_class.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/window_names.h"
#include "foundation/run/critical_section.h"
#include "foundation/start/activation_context.h"
#include "windows/window/window.h"

#include <map>

namespace Velmar {

namespace {

constexpr UINT kDrawnAnew = CS_HREDRAW | CS_VREDRAW;  // when the size changes

// Messages come also before a native window has its framework window, and after.
template <WNDPROC defaultProcedure>
LRESULT CALLBACK HandleWindowMessage(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto* window = CWindow::FromNativeWindow(handle);
    if (!window)
        return defaultProcedure(handle, message, wParam, lParam);
    LRESULT result = 0;
    ReportExceptions([&] { result = window->HandleMessage(message, wParam, lParam); });
    return result;
}

// The system knows a class on all threads, but each thread has its own services.
CCriticalSection s_usersLock;
std::map<std::wstring, int, std::less<>> s_userCounts;  // by the class's name

}  // namespace

CWinClass::CWinClass(uint32_t windowKind, UINT style, WNDPROC procedure)
    : m_name(GetWindowClassName(windowKind))
{
    WNDCLASSW description = {};
    description.style = style;
    description.lpfnWndProc = procedure;
    description.cbWndExtra = sizeof(CWindow*);
    description.hInstance = GetModule();
    description.lpszClassName = m_name.c_str();
    const CCriticalSectionLock lock(s_usersLock);
    int& users = s_userCounts[m_name];
    const CActivationContext context;
    if (users == 0 && !RegisterClassW(&description))
        OSThrowLast();
    ++users;
}

CWinClass::~CWinClass()
{
    const CCriticalSectionLock lock(s_usersLock);
    if (--s_userCounts.find(m_name)->second > 0)
        return;
    const CActivationContext context;
    UnregisterClassW(m_name.c_str(), GetModule());
}

CWindowClass::CWindowClass()
    : CWinClass(kWindowKind_Ordinary, kDrawnAnew | CS_OWNDC, HandleWindowMessage<DefWindowProcW>)
{
}

CChildWindowClass::CChildWindowClass()
    : CWinClass(kWindowKind_Child, kDrawnAnew | CS_OWNDC, HandleWindowMessage<DefWindowProcW>)
{
}

CLayeredWindowClass::CLayeredWindowClass()
    : CWinClass(kWindowKind_Layered, kDrawnAnew, HandleWindowMessage<DefWindowProcW>)
{
}

CMDIDocClass::CMDIDocClass()
    : CWinClass(kWindowKind_MDIChild, kDrawnAnew | CS_OWNDC, HandleWindowMessage<DefMDIChildProcW>)
{
}

}  // namespace Velmar
