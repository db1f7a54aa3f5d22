// Editing, searching, cutting and the texts of menus.
#include "foundation/text/string.h"

#include "foundation/base/platform.h"
#include "foundation/text/string_iterator.h"
#include "foundation/text/utf8.h"

#include <algorithm>

namespace Velmar {

namespace {

// Texts that are worked on character by character: labels, file names.
std::u32string CharactersOf(const CString& text)
{
    std::u32string characters(text.GetByteLength(), 0);
    characters.resize(Utf8ToUtf32(text.GetBytes(), characters.data()));
    return characters;
}

template <class MapBuffer>
void MapWide(CString& text, MapBuffer mapBuffer)
{
    std::wstring wide = text.GetWString();
    mapBuffer(wide.data(), static_cast<DWORD>(wide.size()));
    text.AssignWString(wide);
}

void MapAscii(CString& text, char first, char last, int distance)
{
    text.Unshare();
    for (uint32_t i = 0; i < text.GetByteLength(); ++i)
        if (char& byte = text.GetOwnBytes()[i]; byte >= first && byte <= last)
            byte = static_cast<char>(byte + distance);
}

template <class IsBlank>
void Trim(CString& text, bool leading, bool trailing, IsBlank isBlank)
{
    std::string_view rest = text.GetBytes();
    while (leading && !rest.empty() && isBlank(rest.front()))
        rest.remove_prefix(1);
    while (trailing && !rest.empty() && isBlank(rest.back()))
        rest.remove_suffix(1);
    if (rest.size() != text.GetByteLength())
        text.AssignUtf8Bytes(rest.data(), rest.size());
}

// Every next search starts a character behind the match, so matches may overlap.
template <class Find>
uint32_t CountMatches(CStringIterator cursor, Find find)
{
    uint32_t count = 0;
    for (; find(cursor); cursor.Next())
        ++count;
    return count;
}

template <class Find>
uint32_t CountMatchesBefore(CStringIterator cursor, Find find)
{
    uint32_t count = 0;
    while (find(cursor))
        ++count;
    return count;
}

}  // namespace

// -- Editing --

CString& CString::ReplaceChars(const CStringIterator& at, uint32_t count, const CString& other)
{
    const CString inserted = other;  // it may be this string
    const uint32_t index = std::min(at.GetIndex(), GetLength());
    const uint32_t offset = std::min(at.GetByteOffset(), GetByteLength());
    count = std::min(count, GetLength() - index);
    if (count == 0 && inserted.IsEmpty())
        return *this;
    const uint64_t length = uint64_t{GetLength()} - count + inserted.GetLength();
    const size_t replaced = Utf8ByteLength(GetBytes().substr(offset), count);
    ReplaceBytes(offset, static_cast<uint32_t>(replaced), inserted.GetByteLength());
    if (m_data)
        inserted.GetBytes().copy(m_data->bytes + offset, inserted.GetByteLength());
    SetCharacterCount(length);
    return *this;
}

CString& CString::ReplaceCharsWithRepeated(const CStringIterator& at, uint32_t count, char32_t codePoint,
                                           uint32_t repeat)
{
    return ReplaceChars(at, count, CreateFromCharRepeated(codePoint, repeat));
}

CString& CString::Insert(const CStringIterator& at, const CString& other)
{
    return ReplaceChars(at, 0, other);
}

CString& CString::InsertRepeated(const CStringIterator& at, char32_t codePoint, uint32_t count)
{
    return ReplaceCharsWithRepeated(at, 0, codePoint, count);
}

CString& CString::Append(const CString& other)
{
    return IsEmpty() ? Assign(other) : Insert(GetEndPosition(), other);
}

CString& CString::AppendRepeated(char32_t codePoint, uint32_t count)
{
    return InsertRepeated(GetEndPosition(), codePoint, count);
}

CString& CString::Prepend(const CString& other)
{
    return IsEmpty() ? Assign(other) : Insert(GetStartPosition(), other);
}

CString& CString::PrependRepeated(char32_t codePoint, uint32_t count)
{
    return InsertRepeated(GetStartPosition(), codePoint, count);
}

CString& CString::RemoveChars(const CStringIterator& at, uint32_t count)
{
    return ReplaceChars(at, count, CString());
}

char32_t CString::RemoveCharAt(const CStringIterator& at)
{
    const char32_t removed = at.GetChar();
    RemoveChars(at, 1);
    return removed;
}

CString CString::Extract(const CStringIterator& at, uint32_t count)
{
    const CString extracted = Mid(at, count);
    RemoveChars(at, count);
    return extracted;
}

CString& CString::Truncate(uint32_t count)
{
    return RemoveChars(CStringIterator(*this, count), GetLength());
}

CString& CString::ToLower()
{
    MapWide(*this, CharLowerBuffW);
    return *this;
}

CString& CString::ToUpper()
{
    MapWide(*this, CharUpperBuffW);
    return *this;
}

CString& CString::ToLowerAscii()
{
    MapAscii(*this, 'A', 'Z', 'a' - 'A');
    return *this;
}

CString& CString::ToUpperAscii()
{
    MapAscii(*this, 'a', 'z', 'A' - 'a');
    return *this;
}

CString& CString::TrimSpaces(bool leading, bool trailing)
{
    Trim(*this, leading, trailing, [](char byte) { return byte == ' '; });
    return *this;
}

CString& CString::TrimWhitespace(bool leading, bool trailing)
{
    Trim(*this, leading, trailing, [](char byte) { return static_cast<uint8_t>(byte) <= ' '; });
    return *this;
}

CString& CString::RemoveTrailingNul()
{
    return GetBytes().ends_with('\0') ? Truncate(GetLength() - 1) : *this;
}

CString& CString::TrimTrailingNuls()
{
    Trim(*this, false, true, [](char byte) { return byte == '\0'; });
    return *this;
}

CString& CString::AppendNulIfMissing()
{
    return GetBytes().ends_with('\0') ? *this : AppendRepeated(0);
}

CString& CString::MapChars(const char32_t* from, const char32_t* to, size_t count)
{
    std::u32string characters = CharactersOf(*this);
    bool isChanged = false;
    for (char32_t& character : characters) {
        const char32_t* found = std::find(from, from + count, character);
        if (found == from + count)
            continue;
        if (const char32_t replacement = to[found - from])
            character = replacement;
        isChanged = true;
    }
    return isChanged ? AssignUtf32(characters.data(), 0, characters.size()) : *this;
}

CString& CString::MakeValidFileName()
{
    static constexpr std::u32string_view kForbidden = U"/\\:*?\"<>|";
    static constexpr std::u32string_view kInstead = U"__---'()_";
    static_assert(kForbidden.size() == kInstead.size());
    return MapChars(kForbidden.data(), kInstead.data(), kForbidden.size());
}

// -- Parts --

CStringIterator CString::GetStartPosition() const
{
    return CStringIterator(*this);
}

CStringIterator CString::GetEndPosition() const
{
    CStringIterator end(*this);
    end.MoveToEnd();
    return end;
}

CStringIterator CString::GetLastPosition() const
{
    CStringIterator last(*this);
    last.MoveToLast();
    return last;
}

CString& CString::Substring(const CString& source, const CStringIterator& from, const CStringIterator& to)
{
    const uint32_t start = from.GetByteOffset();
    const uint32_t end = std::min(to.GetByteOffset(), source.GetByteLength());
    return AssignUtf8BytesAt(source.GetBytes().data(), start, end > start ? end - start : 0);
}

CString CString::GetSubstring(const CStringIterator& from, const CStringIterator& to) const
{
    return CString().Substring(*this, from, to);
}

CString CString::Head(const CStringIterator& to) const
{
    return GetSubstring(GetStartPosition(), to);
}

CString CString::Tail(const CStringIterator& from) const
{
    return GetSubstring(from, GetEndPosition());
}

CString CString::Mid(const CStringIterator& from, uint32_t count) const
{
    CStringIterator to = from;
    to.SetIndex(count < GetLength() - from.GetIndex() ? from.GetIndex() + count : GetLength());
    return GetSubstring(from, to);
}

CString& CString::AssignFromCount(const CStringIterator& from, uint32_t count)
{
    return Assign(CreateFromCount(from, count));
}

CString CString::CreateFromRange(const CStringIterator& from, const CStringIterator& to)
{
    return from.GetString() ? from.GetString()->GetSubstring(from, to) : CString();
}

CString CString::CreateFromCount(const CStringIterator& from, uint32_t count)
{
    return from.GetString() ? from.GetString()->Mid(from, count) : CString();
}

CString CString::CreateFromIndexCount(const CString& source, uint32_t index, uint32_t count)
{
    return source.Mid(CStringIterator(source, index), count);
}

void CString::Split(std::vector<CString>& pieces, char32_t delimiter) const
{
    const CString text = *this;  // which may be one of the list
    const CString separator = CreateFromChar(delimiter);
    std::string_view rest = text.GetBytes();
    for (size_t end; (end = rest.find(separator.GetBytes())) != rest.npos;) {
        pieces.push_back(FromUtf8(rest.substr(0, end)));
        rest.remove_prefix(end + separator.GetByteLength());
    }
    if (!rest.empty())
        pieces.push_back(FromUtf8(rest));
}

CString CString::Join(const std::vector<CString>& pieces, char32_t separator)
{
    const CString between = CreateFromChar(separator);
    std::string joined;
    for (const CString& piece : pieces) {
        if (&piece != &pieces.front())
            joined += between.GetBytes();
        joined += piece.GetBytes();
    }
    return FromUtf8(joined);
}

// -- Searching --

bool CString::Contains(const CString& other, bool caseSensitive) const
{
    if (other.IsEmpty())
        return false;
    for (CStringIterator at(*this); at.GetIndex() + uint64_t{other.GetLength()} <= GetLength(); at.Next())
        if (Mid(at, other.GetLength()).Compare(other, caseSensitive) == 0)
            return true;
    return false;
}

uint32_t CString::CountOccurrencesFrom(const CStringIterator& from, const CString& other) const
{
    return CountMatches(from, [&](CStringIterator& cursor) { return cursor.FindString(other); });
}

uint32_t CString::CountOccurrences(const CString& other) const
{
    return CountOccurrencesFrom(GetStartPosition(), other);
}

uint32_t CString::CountOccurrencesBefore(const CStringIterator& before, const CString& other) const
{
    return CountMatchesBefore(before,
                              [&](CStringIterator& cursor) { return cursor.FindPreviousString(other); });
}

uint32_t CString::CountCharFrom(const CStringIterator& from, char32_t codePoint) const
{
    return CountMatches(from, [=](CStringIterator& cursor) { return cursor.FindChar(codePoint); });
}

uint32_t CString::CountChar(char32_t codePoint) const
{
    return CountCharFrom(GetStartPosition(), codePoint);
}

uint32_t CString::CountCharBefore(const CStringIterator& before, char32_t codePoint) const
{
    return CountMatchesBefore(before,
                              [=](CStringIterator& cursor) { return cursor.FindPrevious(codePoint); });
}

bool CString::ReplaceNext(CStringIterator& cursor, const CString& from, const CString& to)
{
    const uint32_t removed = from.GetLength();
    const uint32_t inserted = to.GetLength();
    if (!cursor.FindString(from))
        return false;
    ReplaceChars(cursor, removed, to);
    cursor.Advance(inserted);
    return true;
}

uint32_t CString::ReplaceAllInPlace(const CString& from, const CString& to)
{
    const std::string_view wanted = from.GetBytes();
    if (wanted.empty())
        return 0;
    std::string replaced;
    std::string_view rest = GetBytes();
    uint32_t count = 0;
    for (size_t found; (found = rest.find(wanted)) != rest.npos; ++count) {
        replaced.append(rest.substr(0, found)).append(to.GetBytes());
        rest.remove_prefix(found + wanted.size());
    }
    if (count != 0)
        Assign(FromUtf8(replaced.append(rest)));
    return count;
}

CString CString::ReplaceAll(const CString& from, const CString& to) const
{
    CString replaced = *this;
    replaced.ReplaceAllInPlace(from, to);
    return replaced;
}

// -- Texts of menus and buttons --

char32_t CString::GetMnemonic() const
{
    const std::u32string label = CharactersOf(*this);
    for (size_t i = 0; i + 1 < label.size(); ++i) {
        if (label[i] != '&')
            continue;
        if (label[++i] != '&')
            return label[i];
    }
    return 0;
}

CString& CString::EscapeAmpersands()
{
    ReplaceAllInPlace("&", "&&");
    return *this;
}

CString& CString::StripMnemonic()
{
    std::u32string label = CharactersOf(*this);
    for (size_t i = 0; (i = label.find('&', i)) != label.npos && i + 1 < label.size(); ++i) {
        label.erase(i, 1);
        if (label[i] == '&')
            continue;
        // A text without Latin letters carries its mnemonic behind it: "(&F)".
        if (i > 0 && i + 1 < label.size() && label[i - 1] == '(' && label[i + 1] == ')')
            label.erase(i - 1, 3);
        break;
    }
    return AssignUtf32(label.data(), 0, label.size());
}

CString& CString::RemoveTrailingEllipsis()
{
    if (GetBytes().ends_with("\xE2\x80\xA6"))
        return Truncate(GetLength() - 1);
    return GetBytes().ends_with("...") ? Truncate(GetLength() - 3) : *this;
}

CString& CString::ConvertLineEnds()
{
    ReplaceAllInPlace("\r", "\r\n");
    return *this;
}

}  // namespace Velmar
