#include "foundation/text/string.h"

#include "foundation/text/print_string.h"
#include "foundation/text/string_iterator.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

std::vector<std::string> Texts(const std::vector<CString>& strings)
{
    std::vector<std::string> texts;
    for (const CString& string : strings)
        texts.emplace_back(string.GetBytes());
    return texts;
}

using Strings = std::vector<std::string>;

}  // namespace

TEST(StringIterators, WalkCharacters)
{
    const CString text = CString::FromUtf8("a\xC3\xA9\xE2\x82\xAC\xF0\x9D\x84\x9E");
    CStringIterator cursor(text, 3);
    EXPECT_EQ(cursor.GetByteOffset(), 6u);
    EXPECT_EQ(cursor.GetChar(), U'\U0001D11E');
    cursor.SetIndex(1);
    EXPECT_EQ(cursor.GetByteOffset(), 1u);
    EXPECT_EQ(cursor.GetAndNext(), U'\u00E9');
    EXPECT_EQ(cursor.GetChar(), U'\u20AC');
    cursor.SetIndex(99);
    EXPECT_TRUE(cursor.IsAtEnd());
    EXPECT_EQ(cursor.GetByteOffset(), 10u);
    EXPECT_EQ(CStringIterator(cursor, -3).GetChar(), U'\u00E9');
    EXPECT_EQ(cursor.PreviousAndGet(), U'\U0001D11E');

    CString changing("abcdef");
    CStringIterator behind = changing.GetEndPosition();
    changing.Empty();
    EXPECT_FALSE(behind.FindChar('a'));
    EXPECT_FALSE(behind.FindPrevious('a'));

    const CString empty;
    EXPECT_FALSE(empty.GetStartPosition().IsAtFirst());
    EXPECT_FALSE(empty.GetStartPosition().IsAtLast());
    EXPECT_TRUE(empty.GetLastPosition().IsAtEnd());
    EXPECT_EQ(empty.GetStartPosition().GetChar(), 0u);
}

TEST(StringIterators, SearchBothWays)
{
    const CString text("a.b.c");
    CStringIterator cursor = text.GetEndPosition();
    EXPECT_TRUE(cursor.FindPrevious('.'));
    EXPECT_EQ(cursor.GetIndex(), 3u);
    EXPECT_TRUE(cursor.FindPrevious('.'));
    EXPECT_EQ(cursor.GetIndex(), 1u);
    EXPECT_FALSE(cursor.FindPrevious('.'));
    EXPECT_TRUE(cursor.IsAtStart());
    EXPECT_TRUE(cursor.FindString(".c"));
    EXPECT_EQ(cursor.GetIndex(), 3u);
    EXPECT_FALSE(cursor.FindString("cd"));
    EXPECT_TRUE(cursor.IsAtEnd());
    EXPECT_TRUE(cursor.FindPreviousString(".b"));
    EXPECT_EQ(cursor.GetIndex(), 1u);
}

// The last character is one of six bytes, as its first one says. From behind it ends sooner.
TEST(StringIterators, SearchDamagedTextFromItsLastCharacter)
{
    const CString text = CString::FromUtf8("\xFC\xC3\xA9\xA9\xA9\xA9");
    CStringIterator cursor = text.GetLastPosition();
    EXPECT_FALSE(cursor.FindString("z"));
    EXPECT_TRUE(cursor.IsAtEnd());
}

TEST(StringEditing, ReplacesCharactersAnywhere)
{
    CString text = CString::FromUtf8("\xC3\xA9tude");
    text.Insert(text.GetStartPosition(), "l'");
    text.Append(text);
    EXPECT_EQ(text, "l'\xC3\xA9tudel'\xC3\xA9tude");
    EXPECT_EQ(text.GetLength(), 14u);
    EXPECT_EQ(text.Extract(CStringIterator(text, 7), 7), "l'\xC3\xA9tude");
    text.ReplaceChars(CStringIterator(text, 2), 1, "E");
    EXPECT_EQ(text, "l'Etude");
    text.ReplaceCharsWithRepeated(CStringIterator(text, 0), 2, U'\u20AC', 2);
    EXPECT_EQ(text, "\xE2\x82\xAC\xE2\x82\xAC"
                    "Etude");
    EXPECT_EQ(text.RemoveCharAt(text.GetStartPosition()), U'\u20AC');
    EXPECT_EQ(text.Truncate(2), "\xE2\x82\xAC"
                                "E");
    text.RemoveChars(text.GetStartPosition(), 99);
    EXPECT_TRUE(text.IsEmpty());
    EXPECT_EQ(text.PrependRepeated('-', 3), "---");
}

TEST(StringEditing, CutsPartsOut)
{
    CString text("0123456789");
    EXPECT_EQ(text.Head(CStringIterator(text, 3)), "012");
    EXPECT_EQ(text.Tail(CStringIterator(text, 7)), "789");
    EXPECT_EQ(text.Mid(CStringIterator(text, 8), 99), "89");
    EXPECT_TRUE(text.GetSubstring(CStringIterator(text, 5), CStringIterator(text, 4)).IsEmpty());
    EXPECT_EQ(CString::CreateFromIndexCount(text, 4, 2), "45");
    EXPECT_EQ(text.AssignFromCount(CStringIterator(text, 2), 3), "234");
    EXPECT_EQ(text.Substring(text, CStringIterator(text, 1), text.GetEndPosition()), "34");
}

TEST(StringEditing, TrimsAndMaps)
{
    EXPECT_EQ(CString(" \t a b\r\n").TrimWhitespace(), "a b");
    EXPECT_EQ(CString(" \t a ").TrimSpaces(true, false), "\t a ");
    EXPECT_TRUE(CString("  ").TrimSpaces().IsEmpty());
    CString text("a");
    text.AppendNulIfMissing().AppendNulIfMissing();
    EXPECT_EQ(text.GetLength(), 2u);
    EXPECT_EQ(text.AppendRepeated(0, 3).TrimTrailingNuls(), "a");
    EXPECT_EQ(CString("a/b\\c:d*e?f\"g<h>i|j").MakeValidFileName(), "a_b_c-d-e-f'g(h)i_j");
    EXPECT_EQ(CString::FromUtf8("\xC3\x84RGER").ToLower(), "\xC3\xA4rger");
}

TEST(StringEditing, FindsAndReplaces)
{
    EXPECT_EQ(CString("aaa").CountOccurrences("aa"), 2u);
    EXPECT_EQ(CString("a.b.c").CountChar('.'), 2u);
    EXPECT_EQ(CString("a.b.c").CountCharBefore(CStringIterator("a.b.c", 0), '.'), 0u);
    struct {
        const char* text;
        const char* from;
        const char* to;
        const char* result;
        uint32_t count;
    } cases[] = {
        {"aaa", "aa", "b", "ba", 1},
        {"aaa", "a", "aa", "aaaaaa", 3},
        {"aaa", "", "b", "aaa", 0},
        {"aaa", "a", "", "", 3},
    };
    for (const auto& c : cases) {
        CString text(c.text);
        EXPECT_EQ(text.ReplaceAllInPlace(c.from, c.to), c.count);
        EXPECT_EQ(text, c.result);
    }
    CString self("ab");
    self.ReplaceAllInPlace("b", self);
    EXPECT_EQ(self, "aab");

    EXPECT_TRUE(CString("The Hue slider").Contains("hue", false));
    EXPECT_FALSE(CString("The Hue slider").Contains("hue", true));
    EXPECT_TRUE(CString("The Hue slider").ContainsCString("SLIDER", false));
    EXPECT_FALSE(CString("short").Contains("longer text"));
}

TEST(StringEditing, SplitsAndJoins)
{
    struct {
        const char* text;
        Strings pieces;
    } cases[] = {
        {"a,,b,", {"a", "", "b"}},
        {",a", {"", "a"}},
        {"", {}},
    };
    for (const auto& c : cases) {
        std::vector<CString> pieces;
        CString(c.text).Split(pieces, ',');
        EXPECT_EQ(Texts(pieces), c.pieces);
    }
    EXPECT_EQ(CString::Join({"a", "", "b"}, ';'), "a;;b");
}

TEST(MenuTexts, CarryMnemonics)
{
    struct {
        const char* label;
        char32_t mnemonic;
        const char* stripped;
    } cases[] = {
        {"Save && &Close", 'C', "Save & Close"}, {"File(&F)", 'F', "File"},
        {"Co&py &Now", 'p', "Copy &Now"},        {"&&Copy", 0, "&Copy"},
        {"Ends with &", 0, "Ends with &"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CString(c.label).GetMnemonic(), c.mnemonic) << c.label;
        EXPECT_EQ(CString(c.label).StripMnemonic(), c.stripped);
    }
    EXPECT_EQ(CString("R&D").EscapeAmpersands(), "R&&D");
    EXPECT_EQ(CString("Open...").RemoveTrailingEllipsis(), "Open");
    EXPECT_EQ(CString(L"Open\u2026").RemoveTrailingEllipsis(), "Open");
    EXPECT_EQ(CString("a\rb").ConvertLineEnds(), "a\r\nb");
}

TEST(Paths, HaveComponents)
{
    struct {
        const char* path;
        const char* fileName;
        const char* extension;
        const char* parent;
    } cases[] = {
        {"C:\\dir\\file.txt", "file.txt", "txt", "C:\\dir\\"},
        {"C:\\dir\\", "dir", "", "C:\\"},
        {"C:\\a\\b", "b", "", "C:\\a\\"},
        {"C:\\a", "a", "", "C:\\"},
        {"C:\\", "C:\\", "", "C:\\"},
        {"/home/archive.tar.gz", "archive.tar.gz", "gz", "/home/"},
        {"README", "README", "", "README"},
        {"\\\\server", "server", "", "\\\\server"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CString(c.path).GetFileName(), c.fileName) << c.path;
        EXPECT_EQ(CString(c.path).GetExtension(), c.extension) << c.path;
        EXPECT_EQ(CString(c.path).ToParentPath(), c.parent) << c.path;
    }
    EXPECT_EQ(CString("C:\\dir").EnsureTrailingSeparator(), "C:\\dir\\");
    EXPECT_EQ(CString("C:/dir/").RemoveTrailingSeparator(), "C:/dir");
}

TEST(Paths, AreSplitAndJoined)
{
    struct {
        const char* path;
        Strings parts;  // server, share, drive, file name
        Strings directories;
        const char* joined;
    } cases[] = {
        {"C:\\a\\\\b\\file.txt", {"", "", "C", "file.txt"}, {"a", "b"}, "C:\\a\\b\\file.txt"},
        {"\\\\server\\share\\a\\file", {"server", "share", "", "file"}, {"a"}, "\\\\server\\share\\a\\file"},
        {"a\\file", {"", "", "", "file"}, {"a"}, "a\\file"},
    };
    for (const auto& c : cases) {
        const CPathParts parts = CString(c.path).SplitPath();
        EXPECT_EQ(Texts({parts.server, parts.share, parts.drive, parts.fileName}), c.parts) << c.path;
        EXPECT_EQ(Texts(parts.directories), c.directories) << c.path;
        EXPECT_EQ(CString::JoinPath(parts), c.joined);
    }
}
