/*
 * Checks the translation of key names to key codes and Windows virtual keys, and of joined
 * modifier names to a bit mask. Both tests are tables of names with their expected numbers.
 */
#include "foundation/ident/key_names.h"

#include "foundation/text/string.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(KeyNames, GiveCodesAndVirtualKeys)
{
    // Code 0 means an unknown name, such as "esc", and 255 means no virtual key. Keys with
    // different codes can share a virtual key: "*" and "8" both give '8'.
    const struct {
        const char* name;
        uint32_t code, virtualKey;
    } cases[] = {
        {"Escape", 99, 27},    {"esc", 0, 255},        {" ", 1, 32},          {"return", 4, 13},
        {"z", 35, 'Z'},        {"0", 49, '0'},         {"*", 57, '8'},        {"8", 47, '8'},
        {"question", 90, 191}, {"f12", 111, 123},      {"pause", 114, 19},    {"help", 130, 45},
        {"pad0", 159, 96},     {"padequal", 165, 255}, {"padenter", 167, 13},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CKeyStrTable::Instance()->KeyCodeOf(CString(c.name)), c.code) << c.name;
        EXPECT_EQ(VirtualKeyOfName(CString(c.name)), c.virtualKey) << c.name;
    }
    EXPECT_EQ(KeyCodeToVirtualKey(168), 255u);
}

TEST(KeyNames, ModifiersAreJoinedByPlusSigns)
{
    // The bits add up: ctrl is 4 and shift 8, so together 12. Command shares the bit of ctrl, and
    // unknown or empty words add nothing.
    const struct {
        const char* text;
        uint32_t modifiers;
    } cases[] = {{"ctrl+shift", 12}, {"cmd+alt", 6}, {"ctrl+command", 4}, {"Shift+nonsense+", 8}, {"", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(ModifiersOfText(CString(c.text)), c.modifiers) << c.text;
}
