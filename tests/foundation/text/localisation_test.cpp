/*
 * Checks how texts are found by key and made ready for display. One path parses UTF-16 text into a
 * table and looks keys up in it. The other calls Localize on a whole "$$$/key=default" string,
 * which tries the shared table first, then the host, then the text after the equals sign. The
 * remaining tests cover what happens to a text afterwards: placeholders, escapes and the font for
 * the language.
 */
#include "foundation/text/string_table.h"

#include "foundation/error/service.h"
#include "foundation/run/process.h"
#include "foundation/stream/container.h"
#include "foundation/text/hash.h"
#include "foundation/text/locale.h"
#include "tests/foundation/text/print_string.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

CStringTable ParseTable(std::u16string_view text, bool bigEndian)
{
    CMemoryContainer container;
    // Must come before the write, because it decides the byte order in which the units are stored.
    container.SetSwapped(bigEndian);
    container.WriteArray(text.data(), text.size());
    CStringTable table(7);
    table.Parse(container, true);
    return table;
}

CString TextOf(const CStringTable& table, const char* key)
{
    // Tells a key that isn't there from one with an empty text, such as /Alone.
    CString text("missing");
    table.Lookup(key, text);
    return text;
}

// A run of its own: what is asked for in a test is forgotten after it.
class Localisation : public testing::Test {
protected:
    ~Localisation() override { CService::DestroyAll(); }

    static CString Localized(const char* key) { return CString(key).Localize(); }
};

}  // namespace

TEST(StringTables, ReadTheirText)
{
    // The mark in front isn't part of the first key. The second /Title replaces the first, and
    // quotes and $$$ around an entry are dropped. Two backslashes and an n become a line feed,
    // while one backslash and an n leave just the n. A text starts after the first equals sign, so
    // a=b stays whole.
    constexpr char16_t kText[] = u"\uFEFF/Title=Fehler\r\n"
                                 u"\"$$$/Quoted=In \u201EQuotes\u201C\"\r\n"
                                 u"\r\n"
                                 u"/Lines=one\\\\ntwo \\n\n"
                                 u"/Equals=a=b\n"
                                 u"/Title=Irrtum\n"
                                 u"/Alone";
    for (const bool bigEndian : {true, false}) {
        const CStringTable table = ParseTable(kText, bigEndian);
        EXPECT_EQ(TextOf(table, "/Title"), "Irrtum");
        EXPECT_EQ(TextOf(table, "/Quoted"), CString(L"In \u201EQuotes\u201C"));
        EXPECT_EQ(TextOf(table, "/Lines"), "one\ntwo n");
        EXPECT_EQ(TextOf(table, "/Equals"), "a=b");
        EXPECT_EQ(TextOf(table, "/Alone"), "");
        EXPECT_EQ(TextOf(table, "/title"), "missing");
    }
    EXPECT_EQ(TextOf(ParseTable(u"/NoMark=big-endian", true), "/NoMark"), "big-endian");
}

TEST(StringTables, InsertAndCopy)
{
    // The first byte counts highest: 47 for the slash, then 47 * 256 + 86 = 12118, which leaves
    // 887, and so on to 516.
    EXPECT_EQ(HashBytes("/Velmar/Title", 1021), 516u);  // the bytes as one number, modulo 1021
    EXPECT_EQ(HashBytes("", 1021), 0u);
    // Five keys go into a table made with 2, so that number doesn't limit the entries.
    CStringTable table(2);
    for (const char* key : {"a", "b", "c", "d", "e"})
        EXPECT_TRUE(table.Insert(key, key, false));
    // Without permission to replace, an existing key keeps its text and the call returns false.
    EXPECT_FALSE(table.Insert("c", "new", false));
    EXPECT_EQ(TextOf(table, "c"), "c");
    const CStringTable copy = table;
    EXPECT_TRUE(table.Insert("c", "new", true));
    EXPECT_EQ(TextOf(table, "c"), "new");
    table.Clear();
    EXPECT_EQ(TextOf(table, "c"), "missing");
    EXPECT_EQ(TextOf(copy, "c"), "c");
}

TEST_F(Localisation, TakesTheTableBeforeTheDefaultText)
{
    CStringTable::Instance()->Insert("/Velmar/Reporter/Title", "Fehler", true);
    struct {
        const char* key;
        const char* text;
    } cases[] = {
        {"$$$/Velmar/Reporter/Title=Error", "Fehler"},
        {"$$$/Velmar/Tasks/UndoOp=Undo ^0", "Undo ^0"},
        {"$$$/Test/Break=a^rb", "a\rb"},
        {"$$$/Test/NoText", ""},
        {"$$$/Test/Equals=1=1", "1=1"},
        {"$$$", ""},
        {"$$$=text", ""},
        {"$$", "$$"},
        {"plain ^r", "plain ^r"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Localized(c.key), c.text) << c.key;
        // The second request must give the same text as the first, escapes included.
        EXPECT_EQ(Localized(c.key), c.text) << c.key;
    }
    // The first answer is remembered under the key alone, so a different default no longer
    // matters.
    EXPECT_EQ(Localized("$$$/Test/Break=another default"), "a\rb");
}

TEST_F(Localisation, AsksTheHostOnce)
{
    class Host : public CProcess {
    public:
        bool LocalizeString(CString& text) override
        {
            ++questions;
            if (text == "$$$/Test/Unknown=a^rb")
                return false;
            // Text from the host is taken as it is: this ^r stays, while the one in a default text
            // becomes a carriage return.
            text = "^r from the host";
            return true;
        }
        int questions = 0;
    };
    Host host;
    CStringTable::Instance()->Insert("/Test/Table", "table", true);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Localized("$$$/Test/Known=default"), "^r from the host");
        EXPECT_EQ(Localized("$$$/Test/Unknown=a^rb"), "a\rb");
        EXPECT_EQ(Localized("$$$/Test/Table=default"), "table");
    }
    // One question each for Known and Unknown. A refusal is remembered too, and a key in the table
    // never reaches the host.
    EXPECT_EQ(host.questions, 2);
}

TEST(Languages, DecideOnFonts)
{
    class Application : public CProcess {
    public:
        CString GetUiLanguage() const override { return language; }
        CString language;
    };
    Application application;
    struct {
        const char* language;
        double smallest;
        const char* face;
    } cases[] = {
        {"ja_JP", 11, "Tahoma"}, {"zh_TW", 12, "Tahoma"}, {"zh_CN", 12, "NSimSun-18030"},
        {"ko_KR", 11, "Tahoma"}, {"en_US", 9, "Tahoma"},
    };
    for (const auto& c : cases) {
        application.language = c.language;
        // A size is only ever raised to the smallest one of the language: 9 becomes 11 for ja_JP,
        // and 14 stays 14 throughout.
        EXPECT_EQ(GetMinimumFontSize(9), c.smallest);
        EXPECT_EQ(GetMinimumFontSize(14), 14);
        EXPECT_EQ(GetDefaultFontFace(), c.face);
    }
}

TEST_F(Localisation, FillsPlaceholders)
{
    // The argument is itself localised before it is put in.
    EXPECT_EQ(Localized("$$$/Test/Undo=Undo ^0").ReplaceArgument(0, "$$$/Test/Move=Move"), "Undo Move");
    EXPECT_EQ(CString("^1 of ^10").ReplaceArgument(1, "two"), "two of ^10");
    // The first ^1 is found by its characters alone, so the start of ^10 counts as well.
    EXPECT_EQ(CString("^10 of ^1").ReplaceArgument(1, "two"), "two0 of ^1");
    EXPECT_EQ(CString("a^0b^0").ReplaceArgument(0, CString()), "ab^0");
    EXPECT_TRUE(CString("^12").HasArgument(12));
    EXPECT_FALSE(CString("^1").HasArgument(12));
}

TEST(Escapes, BecomeCharacters)
{
    // Unknown escapes stay, which keeps ^0 for ReplaceArgument. After ^+ come up to four
    // hexadecimal digits; a g counts as 0, so 00g9 gives 9. The end of the text adds one zero
    // digit, so ^+04 gives 0x40, the @. A resulting zero character is left out.
    struct {
        const char* text;
        const wchar_t* expanded;
    } cases[] = {
        {"\\\"\\\\\\n\\r\\t\\x", L"\"\\\n\r\t\\x"},
        {"^C^[^]^N^O^^^U", L"\u00A9\u201C\u201D\r\nControl^\""},
        {"^0 ^x ^\\n", L"^0 ^x ^\\n"},
        {"^+00E9^+20ac^+00g9.", L"\u00E9\u20AC\u0009."},
        {"^+0000a^+", L"a"},
        {"^+04", L"@"},
        {"end^", L"end^"},
        {"end\\", L"end\\"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CString(c.text).ExpandEscapes(), CString(c.expanded)) << c.text;
}
