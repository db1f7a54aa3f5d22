#include "foundation/ident/key_names.h"

#include "foundation/base/platform.h"
#include "foundation/run/input_state.h"
#include "foundation/text/string.h"

#include <array>
#include <initializer_list>

namespace Velmar {

namespace {

// Names divided by blanks. Their codes count up from the first.
struct NameRun {
    uint32_t firstCode;
    std::string_view names;
};

constexpr NameRun keyNames[] = {
    {kKey_None, "nil"},
    {kKey_None, "nul"},
    {kKey_None, "null"},
    {kKey_None, "none"},
    {kKey_Space, "space backspace tab enter"},
    {kKey_Enter, "return"},
    {kKey_A, "a b c d e f g h i j k l m n o p q r s t u v w x y z"},
    {kKey_1, "1 2 3 4 5 6 7 8 9 0"},
    {kKey_Exclamation, "! @ # $ % ^ & * ( )"},
    {kKey_Exclamation,
     "exclamation at number dollar percent circumflex ampersand asterisk leftparenthesis rightparenthesis"},
    {kKey_Accent, "` - = [ ] \\ ; ' , . /"},
    {kKey_Accent,
     "accent minus equal leftbracket rightbracket backslash semicolon apostrophe comma period slash"},
    {kKey_Tilde, "~ _ + { } | : \" < > ?"},
    {kKey_Tilde,
     "tilde underscore plus leftbrace rightbrace verticalbar colon quotation lessthan greaterthan question"},
    {kKey_Escape, "escape f1 f2 f3 f4 f5 f6 f7 f8 f9 f10 f11 f12 f13 f14 f15"},
    {kKey_PrintScreen, "printscreen scrolllock pause"},
    {kKey_Insert, "insert delete home end pageup pagedown"},
    {kKey_Insert, "help"},
    {kKey_Left, "left right up down"},
    {kKey_Pad1, "pad1 pad2 pad3 pad4 pad5 pad6 pad7 pad8 pad9 pad0"},
    {kKey_PadDecimal, "paddecimal padplus padminus padmultiply paddivide padequal padnumlock padenter"},
    {kKey_PadNumLock, "padclear"},
};

struct ModifierNames {
    uint32_t modifier;
    std::string_view names;
};

constexpr ModifierNames modifierNames[] = {
    {0, "nil nul null none"},
    {kModifier_Command, "command cmd cmnd oscmnd control ctl ctrl"},
    {kModifier_Alt, "option opt alternate alt"},
    {kModifier_Shift, "shift shft"},
};

template <class Visit>
void ForEachPart(std::string_view text, char divider, Visit visit)
{
    for (size_t end = 0; end != std::string_view::npos; text.remove_prefix(end + 1)) {
        end = text.find(divider);
        visit(text.substr(0, end));
        if (end == std::string_view::npos)
            return;
    }
}

uint32_t LookUpName(const CIdRegistry& names, CString name)
{
    CObjID code;
    names.Find(name.Localize().ToLower().GetBytes(), code);
    return code;
}

constexpr uint8_t kNoKey = 255;

constexpr auto virtualKeys = [] {
    std::array<uint8_t, kKey_PadEnter + 1> keys;
    keys.fill(kNoKey);
    const auto put = [&](size_t code, std::initializer_list<int> row) {
        for (int key : row)
            keys[code++] = static_cast<uint8_t>(key);
    };
    put(kKey_Space, {VK_SPACE, VK_BACK, VK_TAB, VK_RETURN});
    for (int letter = 0; letter < 26; ++letter)
        put(kKey_A + letter, {'A' + letter});
    // A symbol belongs to the key that gives it with Shift.
    for (const auto row : {kKey_1, kKey_Exclamation})
        put(row, {'1', '2', '3', '4', '5', '6', '7', '8', '9', '0'});
    for (const auto row : {kKey_Accent, kKey_Tilde})
        put(row, {VK_OEM_3, VK_OEM_MINUS, VK_OEM_PLUS, VK_OEM_4, VK_OEM_6, VK_OEM_5, VK_OEM_1, VK_OEM_7,
                  VK_OEM_COMMA, VK_OEM_PERIOD, VK_OEM_2});
    put(kKey_Escape, {VK_ESCAPE, VK_F1, VK_F2, VK_F3, VK_F4, VK_F5, VK_F6, VK_F7, VK_F8, VK_F9, VK_F10,
                      VK_F11, VK_F12, VK_SNAPSHOT, VK_SCROLL, VK_PAUSE});
    put(kKey_Insert, {VK_INSERT, VK_DELETE, VK_HOME, VK_END, VK_PRIOR, VK_NEXT});
    put(kKey_Left, {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN});
    put(kKey_Pad1, {VK_NUMPAD1, VK_NUMPAD2, VK_NUMPAD3, VK_NUMPAD4, VK_NUMPAD5, VK_NUMPAD6, VK_NUMPAD7,
                    VK_NUMPAD8, VK_NUMPAD9, VK_NUMPAD0});
    put(kKey_PadDecimal,
        {VK_DECIMAL, VK_ADD, VK_SUBTRACT, VK_MULTIPLY, VK_DIVIDE, kNoKey, VK_NUMLOCK, VK_RETURN});
    return keys;
}();

}  // namespace

CKeyStrTable::CKeyStrTable()
{
    m_names.Insert(" ", kKey_Space);
    for (const auto& run : keyNames) {
        uint32_t code = run.firstCode;
        ForEachPart(run.names, ' ', [&](std::string_view name) { m_names.Insert(name, code++); });
    }
}

uint32_t CKeyStrTable::KeyCodeOf(const CString& name) const
{
    return LookUpName(m_names, name);
}

CModStrTable::CModStrTable()
{
    for (const auto& entry : modifierNames)
        ForEachPart(entry.names, ' ', [&](std::string_view name) { m_names.Insert(name, entry.modifier); });
}

uint32_t CModStrTable::ModifierOf(const CString& name) const
{
    return LookUpName(m_names, name);
}

uint32_t ModifiersOfText(const CString& text)
{
    CString localized = text;
    localized.Localize();
    uint32_t modifiers = 0;
    ForEachPart(localized.GetBytes(), '+', [&](std::string_view part) {
        modifiers |= CModStrTable::Instance()->ModifierOf(CString::FromUtf8(part));
    });
    return modifiers;
}

uint32_t KeyCodeToVirtualKey(uint32_t keyCode)
{
    return keyCode < virtualKeys.size() ? virtualKeys[keyCode] : kNoKey;
}

uint32_t VirtualKeyOfName(const CString& name)
{
    return KeyCodeToVirtualKey(CKeyStrTable::Instance()->KeyCodeOf(name));
}

}  // namespace Velmar
