/*
 * Checks the conversions between numbers and text, the choice of an interface locale, and the
 * UTF-8 routines below the string class. The functions with Raw in their names write and read a
 * decimal point, while the others use the user's separator. The UTF-8 tests go in both directions,
 * so that what the encoder writes is also what the decoder must accept.
 */
#include "foundation/text/locale.h"

#include "foundation/text/string_iterator.h"
#include "foundation/text/utf8.h"
#include "tests/foundation/text/print_string.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

using namespace Velmar;

TEST(NumberTexts, RoundHalvesAwayFromZero)
{
    // 2.5 is an exact half and goes up to 3, but the double nearest to 1.005 lies just below it,
    // so 1.00 is right. With fixed set, zeros fill up the decimals; without it they are dropped,
    // and very large or small values get an exponent.
    struct {
        double value;
        int decimals;
        bool fixed;
        const char* text;
    } cases[] = {
        {2.5, 0, true, "3"},          {-2.5, 0, true, "-3"},          {1.005, 2, true, "1.00"},
        {0.1, 3, true, "0.100"},      {0.1, 3, false, "0.1"},         {1.0 / 3, 2, false, "0.33"},
        {1e300, 10, false, "1e+300"}, {1234567, 0, false, "1234567"}, {0.000012, 6, false, "1.2e-05"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CString::FromDoubleRaw(c.value, c.decimals, c.fixed), c.text);
    EXPECT_EQ(CString::FromDoubleGRaw(1.0 / 3), "0.3333333333333");
    EXPECT_EQ(CString::FromInteger(-12), "-12");
    EXPECT_EQ(CString::FromUInt64(~uint64_t{0}), "18446744073709551615");
}

TEST(NumberTexts, AreRead)
{
    // Reading skips leading white space, takes one sign and stops at the first character that
    // doesn't fit. Without a number the result is 0, and the word inf is no number. Too large an
    // exponent gives infinity.
    struct {
        const char* text;
        double value;
    } cases[] = {
        {" \t+1.5e2 and more", 150}, {"-.5", -0.5},         {"", 0},       {"x1", 0},  {"inf", 0},
        {"1e999", INFINITY},         {"-1e999", -INFINITY}, {"1E-999", 0}, {"+-1", 0}, {"7.", 7},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CString(c.text).ToDoubleRaw(), c.value) << c.text;
    EXPECT_EQ(CString("-12").ToInteger(), -12);
    // The a takes a place but adds nothing: 12 * 10 + 0 = 120.
    EXPECT_EQ(CString("12a").ToInteger(), 120);
    EXPECT_EQ(CString("-").ToInteger(), 0);
    EXPECT_EQ(CString("+5").ToUnsigned(), 5u);
    // 4294967297 is 2^32 + 1, and only the low 32 bits are kept.
    EXPECT_EQ(CString("4294967297").ToInteger(), 1);
    // The lowest value has no positive counterpart in 64 signed bits.
    EXPECT_EQ(CString("-9223372036854775808").ToInt64(), std::numeric_limits<int64_t>::min());
}

TEST(NumberTexts, CarryTheUsersSeparator)
{
    // The expected comma needs a user setting with a decimal comma, which the test body doesn't
    // make.
    const CString text = CString::FromDoubleG(1234.5);
    EXPECT_EQ(text, "1234,5");
    EXPECT_EQ(text.ToDouble(), 1234.5);
    // Full-width digits count as digits.
    EXPECT_EQ(CString(L"\uFF11,\uFF15").ToDouble(), 1.5);
    EXPECT_EQ(CString(text).NormalizeDecimalPoint(), "1234.5");
}

TEST(Languages, HaveAnInterfaceLocale)
{
    EXPECT_STREQ(FindInterfaceLocale(0x0407), "de_DE");
    EXPECT_STREQ(FindInterfaceLocale(0x0C0A), "es_ES");
    EXPECT_STREQ(FindInterfaceLocale(0x1004), "zh_TW");
    // An identifier without a locale in the list gets en_US, not null.
    EXPECT_STREQ(FindInterfaceLocale(0x0436), "en_US");
    EXPECT_STREQ(FindInterfaceLocale(0x0481), "en_US");
}

TEST(Utf8, EncodesAndDecodesEveryLength)
{
    // The encoding goes beyond Unicode, up to six bytes for 0x7FFFFFFE. Only 0x7FFFFFFF is
    // replaced, by U+FFFD in three bytes.
    struct {
        char32_t codePoint;
        const char* bytes;
        char32_t decoded;
    } cases[] = {
        {0x7F, "\x7F", 0x7F},
        {0x20AC, "\xE2\x82\xAC", 0x20AC},
        {0x110000, "\xF4\x90\x80\x80", 0x110000},
        {0x3FFFFFF, "\xFB\xBF\xBF\xBF\xBF", 0x3FFFFFF},
        {0x7FFFFFFE, "\xFD\xBF\xBF\xBF\xBF\xBE", 0x7FFFFFFE},
        {0x7FFFFFFF, "\xEF\xBF\xBD", 0xFFFD},
    };
    for (const auto& c : cases) {
        char bytes[6];
        const uint32_t length = EncodeUtf8Char(c.codePoint, bytes);
        EXPECT_EQ(std::string_view(bytes, length), c.bytes);
        uint32_t decodedLength;
        EXPECT_EQ(DecodeUtf8Char(c.bytes, decodedLength), c.decoded);
        EXPECT_EQ(decodedLength, length);
    }
}

TEST(Utf8, MeetsUtf16)
{
    // A pair of surrogates is one character of four bytes. A lone one, or two in the wrong order,
    // becomes three bytes each and survives the way back.
    struct {
        std::wstring units;
        const char* bytes;
        size_t characters;
    } cases[] = {
        {L"\xD834\xDD1E", "\xF0\x9D\x84\x9E", 1},
        {L"\xD834", "\xED\xA0\xB4", 1},
        {L"plain text\xDD1E\xD834", "plain text\xED\xB4\x9E\xED\xA0\xB4", 12},
    };
    for (const auto& c : cases) {
        char bytes[64];
        // Goes in as the number of units and comes out as the number of characters.
        size_t count = c.units.size();
        const size_t length = Utf16ToUtf8(c.units.data(), bytes, count);
        EXPECT_EQ(std::string_view(bytes, length), c.bytes);
        EXPECT_EQ(count, c.characters);
        EXPECT_EQ(Utf8LengthOfUtf16(c.units.data(), c.units.size()), length);
        wchar_t units[64];
        EXPECT_EQ(std::wstring(units, Utf8ToUtf16(c.bytes, units)), c.units);
    }
    wchar_t beyond[4];
    EXPECT_EQ(Utf8ToUtf16("\xF4\x90\x80\x80", beyond), 1u);
    // UTF-16 has no units for 0x110000, so one replacement character stands in.
    EXPECT_EQ(beyond[0], 0xFFFD);
}

TEST(Utf8, CountsUpToTheFirstFaultUnlessItRepairs)
{
    char bytes[] = "ab\xA9"
                   "cd\x80"
                   "ef";
    // 0xA9 becomes a c even without repair. Counting then stops at 0x80, after five characters.
    EXPECT_EQ(CountUtf8Chars(bytes, 8, false, '!'), 5u);
    EXPECT_STREQ(bytes, "abccd\x80"
                        "ef");
    // Works on the bytes as the first call left them, and now 0x80 takes the given character.
    EXPECT_EQ(CountUtf8Chars(bytes, 8, true, '!'), 8u);
    EXPECT_STREQ(bytes, "abccd!ef");
}
