#include "foundation/error/system_list.h"
#include "foundation/ident/window_names.h"
#include "windows/window/thread_windows.h"

namespace Velmar {

CWindow* CWindow::FromNativeWindow(HWND window)
{
    if (!window || GetWindowThreadProcessId(window, nullptr) != GetCurrentThreadId())
        return nullptr;
    if (GetWindowLongPtrW(window, GWLP_USERDATA) != static_cast<LONG_PTR>(GetWindowKindCode(0)))
        return nullptr;
    return reinterpret_cast<CWindow*>(GetWindowLongPtrW(window, 0));
}

CWindow* CWindow::FromNativeAncestor(HWND window)
{
    for (; window; window = ::GetParent(window)) {
        if (auto* found = FromNativeWindow(window))
            return found;
    }
    return nullptr;
}

CWindow* CWindow::FromPoint(const CPointD& screenPoint)
{
    return FromNativeAncestor(WindowFromPoint(IntPointFromPoint(screenPoint)));
}

CWindow* CWindow::GetOwnerWindow() const
{
    return FromNativeAncestor(m_owner);
}

std::vector<HWND> GetThreadWindows()
{
    std::vector<HWND> windows;
    ForEachListed<HWND>(
        [](auto callback, LPARAM context) { EnumThreadWindows(GetCurrentThreadId(), callback, context); },
        [&](HWND window) {
            windows.push_back(window);
            return true;
        });
    return windows;
}

void CWindow::UpdateAllWindows()
{
    for (const HWND handle : GetThreadWindows()) {
        if (!FromNativeWindow(handle))
            UpdateWindow(handle);
    }
    ForEachThreadWindow([](CWindow& window) { window.Refresh(true); });
}

void CWindow::ActivateTopWindow()
{
    for (auto* window = FromNativeWindow(GetActiveWindow()); window; window = window->GetOwnerWindow()) {
        if (!window->IsPopup() && !window->IsModalWindow() && !window->IsFloating()) {
            SetActiveWindow(window->GetHWND());
            return;
        }
    }
}

}  // namespace Velmar
