#include "windows/pane/pane.h"
#include "windows/window/thread_windows.h"

#include <algorithm>

namespace Velmar {

namespace {

bool CanPress(CRoleButton* button)
{
    const CPane& pane = button->GetButtonPane();
    return pane.IsVisible() && pane.IsEnabled() && pane.IsActive();
}

CRoleButton* FindButton(const std::vector<CRoleButton*>& buttons, auto condition)
{
    const auto found = std::ranges::find_if(buttons, condition);
    return found != buttons.end() ? *found : nullptr;
}

// What Enter presses, also when it can't be pressed now: the button that has the keys, unless it cancels,
// else the default button.
CRoleButton* FindEnterButton(const std::vector<CRoleButton*>& buttons, auto isCandidate)
{
    auto* focused = FindButton(buttons, [&](CRoleButton* button) {
        return isCandidate(button) && button->GetButtonPane().IsTarget() && !button->IsCancelButton();
    });
    if (focused)
        return focused;
    return FindButton(buttons,
                      [&](CRoleButton* button) { return isCandidate(button) && button->IsDefaultButton(); });
}

}  // namespace

void CWindow::AddButton(CRoleButton& button)
{
    std::erase(m_buttons, &button);
    m_buttons.push_back(&button);
    if (IsVisible())
        RefreshDefaultButton();
}

void CWindow::RemoveButton(CRoleButton& button)
{
    std::erase(m_buttons, &button);
    if (IsVisible())
        RefreshDefaultButton();
}

CRoleButton* CWindow::GetDefaultButton() const
{
    return FindButton(m_buttons,
                      [](CRoleButton* button) { return button->IsDefaultButton() && CanPress(button); });
}

CRoleButton* CWindow::GetCancelButton() const
{
    return FindButton(m_buttons,
                      [](CRoleButton* button) { return button->IsCancelButton() && CanPress(button); });
}

CRoleButton* CWindow::GetEnterButton() const
{
    return FindEnterButton(m_buttons, CanPress);
}

void CWindow::SetDefaultButton(CRoleButton& chosen)
{
    for (auto* button : m_buttons)
        button->SetDefaultButton(button == &chosen);
    RefreshDefaultButton();
}

void CWindow::SetCancelButton(CRoleButton& chosen)
{
    for (auto* button : m_buttons)
        button->SetCancelButton(button == &chosen);
}

void CWindow::RefreshDefaultButton()
{
    const auto* chosen = FindEnterButton(m_buttons, [](CRoleButton*) { return true; });
    for (auto* button : m_buttons)
        button->SetDefaultLook(button == chosen);
}

void CWindow::SwapDefaultAndCancel()
{
    auto* accept = FindButton(m_buttons, [](CRoleButton* button) { return button->IsDefaultButton(); });
    auto* cancel = FindButton(m_buttons, [](CRoleButton* button) { return button->IsCancelButton(); });
    if (!accept || !cancel || accept == cancel)
        return;
    const CRectD frame = accept->GetButtonPane().GetFrame();
    accept->GetButtonPane().SetFrame(cancel->GetButtonPane().GetFrame());
    cancel->GetButtonPane().SetFrame(frame);
}

// ---- cues: the underlined letters of labels, and the ring around what has the keys ---------------------

namespace {

bool IsCueShown(HWND window, WORD hidden)
{
    return window && !(SendMessageW(window, WM_QUERYUISTATE, 0, 0) & hidden);
}

}  // namespace

void CWindow::ShowCues(WORD hidden, bool show)
{
    if (m_window)
        SendMessageW(m_window, WM_CHANGEUISTATE, MAKEWPARAM(show ? UIS_CLEAR : UIS_SET, hidden), 0);
    if (IsFloating())
        return;
    ForEachThreadWindow([&](CWindow& window) {
        if (window.IsFloating() && window.m_owner == m_window)
            window.ShowCues(hidden, show);
    });
}

bool CWindow::AreAcceleratorCuesShown() const
{
    return IsCueShown(m_window, UISF_HIDEACCEL);
}

void CWindow::ShowAcceleratorCues(bool show)
{
    ShowCues(UISF_HIDEACCEL, show);
}

bool CWindow::AreFocusCuesShown() const
{
    return IsCueShown(m_window, UISF_HIDEFOCUS);
}

void CWindow::ShowFocusCues(bool show)
{
    ShowCues(UISF_HIDEFOCUS, show);
}

}  // namespace Velmar
