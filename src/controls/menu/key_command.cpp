/*
 * Turns key commands into the text that menus show, reads them from texts and compares them with
 * keyboard messages. GetText looks the key up among the characters, then among the named keys, and
 * puts it into a template picked by the modifiers. Parse uses none of these tables but asks
 * CKeyStrTable and ModifiersOfText, so a name added here isn't thereby understood there.
 */
#include "controls/menu/key_command.h"

#include "foundation/ident/key_names.h"
#include "foundation/run/message.h"

#include <string_view>

namespace Velmar {

namespace {

// Characters on the keys of successive codes.
struct CharacterKeys {
    // The code of the first character; each further one belongs to the next code, so the order
    // within the string matters.
    uint32_t firstCode;
    std::string_view characters;
};

constexpr CharacterKeys kCharacterKeys[] = {
    {kKey_A, "ABCDEFGHIJKLMNOPQRSTUVWXYZ"},
    {kKey_1, "1234567890"},
    {kKey_Exclamation, "!@#$%^&*()`-=[]\\;',./"},
    {kKey_Tilde, "~_+{}|:\"<>?"},
    {kKey_Pad1, "1234567890.+-*/="},
};

struct NamedKey {
    uint32_t code;
    const char* name;
};

constexpr NamedKey kNamedKeys[] = {
    {kKey_Space, "$$$/Velmar/KeyCommand/Space=Space"},
    {kKey_Backspace, "$$$/Velmar/KeyCommand/Backspace=Delete"},
    {kKey_Tab, "$$$/Velmar/KeyCommand/Tab=Tab"},
    {kKey_Enter, "$$$/Velmar/KeyCommand/Enter=Enter"},
    {kKey_Escape, "$$$/Velmar/KeyCommand/Escape=Esc"},
    {kKey_F1, "$$$/Velmar/KeyCommand/F1=F1"},
    {kKey_F2, "$$$/Velmar/KeyCommand/F2=F2"},
    {kKey_F3, "$$$/Velmar/KeyCommand/F3=F3"},
    {kKey_F4, "$$$/Velmar/KeyCommand/F4=F4"},
    {kKey_F5, "$$$/Velmar/KeyCommand/F5=F5"},
    {kKey_F6, "$$$/Velmar/KeyCommand/F6=F6"},
    {kKey_F7, "$$$/Velmar/KeyCommand/F7=F7"},
    {kKey_F8, "$$$/Velmar/KeyCommand/F8=F8"},
    {kKey_F9, "$$$/Velmar/KeyCommand/F9=F9"},
    {kKey_F10, "$$$/Velmar/KeyCommand/F10=F10"},
    {kKey_F11, "$$$/Velmar/KeyCommand/F11=F11"},
    {kKey_F12, "$$$/Velmar/KeyCommand/F12=F12"},
    {kKey_PrintScreen, "$$$/Velmar/KeyCommand/PrintScreen=Print Screen"},
    {kKey_ScrollLock, "$$$/Velmar/KeyCommand/ScrollLock=Scroll Lock"},
    {kKey_Pause, "$$$/Velmar/KeyCommand/Pause=Pause"},
    {kKey_Insert, "$$$/Velmar/KeyCommand/Insert=Insert"},
    {kKey_Delete, "$$$/Velmar/KeyCommand/Delete=Del"},
    {kKey_Home, "$$$/Velmar/KeyCommand/Home=Home"},
    {kKey_End, "$$$/Velmar/KeyCommand/End=End"},
    {kKey_PageUp, "$$$/Velmar/KeyCommand/PageUp=Page Up"},
    {kKey_PageDown, "$$$/Velmar/KeyCommand/PageDown=Page Down"},
    {kKey_Left, "$$$/Velmar/KeyCommand/Left=Left Arrow"},
    {kKey_Right, "$$$/Velmar/KeyCommand/Right=Right Arrow"},
    {kKey_Up, "$$$/Velmar/KeyCommand/Up=Up Arrow"},
    {kKey_Down, "$$$/Velmar/KeyCommand/Down=Down Arrow"},
    {kKey_PadNumLock, "$$$/Velmar/KeyCommand/NumLock=Num Lock"},
    {kKey_PadEnter, "$$$/Velmar/KeyCommand/PadEnter=Num Enter"},
};

// By the command modifier (1), Alt (2) and Shift (4).
constexpr const char* kTemplates[] = {
    "$$$/Velmar/KeyCommand/ModXXX=^0",           "$$$/Velmar/KeyCommand/ModXXC=Ctrl+^0",
    "$$$/Velmar/KeyCommand/ModXAX=Alt+^0",       "$$$/Velmar/KeyCommand/ModXAC=Ctrl+Alt+^0",
    "$$$/Velmar/KeyCommand/ModSXX=Shift+^0",     "$$$/Velmar/KeyCommand/ModSXC=Ctrl+Shift+^0",
    "$$$/Velmar/KeyCommand/ModSAX=Shift+Alt+^0", "$$$/Velmar/KeyCommand/ModSAC=Ctrl+Shift+Alt+^0",
};

CString GetKeyText(uint32_t code)
{
    for (const auto& keys : kCharacterKeys) {
        // The offset from the first code is the index into the string: kKey_A + 2 gives "C", while
        // 26 is past the end and the search goes on.
        if (code >= keys.firstCode && code - keys.firstCode < keys.characters.size())
            return CString::CreateFromChar(keys.characters[code - keys.firstCode]);
    }
    for (const auto& key : kNamedKeys) {
        if (key.code == code)
            return CString(key.name).Localize();
    }
    // Empty tells GetText that the key can't be shown.
    return {};
}

}  // namespace

CKeyCommand CKeyCommand::Parse(CString text)
{
    // Localised before it is taken apart, as the text may be a key that stands for the names.
    const std::wstring names = text.Localize().GetWString();
    // The last plus parts the key from its modifiers: "ctrl+shift+s" gives "ctrl+shift" and "s".
    // Without a plus the whole text names the key, and there are no modifiers.
    const size_t plus = names.rfind(L'+');
    const bool hasModifiers = plus != std::wstring::npos;
    return {
        .keyCode = CKeyStrTable::Instance()->KeyCodeOf(names.substr(hasModifiers ? plus + 1 : 0)),
        .modifiers = hasModifiers ? ModifiersOfText(names.substr(0, plus)) : 0,
    };
}

CString CKeyCommand::GetText() const
{
    const CString key = GetKeyText(keyCode);
    // Otherwise a menu would show modifiers with nothing behind them.
    if (key.IsEmpty())
        return {};
    // The sum is the index into kTemplates, whose order has to match: command and Shift give 1 + 4
    // = 5, "Ctrl+Shift+^0". Other modifier bits don't show in the text.
    const int index = (modifiers & kModifier_Command ? 1 : 0) + (modifiers & kModifier_Alt ? 2 : 0) +
                      (modifiers & kModifier_Shift ? 4 : 0);
    // The key goes in after localisation, so a translated template may have it in another place.
    return CString(kTemplates[index]).Localize().ReplaceArgument(0, key);
}

bool CKeyCommand::Matches(const CKeyboardMessage& message, bool allowRepeats) const
{
    // An empty command, of code 0, matches no message, whatever that holds.
    return keyCode && message.Matches(keyCode, modifiers, allowRepeats);
}

}  // namespace Velmar
