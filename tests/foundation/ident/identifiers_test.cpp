/*
 * Checks that names get stable numbers, singly or in ranges, and that the framework's own numbers
 * exist before other globals are built. The registering functions share one registry for the whole
 * program, so the tests use names of their own and depend on numbers being handed out in sequence.
 * The table class is tested on a local object, apart from that registry.
 */
#include "foundation/ident/identifiers.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/ident/id_registry.h"
#include "foundation/ident/window_names.h"
#include "foundation/text/string.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {
// Constructed with the program's other globals.
const CObjID copiedAtLoad = kAlert_DontApply;
}  // namespace

TEST(Identifiers, ANameKeepsTheNumberOfItsFirstSpace)
{
    const auto command = RegisterCommandId("Test/Ident/Command");
    EXPECT_TRUE(IsCommandId(command));
    EXPECT_EQ(RegisterCommandId("Test/Ident/Command"), command);
    // The name already has a command number, and asking for an item number returns that one
    // instead of making another.
    EXPECT_EQ(RegisterItemId("Test/Ident/Command"), command);
    EXPECT_EQ(RegisterCommandId("Test/Ident/Next"), command + 1);
    EXPECT_TRUE(IsItemId(RegisterItemId("Test/Ident/Item")));
    EXPECT_TRUE(IsMenuId(RegisterMenuId("Test/Ident/Menu")));
    EXPECT_FALSE(IsCommandName("Test/Ident/command"));
}

TEST(Identifiers, RangesReserveNumbersInARow)
{
    // With n as the first number of five, index 2 gives n + 2 and index 4 gives n + 4, which is
    // third + 2. The next free number is n + 5, or third + 3. Only n carries the name.
    const auto third = RegisterCommandIdRange("Test/Ident/Range", 5, 2);
    EXPECT_EQ(LookUpId("Test/Ident/Range"), third - 2);
    EXPECT_EQ(RegisterCommandIdRange("Test/Ident/Range", 5, 4), third + 2);
    EXPECT_EQ(RegisterCommandId("Test/Ident/AfterRange"), third + 3);
    EXPECT_TRUE(GetIdName(third).IsEmpty());
    EXPECT_STREQ(GetIdName(third - 2).GetCString(), "Test/Ident/Range");
}

TEST(Identifiers, NoNameIsZero)
{
    EXPECT_EQ(RegisterItemId(""), 0u);
    EXPECT_EQ(RegisterMenuId(nullptr), 0u);
    EXPECT_EQ(LookUpId("Test/Ident/Unknown"), 0u);
    EXPECT_TRUE(IsIdOfName(0, ""));
    // An unknown name looks up as 0, yet 0 is not taken for its number.
    EXPECT_FALSE(IsIdOfName(0, "Test/Ident/Unknown"));
    EXPECT_TRUE(IsIdOfName(kMenu_File, "velmar/menu/file"));
}

TEST(Identifiers, TheFrameworksOwnAreReadyBeforeOtherGlobals)
{
    EXPECT_EQ(copiedAtLoad, LookUpId("Velmar/Alert/Other"));
    // A copy made before the framework's numbers were set would hold 0.
    EXPECT_NE(copiedAtLoad, 0u);
}

TEST(IdRegistry, InsertFindReplaceClear)
{
    CIdRegistry table;
    EXPECT_TRUE(table.Insert("one", 1));
    // A name that is present keeps its number unless the third argument allows replacing it.
    EXPECT_FALSE(table.Insert("one", 2));
    EXPECT_EQ(table.NameOf(1), "one");
    EXPECT_TRUE(table.Insert("one", 2, true));
    CObjID id;
    EXPECT_TRUE(table.Find("one", id));
    EXPECT_EQ(id, 2u);
    table.Clear();
    EXPECT_FALSE(table.Find("one", id));
}

TEST(WindowNames, WithoutAnApplicationObject)
{
    EXPECT_STREQ(GetWindowClassName(1), L"Velmar_WindowClass");
    EXPECT_STREQ(GetWindowClassName(kWindowKind_Child), L"Velmar_ChildClass");
    EXPECT_EQ(GetWindowKindCode(4), "Vcbx"_4cc);
    EXPECT_EQ(GetWindowKindCode(5), "Vwin"_4cc);
}
