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
    {0, "nil"},
    {0, "nul"},
    {0, "null"},
    {0, "none"},
    {1, "space backspace tab enter"},
    {4, "return"},
    {10, "a b c d e f g h i j k l m n o p q r s t u v w x y z"},
    {40, "1 2 3 4 5 6 7 8 9 0"},
    {50, "! @ # $ % ^ & * ( )"},
    {50,
     "exclamation at number dollar percent circumflex ampersand asterisk leftparenthesis rightparenthesis"},
    {60, "` - = [ ] \\ ; ' , . /"},
    {60, "accent minus equal leftbracket rightbracket backslash semicolon apostrophe comma period slash"},
    {80, "~ _ + { } | : \" < > ?"},
    {80,
     "tilde underscore plus leftbrace rightbrace verticalbar colon quotation lessthan greaterthan question"},
    {99, "escape f1 f2 f3 f4 f5 f6 f7 f8 f9 f10 f11 f12 f13 f14 f15"},
    {112, "printscreen scrolllock pause"},
    {130, "insert delete home end pageup pagedown"},
    {130, "help"},
    {140, "left right up down"},
    {150, "pad1 pad2 pad3 pad4 pad5 pad6 pad7 pad8 pad9 pad0"},
    {160, "paddecimal padplus padminus padmultiply paddivide padequal padnumlock padenter"},
    {166, "padclear"},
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
    std::array<uint8_t, 168> keys;
    keys.fill(kNoKey);
    const auto put = [&](size_t code, std::initializer_list<int> row) {
        for (int key : row)
            keys[code++] = static_cast<uint8_t>(key);
    };
    put(1, {VK_SPACE, VK_BACK, VK_TAB, VK_RETURN});
    for (int letter = 0; letter < 26; ++letter)
        put(10 + letter, {'A' + letter});
    // A symbol belongs to the key that gives it with Shift.
    for (size_t row : {40, 50})
        put(row, {'1', '2', '3', '4', '5', '6', '7', '8', '9', '0'});
    for (size_t row : {60, 80})
        put(row, {VK_OEM_3, VK_OEM_MINUS, VK_OEM_PLUS, VK_OEM_4, VK_OEM_6, VK_OEM_5, VK_OEM_1, VK_OEM_7,
                  VK_OEM_COMMA, VK_OEM_PERIOD, VK_OEM_2});
    put(99, {VK_ESCAPE, VK_F1, VK_F2, VK_F3, VK_F4, VK_F5, VK_F6, VK_F7, VK_F8, VK_F9, VK_F10, VK_F11, VK_F12,
             VK_SNAPSHOT, VK_SCROLL, VK_PAUSE});
    put(130, {VK_INSERT, VK_DELETE, VK_HOME, VK_END, VK_PRIOR, VK_NEXT});
    put(140, {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN});
    put(150, {VK_NUMPAD1, VK_NUMPAD2, VK_NUMPAD3, VK_NUMPAD4, VK_NUMPAD5, VK_NUMPAD6, VK_NUMPAD7, VK_NUMPAD8,
              VK_NUMPAD9, VK_NUMPAD0});
    put(160, {VK_DECIMAL, VK_ADD, VK_SUBTRACT, VK_MULTIPLY, VK_DIVIDE, kNoKey, VK_NUMLOCK, VK_RETURN});
    return keys;
}();

}  // namespace

CKeyStrTable::CKeyStrTable()
{
    m_names.Insert(" ", 1);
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
