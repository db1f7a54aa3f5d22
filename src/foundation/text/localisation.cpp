/*
 * Turns localization keys into text, expands the escapes in their default texts and puts arguments
 * in place of numbered placeholders. A key is looked up in the string table, then offered to the
 * application object, and last replaced by the default after its equals sign; what the last two
 * give goes into the table. Placeholders such as ^0 pass through the expansion unchanged, because
 * no digit is an escape letter, so arguments can be put in after localizing.
 */
#include "foundation/text/string.h"

#include "foundation/run/process.h"
#include "foundation/text/string_iterator.h"
#include "foundation/text/string_table.h"
#include "foundation/text/utf8.h"

#include <algorithm>
#include <iterator>

namespace Velmar {

namespace {

struct Escape {
    char letter;
    std::u32string_view text;
};

// The letter's case counts: ^N gives a carriage return and a line feed, ^n the line feed alone.
constexpr Escape kCaretEscapes[] = {
    {'!', U"\u00AC"}, {'"', U"\""},      {'#', U"\u2318"}, {'*', U"*"},       {'A', U"'"},
    {'B', U"\u2022"}, {'C', U"\u00A9"},  {'D', U"\u00B0"}, {'E', U"\u00EA"},  {'F', U"/"},
    {'I', U"\u2206"}, {'L', U"\\"},      {'N', U"\r\n"},   {'O', U"Control"}, {'P', U"Alt"},
    {'Q', U"?"},      {'R', U"\u00AE"},  {'S', U"\u2211"}, {'T', U"\u2122"},  {'U', U"\""},
    {'V', U"|"},      {'[', U"\u201C"},  {']', U"\u201D"}, {'{', U"\u2018"},  {'}', U"\u2019"},
    {'^', U"^"},      {'`', U"`"},       {'b', U"\b"},     {'e', U"\u00E9"},  {'l', U"\\"},
    {'n', U"\n"},     {'o', U"control"}, {'p', U"alt"},    {'r', U"\r"},      {'t', U"\t"},
};

constexpr Escape kBackslashEscapes[] = {
    {'"', U"\""}, {'\\', U"\\"}, {'n', U"\n"}, {'r', U"\r"}, {'t', U"\t"},
};

void AppendCodePoint(std::string& text, char32_t codePoint)
{
    char bytes[6];
    text.append(bytes, EncodeUtf8Char(codePoint, bytes));
}

// A digit's index is its value; whatever is no hexadecimal digit counts as 0.
uint32_t HexadecimalDigit(char32_t character)
{
    static constexpr std::u32string_view kDigits = U"0123456789abcdef";
    const size_t digit =
        kDigits.find(character >= 'A' && character <= 'F' ? character + ('a' - 'A') : character);
    return digit == kDigits.npos ? 0 : static_cast<uint32_t>(digit);
}

// The code point that four hexadecimal digits name. Where the text ends before them, one 0 stands for the
// rest.
char32_t TakeCodePoint(std::string_view& text)
{
    char32_t codePoint = 0;
    for (int i = 0; i < 4; ++i) {
        if (text.empty())
            return codePoint << 4;
        uint32_t length;
        codePoint = codePoint << 4 | HexadecimalDigit(DecodeUtf8Char(text, length));
        text.remove_prefix(std::max(length, 1u));
    }
    return codePoint;
}

CString PlaceholderOf(uint32_t index)
{
    return "^" + CString::FromUInt64(index);
}

}  // namespace

CString& CString::Localize()
{
    if (!IsLocalizationKey())
        return *this;
    // This second handle keeps the buffer alive for the views below while this text is
    // overwritten.
    const CString whole = *this;
    // From $$$/Velmar/Language=<default> the key is /Velmar/Language and the default text
    // <default>. Without an equals sign the key takes everything and the default is empty.
    const std::string_view text = whole.GetBytes().substr(3);
    const size_t equals = std::min(text.find('='), text.size());
    const std::string_view key = text.substr(0, equals);
    if (key.empty())
        return Assign(CString());
    if (CStringTable::Instance()->Lookup(key, *this))
        return *this;

    CProcess* process = CProcess::Current();
    if (!process || !process->LocalizeString(*this)) {
        const std::string_view defaultText = text.substr(std::min(equals + 1, text.size()));
        AssignUtf8Bytes(defaultText.data(), defaultText.size()).ExpandEscapes();
    }
    CStringTable::Instance()->Insert(key, *this, false);
    return *this;
}

CString& CString::ExpandEscapes()
{
    // The view points into this text's own buffer, so the result is gathered apart and assigned at
    // the end.
    std::string_view rest = GetBytes();
    std::string expanded;
    // A mark that is the last byte has no letter after it and stays as it is.
    for (size_t mark; (mark = rest.find_first_of("^\\")) != rest.npos && mark + 1 < rest.size();) {
        expanded += rest.substr(0, mark);
        const bool isCaret = rest[mark] == '^';
        const char letter = rest[mark + 1];
        const std::string_view unchanged = rest.substr(mark, 2);
        rest.remove_prefix(mark + 2);
        if (isCaret && letter == '+') {
            // ^+0041 gives A; a code point of 0 adds nothing.
            if (const char32_t codePoint = TakeCodePoint(rest))
                AppendCodePoint(expanded, codePoint);
            continue;
        }
        const Escape* end = isCaret ? std::end(kCaretEscapes) : std::end(kBackslashEscapes);
        const Escape* escape =
            std::find_if(isCaret ? kCaretEscapes : kBackslashEscapes, end,
                         [=](const Escape& candidate) { return candidate.letter == letter; });
        if (escape == end)
            expanded += unchanged;
        else
            std::ranges::for_each(escape->text,
                                  [&](char32_t character) { AppendCodePoint(expanded, character); });
    }
    // An equal size means that no escape was met, and the buffer is left as it was.
    if (rest.size() != GetByteLength())
        Assign(FromUtf8(expanded.append(rest)));
    return *this;
}

CString& CString::ReplaceArgument(uint32_t index, const CString& argument)
{
    const CString placeholder = PlaceholderOf(index);
    CString text = argument;
    // An argument may itself be a key; a copy is localized, so the caller's keeps its text.
    text.Localize();
    CStringIterator start = GetStartPosition();
    ReplaceNext(start, placeholder, text);
    return *this;
}

bool CString::HasArgument(uint32_t index) const
{
    return GetStartPosition().FindString(PlaceholderOf(index));
}

}  // namespace Velmar
