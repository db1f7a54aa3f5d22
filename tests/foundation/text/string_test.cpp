/*
 * Checks the string class, which keeps its text as UTF-8, shares its buffer between copies and
 * knows its length in characters. Texts go in and out through each supported encoding and through
 * streams, and damaged input must end as a valid string or an error. Comparison comes in two
 * kinds: by bytes, and in the order of a dictionary.
 */
#include "foundation/text/string.h"

#include "foundation/error/exception.h"
#include "foundation/stream/container.h"
#include "foundation/text/print_string.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// German, Japanese and an emoji, as bytes of UTF-8 and units of UTF-16.
constexpr char kManyScripts[] = "Gr\xC3\xBC\xC3\x9F"
                                "e \xE6\x97\xA5\xE6\x9C\xAC \xF0\x9F\x98\x80!";
// Eleven characters, but twelve units of UTF-16, since the emoji takes two.
constexpr wchar_t kManyScriptsWide[] = L"Gr\u00FC\u00DFe \u65E5\u672C \U0001F600!";

}  // namespace

TEST(Strings, ShareTheirBufferUntilOneChanges)
{
    CString first("Text");
    CString second = first;
    EXPECT_EQ(first.GetBytes().data(), second.GetBytes().data());
    // The change must give second a buffer of its own first, or it would show in first as well.
    second.ToUpperAscii();
    EXPECT_EQ(first, "Text");
    EXPECT_EQ(second, "TEXT");
    // Assigning a string to itself must not release the only buffer.
    first = first;
    EXPECT_EQ(first, "Text");
    // Since second took its own buffer, first shares with nobody here, and null comes back.
    EXPECT_EQ(first.DropSharedReference(), nullptr);
}

TEST(Strings, TakeSevenBitTextAndRepairUtf8)
{
    // The plain constructor expects 7-bit text and turns each byte above it into a question mark,
    // so the two bytes of one character become two.
    const CString sevenBit("n\xC3\xA9");
    EXPECT_EQ(sevenBit, "n??");
    EXPECT_EQ(sevenBit.GetLength(), 3u);

    // FromUtf8 keeps valid sequences. A stray 0xA9 becomes a c, another stray byte a question
    // mark, and a sequence that is cut off becomes a single question mark, however many bytes it
    // has left.
    struct {
        const char* bytes;
        const char* text;
        uint32_t length;
    } cases[] = {
        {"n\xC3\xA9", "n\xC3\xA9", 2},
        {"\xA9", "c", 1},
        {"\x80", "?", 1},
        {"a\x80z", "a?z", 3},
        {"plain text \xE2\x82", "plain text ?", 12},  // cut off within the last character
        {"\xF0\x9F\x98", "?", 1},
    };
    for (const auto& c : cases) {
        const CString string = CString::FromUtf8(c.bytes);
        EXPECT_EQ(string.GetBytes(), c.text);
        EXPECT_EQ(string.GetLength(), c.length) << c.text;
    }
}

TEST(Strings, PassThroughEveryEncoding)
{
    const CString text = CString::FromUtf8(kManyScripts);
    EXPECT_EQ(text.GetLength(), 11u);
    EXPECT_EQ(text.GetWString(), kManyScriptsWide);
    EXPECT_EQ(CString(kManyScriptsWide), text);
    EXPECT_EQ(CString().AssignStdString(text.ToStdString()), text);
    EXPECT_STREQ(text.GetCString(), kManyScripts);
    CMemoryBlock block;
    // The count is in characters, not bytes, which is what AssignUtf32 takes back.
    const uint64_t count = text.CopyUtf32To(block);
    EXPECT_EQ(count, 11u);
    EXPECT_EQ(CString().AssignUtf32(block.As<char32_t>().data(), 0, count), text);

    constexpr uint32_t kWesternEuropean = 1252;
    const CString german = CString::FromUtf8("Gr\xC3\xBC\xC3\x9F"
                                             "e");
    EXPECT_EQ(german.ToStdString(kWesternEuropean), "Gr\xFC\xDF"
                                                    "e");
    // The first byte says that five bytes follow, so the rest is ignored.
    EXPECT_EQ(CString().AssignPascalString("\x05Gr\xFC\xDF"
                                           "e, no more",
                                           kWesternEuropean),
              german);
    // An empty string still gives a pointer to terminated text, never null.
    EXPECT_STREQ(CString().GetCString(), "");
    EXPECT_STREQ(CString().GetWideCString(), L"");
}

TEST(Strings, AreCutForLengthPrefixedBuffers)
{
    uint8_t buffer[1001] = {};
    // The length byte holds 255 at most. The text is cut there although the buffer has room for
    // more, and false reports the loss.
    EXPECT_FALSE(CString::CreateFromCharRepeated('x', 300).ToPascalUtf8(buffer, 1000));
    EXPECT_EQ(buffer[0], 255);
    EXPECT_EQ(buffer[255], 'x');
    EXPECT_EQ(buffer[256], 0);
    // The capacity doesn't include the length byte: three bytes of text fit into 3.
    EXPECT_TRUE(CString("abc").ToPascalUtf8(buffer, 3));
    EXPECT_EQ(buffer[0], 3);
}

TEST(Strings, TravelThroughStreams)
{
    const CString text = CString::FromUtf8(kManyScripts);
    CMemoryContainer container;
    CString().WriteTo(container);
    // An empty string is its 32-bit byte length alone. Otherwise the character count and the bytes
    // follow.
    EXPECT_EQ(container.GetSize(), 4u);
    text.WriteTo(container);
    container.SetReadPosition(0);
    CString readBack("old");
    readBack.ReadFrom(container);
    EXPECT_TRUE(readBack.IsEmpty());
    readBack.ReadFrom(container);
    EXPECT_EQ(readBack, text);

    // A length from outside that the stream can't keep, and a wrong character count.
    CMemoryContainer damaged;
    damaged.WriteUInt32(0xFFFFFFFF);
    damaged.WriteUInt32(1);
    damaged.SetReadPosition(0);
    EXPECT_THROW(readBack.ReadFrom(damaged), CError);
    // After a failed read the old text is gone too.
    EXPECT_TRUE(readBack.IsEmpty());
    damaged.SetSize(0);
    damaged.WriteUInt32(2);
    damaged.WriteUInt32(900);
    damaged.Write("ab", 2);
    damaged.SetReadPosition(0);
    readBack.ReadFrom(damaged);
    // The count of 900 isn't believed; the characters are counted again from the bytes.
    EXPECT_EQ(readBack.GetLength(), 2u);
}

TEST(Strings, CompareByBytes)
{
    // The order is exactly -1, 0 or 1. A text comes after its own beginning, and "a" comes after
    // "A" because 0x61 is more than 0x41.
    struct {
        const char* a;
        const char* b;
        bool caseSensitive;
        int order;
    } cases[] = {
        {"abc", "ABC", false, 0}, {"abc", "ABC", true, 1}, {"abc", "abcd", true, -1}, {"abd", "abc", true, 1},
        {"", "", true, 0},        {"", "a", true, -1},     {"a", "", true, 1},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CString(c.a).CompareBytes(c.b, c.caseSensitive), c.order) << c.a << " " << c.b;
        EXPECT_EQ(CString(c.a).CompareCString(c.b, c.caseSensitive), c.order) << c.a << " " << c.b;
    }
    // Null counts as an empty text.
    EXPECT_TRUE(CString().EqualsCString(nullptr));
    EXPECT_TRUE(CString("File.TXT").EndsWithCString(".txt", false));
    EXPECT_FALSE(CString("File.TXT").EndsWithCString(".txt", true));
    // An empty prefix never matches here, so callers can't use it as a condition that is always
    // met.
    EXPECT_FALSE(CString("x").StartsWithCString(""));
}

TEST(Strings, CompareAsADictionaryDoes)
{
    const CString plain("Apfel");
    const CString umlaut = CString::FromUtf8("\xC3\x84pfel");
    EXPECT_EQ(CString().Compare(CString()), 0);
    EXPECT_EQ(CString().Compare("a"), -1);
    EXPECT_LT(plain, umlaut);
    EXPECT_LT(umlaut, CString("Birne"));  // by bytes it would come last
    // With both flags off, neither case nor accents make a difference.
    EXPECT_EQ(plain.Compare(umlaut, false, false), 0);
    EXPECT_TRUE(umlaut.StartsWith(CString::FromUtf8("\xC3\xA4P"), false));
    EXPECT_TRUE(umlaut.EndsWith("FEL", false));
    EXPECT_FALSE(umlaut.EndsWith("FEL", true));
}
