#include "controls/menu/key_command.h"

#include "foundation/ident/key_names.h"
#include "foundation/run/message.h"

#include <string_view>

namespace Velmar {

namespace {

// Characters on the keys of successive codes.
struct CharacterKeys {
    uint32_t firstCode;
    std::string_view characters;
};

constexpr CharacterKeys kCharacterKeys[] = {
    {10, "ABCDEFGHIJKLMNOPQRSTUVWXYZ"}, {40, "1234567890"},
    {50, "!@#$%^&*()`-=[]\\;',./"},     {80, "~_+{}|:\"<>?"},
    {150, "1234567890.+-*/="},
};

struct NamedKey {
    uint32_t code;
    const char* name;
};

constexpr NamedKey kNamedKeys[] = {
    {1, "$$$/Velmar/KeyCommand/Space=Space"},
    {2, "$$$/Velmar/KeyCommand/Backspace=Delete"},
    {3, "$$$/Velmar/KeyCommand/Tab=Tab"},
    {4, "$$$/Velmar/KeyCommand/Enter=Enter"},
    {99, "$$$/Velmar/KeyCommand/Escape=Esc"},
    {100, "$$$/Velmar/KeyCommand/F1=F1"},
    {101, "$$$/Velmar/KeyCommand/F2=F2"},
    {102, "$$$/Velmar/KeyCommand/F3=F3"},
    {103, "$$$/Velmar/KeyCommand/F4=F4"},
    {104, "$$$/Velmar/KeyCommand/F5=F5"},
    {105, "$$$/Velmar/KeyCommand/F6=F6"},
    {106, "$$$/Velmar/KeyCommand/F7=F7"},
    {107, "$$$/Velmar/KeyCommand/F8=F8"},
    {108, "$$$/Velmar/KeyCommand/F9=F9"},
    {109, "$$$/Velmar/KeyCommand/F10=F10"},
    {110, "$$$/Velmar/KeyCommand/F11=F11"},
    {111, "$$$/Velmar/KeyCommand/F12=F12"},
    {112, "$$$/Velmar/KeyCommand/PrintScreen=Print Screen"},
    {113, "$$$/Velmar/KeyCommand/ScrollLock=Scroll Lock"},
    {114, "$$$/Velmar/KeyCommand/Pause=Pause"},
    {130, "$$$/Velmar/KeyCommand/Insert=Insert"},
    {131, "$$$/Velmar/KeyCommand/Delete=Del"},
    {132, "$$$/Velmar/KeyCommand/Home=Home"},
    {133, "$$$/Velmar/KeyCommand/End=End"},
    {134, "$$$/Velmar/KeyCommand/PageUp=Page Up"},
    {135, "$$$/Velmar/KeyCommand/PageDown=Page Down"},
    {140, "$$$/Velmar/KeyCommand/Left=Left Arrow"},
    {141, "$$$/Velmar/KeyCommand/Right=Right Arrow"},
    {142, "$$$/Velmar/KeyCommand/Up=Up Arrow"},
    {143, "$$$/Velmar/KeyCommand/Down=Down Arrow"},
    {166, "$$$/Velmar/KeyCommand/NumLock=Num Lock"},
    {167, "$$$/Velmar/KeyCommand/PadEnter=Num Enter"},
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
        if (code >= keys.firstCode && code - keys.firstCode < keys.characters.size())
            return CString::CreateFromChar(keys.characters[code - keys.firstCode]);
    }
    for (const auto& key : kNamedKeys) {
        if (key.code == code)
            return CString(key.name).Localize();
    }
    return {};
}

}  // namespace

CKeyCommand CKeyCommand::Parse(CString text)
{
    const std::wstring names = text.Localize().GetWString();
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
    if (key.IsEmpty())
        return {};
    const int index = (modifiers & kModifier_Command ? 1 : 0) + (modifiers & kModifier_Alt ? 2 : 0) +
                      (modifiers & kModifier_Shift ? 4 : 0);
    return CString(kTemplates[index]).Localize().ReplaceArgument(0, key);
}

bool CKeyCommand::Matches(const CKeyboardMessage& message, bool allowRepeats) const
{
    return keyCode && message.Matches(keyCode, modifiers, allowRepeats);
}

}  // namespace Velmar
