#pragma once
// A place in a string, between its start and its end. It keeps the character index and the byte offset
// together, so nothing is counted from the start again. It reads the string as that is now: after a change,
// only places before the changed part still hold.

#include "foundation/text/string.h"

namespace Velmar {

class CStringIterator {
public:
    CStringIterator() = default;  // in no string; its only place is 0
    explicit CStringIterator(const CString& string, uint32_t index = 0) { Init(string, index); }
    CStringIterator(const CStringIterator& other, int32_t offset) { InitOffset(other, offset); }

    void Init(const CString& string, uint32_t index);
    void InitOffset(const CStringIterator& other, int32_t offset);

    const CString* GetString() const { return m_string; }
    uint32_t GetByteOffset() const { return m_byteOffset; }
    uint32_t GetIndex() const { return m_index; }
    uint32_t GetStringLength() const { return m_string ? m_string->GetLength() : 0; }

    void SetIndex(uint32_t index);  // the end at most
    void Advance(uint32_t count) { SetIndex(m_index + count); }
    void MoveToStart();
    void MoveToEnd();
    void MoveToLast();  // onto the last character
    void Next();
    void Previous();

    char32_t GetChar() const;  // 0 at the end
    char32_t GetAndNext();
    char32_t NextAndGet();
    char32_t GetAndPrevious();
    char32_t PreviousAndGet();

    bool IsAtStart() const { return m_index == 0; }
    bool NotAtStart() const { return !IsAtStart(); }
    bool IsAtEnd() const { return m_index >= GetStringLength(); }
    bool NotAtEnd() const { return !IsAtEnd(); }
    // On the first or last character; an empty string has none.
    bool IsAtFirst() const { return m_index == 0 && GetStringLength() != 0; }
    bool NotAtFirst() const { return !IsAtFirst(); }
    bool IsAtLast() const { return GetStringLength() != 0 && m_index == GetStringLength() - 1; }
    bool NotAtLast() const { return !IsAtLast(); }

    // Search forward from here, or backward from the character before. They stop where the match begins, or
    // at the end or the start of the text. An empty string is nowhere.
    bool FindChar(char32_t codePoint);
    bool FindString(const CString& other);
    bool FindPrevious(char32_t codePoint);
    bool FindPreviousString(const CString& other);

private:
    std::string_view GetBytes() const { return m_string ? m_string->GetBytes() : std::string_view(); }
    std::string_view GetRest() const;

    const CString* m_string = nullptr;
    uint32_t m_byteOffset = 0;
    uint32_t m_index = 0;
};

}  // namespace Velmar
