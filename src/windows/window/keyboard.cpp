#include "foundation/ident/key_names.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "foundation/run/thread_variable.h"
#include "windows/pane/pane.h"
#include "windows/track/tracker.h"
#include "windows/window/thread_windows.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace Velmar {

namespace {

// How often the key that is held down has reported.
CThreadVariable<WPARAM> s_heldKey;
CThreadVariable<uint32_t> s_heldCount;

// The last key that was pressed, when somebody took the press: its character isn't for anybody else.
CThreadVariable<std::optional<WORD>> s_takenKey;

enum class KeyPhase { Down, Character, Up };

KeyPhase PhaseOf(UINT message)
{
    switch (message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
        return KeyPhase::Down;
    case WM_KEYUP:
    case WM_SYSKEYUP:
        return KeyPhase::Up;
    default:
        return KeyPhase::Character;
    }
}

WORD GetScanCode(const MSG& message)
{
    return HIWORD(message.lParam) & (KF_EXTENDED | 0xFF);
}

void TrackKeyRepeat(KeyPhase phase, WPARAM key)
{
    if (phase == KeyPhase::Up)
        CWindow::ResetKeyRepeat();
    else if (phase == KeyPhase::Down)
        s_heldCount = std::exchange(*s_heldKey, key) == key ? s_heldCount + 1 : 1;
}

}  // namespace

void CWindow::ForgetTakenKey()
{
    s_takenKey->reset();
}

void CWindow::DropTakenCharacter()
{
    const auto look = [](MSG& message, UINT remove) {
        return PeekMessageW(&message, nullptr, WM_CHAR, WM_DEADCHAR, remove);
    };
    for (MSG next; *s_takenKey && look(next, PM_NOREMOVE) && *s_takenKey == GetScanCode(next);)
        look(next, PM_REMOVE);
}

void CWindow::ResetKeyRepeat()
{
    s_heldKey = 0;
    s_heldCount = 0;
}

LRESULT CWindow::OnKey(const MSG& message, bool isSystemKey)
{
    return HandleKeyMessage(message, isSystemKey) ? 0 : DefaultProc(message);
}

bool CWindow::HandleKeyMessage(const MSG& message, bool isSystemKey)
{
    const KeyPhase phase = PhaseOf(message.message);
    TrackKeyRepeat(phase, message.wParam);
    if (phase == KeyPhase::Character && !isSystemKey && *s_takenKey == GetScanCode(message))
        return true;

    // Also while the press is at work: a dialog that it opens isn't to get the character.
    if (phase == KeyPhase::Down)
        s_takenKey = GetScanCode(message);
    CKeyboardMessage key(message, s_heldCount > 1);
    // What Enter confirms is what the user sees, also while he drags it.
    if (const auto tracker = CTracker::Current(); tracker && tracker->HasBegun() && key.IsEnter())
        tracker->Finish();
    // A view that failed while it gave up the keys has left them to nobody.
    if (GetCurrentTarget() == CProcess::Current() && CanTakeTarget())
        DelegateTarget(true);
    auto* target = GetCurrentTarget();
    const bool taken = target && target->DispatchKeyboardMessage(key);
    if (phase == KeyPhase::Up || (phase == KeyPhase::Down && !taken))
        ForgetTakenKey();
    return taken;
}

bool CWindow::HandleKey(CKeyboardMessage& message)
{
    if (!CanRespond())
        return false;
    if (message.IsEnter()) {
        if (auto* button = GetEnterButton(); button && button->Press())
            return true;
    } else if (message.IsEscape()) {
        if (auto* button = GetCancelButton(); button && button->Press())
            return true;
    } else if (!IsFloating() && HandleHotKey(message)) {
        return true;
    }
    const uint32_t closeModifier = GetOwnerWindow() ? kModifier_Command : kModifier_Alt;
    if (Can(kWin_CanClose) && message.Matches(kKey_F4, closeModifier, false)) {
        SendCloseCommand();
        return true;
    }
    return CContext::HandleKey(message);
}

// The letters under which labels are underlined count only while the lines are seen; pressing Alt shows them.
bool CWindow::HandleHotKey(CKeyboardMessage& message)
{
    if (!AreAcceleratorCuesShown())
        return false;
    const auto panes = m_hotKeyPanes;  // an action may take panes away
    for (auto* pane : panes) {
        if (std::ranges::find(m_hotKeyPanes, pane) == m_hotKeyPanes.end())
            continue;
        if (pane->IsVisible() && pane->IsEnabled() && pane->IsActive() && pane->GetHotKey() != 0 &&
            message.IsKeyPressOf(pane->GetHotKey()) && pane->TakeTarget())
            return true;
    }
    return false;
}

bool CWindow::OfferKeyToFloatingWindows(CKeyboardMessage& message)
{
    bool taken = false;
    ForEachThreadWindow([&](CWindow& window) {
        taken = taken || (window.IsFloating() && window.CanRespond() && window.HandleHotKey(message));
    });
    return taken;
}

void CWindow::AddHotKeyPane(CPane& pane)
{
    RemoveHotKeyPane(pane);
    m_hotKeyPanes.push_back(&pane);
}

void CWindow::RemoveHotKeyPane(CPane& pane)
{
    std::erase(m_hotKeyPanes, &pane);
}

}  // namespace Velmar
