#include "foundation/files/file_types.h"

#include "foundation/text/string_iterator.h"

#include <algorithm>

namespace Velmar {

namespace {

// Codes of three characters: their first byte is 0.
constexpr FourCharCode kAnyCreator = "\0???"_4cc;
constexpr FourCharCode kNoCreator = "\0***"_4cc;

std::vector<FourCharCode> ListOf(FourCharCode code)
{
    return code != 0 ? std::vector{code} : std::vector<FourCharCode>();
}

FourCharCode FirstOf(const std::vector<FourCharCode>& codes, FourCharCode none)
{
    return codes.empty() ? none : codes.front();
}

// Upper case; blanks and what is no ASCII become 0.
constexpr FourCharCode FoldExtension(FourCharCode code)
{
    FourCharCode folded = 0;
    for (int shift = 24; shift >= 0; shift -= 8) {
        uint32_t character = code >> shift & 0xFF;
        if (character <= ' ' || character > '~')
            character = 0;
        else if (character >= 'a' && character <= 'z')
            character -= 'a' - 'A';
        folded |= character << shift;
    }
    return folded;
}

}  // namespace

CFileTypeList::CFileTypeList()
    : m_record(std::make_shared<Record>())
{
}

CFileTypeList::CFileTypeList(FourCharCode type, FourCharCode creator, FourCharCode extension)
    : CFileTypeList(CString(), type, creator, extension)
{
}

CFileTypeList::CFileTypeList(const CString& description, FourCharCode type, FourCharCode creator,
                             FourCharCode extension)
    : m_record(std::make_shared<Record>(description, ListOf(type), ListOf(creator), ListOf(extension)))
{
}

void CFileTypeList::Unshare()
{
    m_record = std::make_shared<Record>(*m_record);
}

FourCharCode CFileTypeList::GetFirstType() const
{
    return FirstOf(GetTypes(), "????"_4cc);
}

FourCharCode CFileTypeList::GetFirstCreator() const
{
    return FirstOf(GetCreators(), kNoCreator);
}

FourCharCode CFileTypeList::GetFirstExtension() const
{
    return FirstOf(GetExtensions(), 0);
}

bool CFileTypeList::MatchesType(FourCharCode type) const
{
    return std::ranges::any_of(GetTypes(), [=](FourCharCode known) {
        return known != 0 && (known == kAnyFileType || known == type);
    });
}

bool CFileTypeList::MatchesCreator(FourCharCode creator) const
{
    return GetCreators().empty() || std::ranges::any_of(GetCreators(), [=](FourCharCode known) {
               return known == 0 || known == kAnyCreator || known == creator;
           });
}

bool CFileTypeList::MatchesExtension(FourCharCode extension) const
{
    return extension != 0 && std::ranges::any_of(GetExtensions(), [=](FourCharCode known) {
               return FoldExtension(known) == FoldExtension(extension);
           });
}

bool CFileTypeList::Matches(FourCharCode type, FourCharCode creator, FourCharCode extension) const
{
    return MatchesExtension(extension) || (MatchesType(type) && MatchesCreator(creator));
}

CString CodeToText(FourCharCode code)
{
    CString text;
    for (int shift = 24; shift >= 0; shift -= 8) {
        const char32_t character = code >> shift & 0xFF;
        if (character <= ' ')
            break;
        text.AppendRepeated(character);
    }
    return text;
}

FourCharCode TextToCode(CString text, bool upperCase)
{
    if (upperCase)
        text.ToUpper();
    CStringIterator character(text);
    FourCharCode code = 0;
    for (int i = 0; i < 4; ++i) {
        const char32_t next = character.IsAtEnd() ? U' ' : character.GetAndNext();
        code = code << 8 | (next <= 0xFF ? next : U' ');
    }
    return code;
}

}  // namespace Velmar
