// Which windows look active. A floating window goes with its owner: both look active together, and so do all
// floating windows of one owner.

#include "drawing/theme/draw_tools.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"
#include "foundation/run/thread_variable.h"
#include "windows/popup/popup.h"
#include "windows/window/thread_windows.h"

#include <atomic>
#include <utility>

namespace Velmar {

namespace {

// Other windows than those of this program are in front.
CThreadVariable<bool> s_isApplicationInactive;
CThreadVariable<bool> s_hasThemeChanged;

std::atomic<uint64_t> s_activations;  // of all windows

// Themes change while the user is in another program.
void RefreshAfterThemeChange()
{
    if (!std::exchange(*s_hasThemeChanged, false))
        return;
    CDrawTools::Rebuild();
    ForEachThreadWindow([](CWindow& window) { window.Invalidate(); });
    CWindow::UpdateAllWindows();
}

void ReopenApplication()
{
    if (!std::exchange(*s_isApplicationInactive, false))
        return;
    if (auto* process = CProcess::Current())
        process->Open(true);
    RefreshAfterThemeChange();
}

bool IsEnabledWindow(const CWindow* window)
{
    return window && IsWindowEnabled(window->GetHWND());
}

}  // namespace

struct CWindow::Activation {
    CWindow* gaining;  // null when it is none of the framework's
    CWindow* losing;
    bool isActivating;
};

LRESULT CWindow::OnActivate(const MSG& message)
{
    const UINT state = LOWORD(message.wParam);
    const auto other = reinterpret_cast<HWND>(message.lParam);
    if (state == WA_INACTIVE) {
        const CMessengerWatch self(*this);
        BroadcastActivation(state, other);
        return self.IsThere() ? DefaultProc(message) : 0;
    }
    m_lastUse = ++s_activations;
    const LRESULT result = DefaultProc(message);
    BroadcastActivation(state, other);
    ReopenApplication();
    return result;
}

LRESULT CWindow::OnActivateApp(const MSG& message)
{
    if (!message.wParam) {
        s_isApplicationInactive = true;
        CPopup::CloseAll();
        if (auto* process = CProcess::Current())
            process->Close();
        return DefaultProc(message);
    }
    const LRESULT result = DefaultProc(message);
    ReopenApplication();
    RefreshAfterThemeChange();
    return result;
}

LRESULT CWindow::OnNCActivate(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    if (message.wParam)
        ReopenApplication();
    return result;
}

LRESULT CWindow::OnThemeChanged(const MSG& message)
{
    s_hasThemeChanged = true;
    Invalidate();
    return DefaultProc(message);
}

void CWindow::BroadcastActivation(UINT state, HWND otherHandle)
{
    const bool isActivating = state != WA_INACTIVE;
    // Fields report that they are edited no longer, or again, and whoever hears of it may delete windows.
    const CMessengerWatch self(*this);
    ForEachThreadWindow([&](CWindow& window) {
        if (!self.IsThere())
            return;
        CWindow* other = FromNativeWindow(otherHandle);
        window.UpdateActivationLook({isActivating ? this : other, isActivating ? other : this, isActivating});
    });
}

// Whether one of them floats over the other, or both over the same owner.
bool CWindow::IsRelatedTo(const CWindow& other) const
{
    if (IsFloating() && GetOwnerWindow() == &other)
        return true;
    return other.IsFloating() && other.GetOwnerWindow() == (IsFloating() ? GetOwnerWindow() : this);
}

void CWindow::UpdateActivationLook(const Activation& activation)
{
    const auto [gaining, losing, isActivating] = activation;
    if (isActivating) {
        const bool canBeActive = IsEnabledWindow(gaining);
        if (this == gaining) {
            // Above the other windows when it came up, among them from now on.
            if (IsPopup() || (m_type == kWin_Alert && m_isModal))
                SetTopmost(false);
            SetActive(canBeActive);
        } else if (this != losing && canBeActive && IsRelatedTo(*gaining)) {
            Activate();
        }
        return;
    }
    const bool staysActive = (gaining && gaining->IsPopup()) || losing->IsPopup() ||
                             (IsEnabledWindow(losing) && gaining && losing->IsRelatedTo(*gaining));
    if (this == losing)
        SetActive(staysActive);
    else if (this != gaining && !staysActive && IsRelatedTo(*losing))
        Deactivate();
}

void CWindow::EnableFloatingWindows(bool enable)
{
    ForEachThreadWindow([&](CWindow& window) {
        if (window.IsFloating() && window.m_owner == m_window)
            EnableWindow(window.m_window, enable);
    });
}

LRESULT CWindow::OnEnable(const MSG& message)
{
    const bool enable = message.wParam != 0;
    if (!enable && !IsFloating())
        EnableFloatingWindows(false);
    const LRESULT result = DefaultProc(message);
    if (enable && !IsFloating())
        EnableFloatingWindows(true);
    return result;
}

}  // namespace Velmar
