#include "foundation/run/message.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/ident/key_names.h"
#include "foundation/run/input_state.h"
#include "foundation/text/string.h"

namespace Velmar {

namespace {

CObjID KindOfKeyMessage(UINT message)
{
    switch (message) {
    case WM_KEYDOWN:
        return kMessage_KeyDown;
    case WM_KEYUP:
        return kMessage_KeyUp;
    case WM_CHAR:
        return kMessage_KeyChar;
    case WM_DEADCHAR:
        return kMessage_KeyDeadChar;
    case WM_SYSKEYDOWN:
        return kMessage_SysKeyDown;
    case WM_SYSKEYUP:
        return kMessage_SysKeyUp;
    case WM_SYSCHAR:
        return kMessage_SysKeyChar;
    case WM_SYSDEADCHAR:
        return kMessage_SysKeyDeadChar;
    default:
        return 0;
    }
}

}  // namespace

CMessage::CMessage(CMessenger* sender, uint32_t modifiers, double time, CObjID what)
    : m_sender(sender)
    , m_modifiers(modifiers)
    , m_time(time)
    , m_what(what)
{
}

CMessage::CMessage(const CMessage& other)
    : CMessage(other.m_sender, other.m_modifiers, other.m_time, other.m_what)
{
}

CMessage& CMessage::operator=(const CMessage& other)
{
    m_sender = other.m_sender;
    m_modifiers = other.m_modifiers;
    m_time = other.m_time;
    m_what = other.m_what;
    m_isPending = false;
    return *this;
}

void CMessage::ClearIfSame(const CMessenger& messenger)
{
    if (m_sender == &messenger)
        m_sender = nullptr;
}

CKeyboardMessage::CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool isRepeating, double time)
    : CMessage(nullptr, GetModifierState(true), time, KindOfKeyMessage(message))
    , m_keyStroke(message, wParam, lParam)
    , m_isRepeating(isRepeating)
{
    if (GetWhat() != 0 && message != WM_KEYUP && message != WM_SYSKEYUP)
        m_repeatCount = LOWORD(lParam);
    if (m_repeatCount >= 2)
        m_isRepeating = true;
}

CKeyboardMessage::CKeyboardMessage(UINT message, WPARAM wParam, LPARAM lParam, bool isRepeating)
    : CKeyboardMessage(message, wParam, lParam, isRepeating, GetTimeSeconds())
{
}

CKeyboardMessage::CKeyboardMessage(const MSG& message, bool isRepeating)
    : CKeyboardMessage(message.message, message.wParam, message.lParam, isRepeating,
                       MessageTimeSeconds(message))
{
}

bool CKeyboardMessage::IsDownKind() const
{
    const auto what = GetWhat();
    return what == kMessage_KeyDown || what == kMessage_KeyUp || what == kMessage_KeyChar ||
           what == kMessage_KeyDeadChar;
}

bool CKeyboardMessage::IsSysKind() const
{
    const auto what = GetWhat();
    return what == kMessage_SysKeyDown || what == kMessage_SysKeyUp || what == kMessage_SysKeyChar ||
           what == kMessage_SysKeyDeadChar;
}

bool CKeyboardMessage::IsKeyDownKind() const
{
    return GetWhat() == kMessage_KeyDown || GetWhat() == kMessage_SysKeyDown;
}

bool CKeyboardMessage::IsCharKind() const
{
    return GetWhat() == kMessage_KeyChar || GetWhat() == kMessage_SysKeyChar;
}

bool CKeyboardMessage::IsEscape() const
{
    return GetWhat() == kMessage_KeyChar && m_keyStroke.IsEscape();
}

bool CKeyboardMessage::IsEnter() const
{
    return (GetWhat() == kMessage_KeyChar || GetWhat() == kMessage_KeyDown) && m_keyStroke.IsEnter();
}

bool CKeyboardMessage::IsCharOf(uint32_t character) const
{
    return GetWhat() == kMessage_KeyChar && m_keyStroke.character == character;
}

bool CKeyboardMessage::IsKeyCode(uint32_t keyCode) const
{
    return IsKeyDownKind() && m_keyStroke.virtualKey == KeyCodeToVirtualKey(keyCode);
}

bool CKeyboardMessage::IsKeyPressOf(uint32_t character) const
{
    const uint32_t modifiers = GetModifiers();
    const bool isAltAlone =
        modifiers & kModifier_Alt && !(modifiers & (kModifier_Control | kModifier_Command));
    return isAltAlone && MatchesChar(character, modifiers, false);
}

bool CKeyboardMessage::Matches(uint32_t keyCode, uint32_t modifiers, bool allowRepeats) const
{
    return (allowRepeats || !m_isRepeating) && IsKeyCode(keyCode) &&
           SameModifierKeys(GetModifiers(), modifiers);
}

bool CKeyboardMessage::MatchesChar(uint32_t character, uint32_t modifiers, bool allowRepeats) const
{
    return IsCharKind() && MatchesAny(character, modifiers, allowRepeats);
}

bool CKeyboardMessage::MatchesAny(uint32_t character, uint32_t modifiers, bool allowRepeats) const
{
    if (m_isRepeating && !allowRepeats)
        return false;
    if (!(IsCharKind() || IsKeyDownKind()) || !SameModifierKeys(GetModifiers(), modifiers))
        return false;
    const bool bySystemLocale = m_keyStroke.character >= 32;
    return CString::CreateFromChar(m_keyStroke.character)
               .Compare(CString::CreateFromChar(character), false, true, bySystemLocale) == 0;
}

CMenuMessage::CMenuMessage(CObjID what, CMenuItemState* item)
    : CMessage(nullptr, 0, GetTimeSeconds(), what)
    , m_item(item)
{
}

void CMenuMessage::SetItemState(bool enabled)
{
    if (m_item)
        m_item->SetEnabled(enabled);
}

void CMenuMessage::SetItemChecked(bool checked)
{
    if (m_item)
        m_item->SetChecked(checked);
}

void CMenuMessage::SetItemText(const CString& text)
{
    if (m_item)
        m_item->SetText(text);
}

}  // namespace Velmar
