/*
 * Moves a place through UTF-8 text by whole characters and changes the character index and the
 * byte offset together. Steps measure the character at the byte offset, reads decode it, and the
 * searches repeat such steps until the text matches or runs out. The string is held by pointer, so
 * it must outlive the place.
 */
#include "foundation/text/string_iterator.h"

#include "foundation/text/utf8.h"

#include <algorithm>

namespace Velmar {

void CStringIterator::Init(const CString& string, uint32_t index)
{
    m_string = &string;
    MoveToStart();
    SetIndex(index);
}

void CStringIterator::InitOffset(const CStringIterator& other, int32_t offset)
{
    *this = other;
    // The addition wraps, so a negative offset moves back: index 5 with offset -2 gives 3.
    SetIndex(other.m_index + static_cast<uint32_t>(offset));
}

std::string_view CStringIterator::GetRest() const
{
    const std::string_view bytes = GetBytes();
    return bytes.substr(std::min<size_t>(m_byteOffset, bytes.size()));
}

void CStringIterator::SetIndex(uint32_t index)
{
    if (index == m_index)
        return;
    if (index == 0)
        return MoveToStart();
    if (index >= GetStringLength())
        return MoveToEnd();
    if (index > m_index) {
        // Just the skipped characters are measured: from 2 to 5, the bytes of three characters are
        // added.
        m_byteOffset += static_cast<uint32_t>(Utf8ByteLength(GetRest(), index - m_index));
        m_index = index;
    }
    while (m_index > index)
        Previous();
}

void CStringIterator::MoveToStart()
{
    m_byteOffset = 0;
    m_index = 0;
}

void CStringIterator::MoveToEnd()
{
    m_byteOffset = static_cast<uint32_t>(GetBytes().size());
    m_index = GetStringLength();
}

void CStringIterator::MoveToLast()
{
    MoveToEnd();
    Previous();
}

void CStringIterator::Next()
{
    if (IsAtEnd())
        return;
    m_byteOffset += static_cast<uint32_t>(Utf8ByteLength(GetRest(), 1));
    ++m_index;
}

void CStringIterator::Previous()
{
    if (IsAtStart())
        return;
    const std::string_view bytes = GetBytes();
    // The string may have become shorter since the last step; the loop must not start past its
    // end.
    m_byteOffset = std::min(m_byteOffset, static_cast<uint32_t>(bytes.size()));
    // Continuation bytes have lead length 0, so this goes back to the byte that begins the
    // character: over C3 A9 the offset goes from 2 to 0.
    while (m_byteOffset > 0 && Utf8LeadLength(&bytes[--m_byteOffset]) == 0) {
    }
    --m_index;
}

char32_t CStringIterator::GetChar() const
{
    const std::string_view rest = GetRest();
    uint32_t length;
    return rest.empty() ? 0 : DecodeUtf8Char(rest, length);
}

char32_t CStringIterator::GetAndNext()
{
    const char32_t codePoint = GetChar();
    Next();
    return codePoint;
}

char32_t CStringIterator::NextAndGet()
{
    Next();
    return GetChar();
}

char32_t CStringIterator::GetAndPrevious()
{
    const char32_t codePoint = GetChar();
    Previous();
    return codePoint;
}

char32_t CStringIterator::PreviousAndGet()
{
    Previous();
    return GetChar();
}

bool CStringIterator::FindChar(char32_t codePoint)
{
    while (NotAtEnd()) {
        if (GetChar() == codePoint)
            return true;
        Next();
    }
    return false;
}

bool CStringIterator::FindString(const CString& other)
{
    const std::string_view wanted = other.GetBytes();
    while (!wanted.empty() && NotAtEnd()) {
        if (GetRest().starts_with(wanted))
            return true;
        Next();
    }
    MoveToEnd();
    return false;
}

bool CStringIterator::FindPrevious(char32_t codePoint)
{
    while (NotAtStart())
        if (PreviousAndGet() == codePoint)
            return true;
    return false;
}

bool CStringIterator::FindPreviousString(const CString& other)
{
    while (other.IsNotEmpty() && NotAtStart()) {
        Previous();
        // The rest runs to the end of the text, so a match may reach past the place where the
        // search began.
        if (GetRest().starts_with(other.GetBytes()))
            return true;
    }
    MoveToStart();
    return false;
}

}  // namespace Velmar
