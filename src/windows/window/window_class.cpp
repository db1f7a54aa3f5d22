#include "windows/window/window_class.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/window_names.h"
#include "foundation/run/critical_section.h"
#include "foundation/start/activation_context.h"
#include "foundation/start/library_entry.h"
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
struct Registration {
    int userCount = 0;
    HINSTANCE module = nullptr;
};
CCriticalSection s_registrationsLock;
std::map<std::wstring, Registration, std::less<>> s_registrations;  // by the class's name

// A class is the program's. Where another library with this framework has registered one of that name, it's
// this library's.
HINSTANCE Register(WNDCLASSW description)
{
    const CActivationContext context;
    description.hInstance = GetModuleHandleW(nullptr);
    if (RegisterClassW(&description))
        return description.hInstance;
    description.hInstance = GetModuleInstance();
    if (GetLastError() != ERROR_CLASS_ALREADY_EXISTS || !RegisterClassW(&description))
        OSThrowLast();
    return description.hInstance;
}

}  // namespace

CWinClass::CWinClass(uint32_t windowKind, UINT style, WNDPROC procedure)
    : m_name(GetWindowClassName(windowKind))
{
    WNDCLASSW description = {};
    description.style = style;
    description.lpfnWndProc = procedure;
    description.cbWndExtra = sizeof(CWindow*);
    description.lpszClassName = m_name.c_str();
    const CCriticalSectionLock lock(s_registrationsLock);
    Registration& registration = s_registrations[m_name];
    if (registration.userCount == 0)
        registration.module = Register(description);
    ++registration.userCount;
    m_module = registration.module;
}

CWinClass::~CWinClass()
{
    const CCriticalSectionLock lock(s_registrationsLock);
    if (--s_registrations.find(m_name)->second.userCount > 0)
        return;
    const CActivationContext context;
    UnregisterClassW(m_name.c_str(), m_module);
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
