#pragma once
// The framework's text. A value is one pointer to a shared buffer of UTF-8, so copies are cheap and every
// change makes the buffer its own first; null is the empty string. Lengths, counts and indexes are in
// characters where the name doesn't say bytes. Places in a text are CStringIterator cursors
// (text/string_iterator.h).
//
// A value belongs to one thread at a time, but values on different threads may share a buffer. Only the Get
// operations that answer a pointer are for the interface thread alone: they use one buffer for all strings,
// so the pointer holds until the next such call.

#include <atomic>
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Velmar {

class CBlock;
class CStream;
class CStringIterator;
struct CPathParts;

constexpr uint32_t kUtf8CodePage = 65001;

// The buffer that strings share.
class CStrData {
public:
    CStrData() = default;  // belongs to nobody yet
    CStrData(const CStrData& other);
    ~CStrData();
    CStrData& operator=(const CStrData&) = delete;

    void Assign(const CStrData& other);
    void SetLength(uint64_t length);  // in bytes; keeps the contents
    // Moves what follows a range to where it belongs when the range gets a new length.
    void MoveTail(uint32_t offset, uint32_t oldLength, uint32_t newLength);

    std::string_view GetBytes() const { return {bytes, byteLength}; }
    friend bool operator==(const CStrData& data, std::string_view range) { return data.GetBytes() == range; }

    static void* operator new(size_t size);
    static void operator delete(void* memory);

    char* bytes = nullptr;
    uint32_t byteLength = 0;
    uint32_t characterCount = 0;
    std::atomic<uint32_t> referenceCount = 0;
};

class CString {
public:
    CString() noexcept = default;
    CString(const CString& other) noexcept;
    CString(CString&& other) noexcept;
    CString(const char* ascii);    // 7-bit text, as in the code; every other byte becomes "?"
    CString(const wchar_t* text);  // UTF-16, zero-terminated
    CString(const std::wstring& text);
    ~CString()
    {
        if (m_data)
            Release();
    }

    CString& operator=(const CString& other) noexcept { return Assign(other); }
    CString& operator=(CString&& other) noexcept;

    CString& Assign(const CString& other) noexcept;
    CString& AssignUnshared(const CString& other);
    CString CopyUnshared() const;
    void Release() noexcept;
    void Empty() noexcept { Release(); }

    // For who writes the bytes himself, as whole characters, and then their count. GetOwnBytes is valid after
    // SetByteLength, SetByteLengthKeep, ReplaceBytes or Unshare, until anything else is done with the string.
    void Unshare();
    void SetByteLength(uint64_t length);  // the contents are undefined then
    void SetByteLengthKeep(uint64_t length);
    // Opens a gap of the new length in the place of a range.
    void ReplaceBytes(uint32_t offset, uint32_t oldLength, uint32_t newLength);
    char* GetOwnBytes() { return m_data->bytes; }
    void SetCharacterCount(uint64_t count);
    // Gives up the buffer if others hold it, too, and answers it; else null.
    const CStrData* DropSharedReference() noexcept;

    // -- New strings --

    static CString FromUtf8(std::string_view utf8)
    {
        return CString().AssignUtf8Bytes(utf8.data(), utf8.size());
    }
    static CString CreateFromBytes(const void* ascii, size_t count);
    static CString CreateFromBytesAt(const void* ascii, size_t offset, size_t count);
    static CString CreateFromWideCString(const wchar_t* text) { return CString(text); }
    static CString CreateFromWideChars(const wchar_t* units, size_t count);
    static CString CreateFromWideCharsAt(const wchar_t* units, size_t offset, size_t count);
    static CString CreateFromChar(char32_t codePoint) { return CreateFromCharRepeated(codePoint, 1); }
    static CString CreateFromCharRepeated(char32_t codePoint, size_t count);
    static CString CreateFromRange(const CStringIterator& from, const CStringIterator& to);
    static CString CreateFromCount(const CStringIterator& from, uint32_t count);
    static CString CreateFromIndexCount(const CString& source, uint32_t index, uint32_t count);
    static CString Concat(const CString& first, const CString& second);

    // -- From other encodings --

    CString& AssignCString(const char* ascii);
    CString& AssignAsciiBytes(const void* ascii, size_t count) { return AssignAsciiBytesAt(ascii, 0, count); }
    CString& AssignAsciiBytesAt(const void* ascii, size_t offset, size_t count);

    // A byte that can't begin a character becomes "?", and so does a last character that is cut off.
    CString& AssignUtf8CString(const char* utf8);
    CString& AssignUtf8Bytes(const void* utf8, size_t count) { return AssignUtf8BytesAt(utf8, 0, count); }
    CString& AssignUtf8BytesAt(const void* utf8, size_t offset, size_t count);

    CString& AssignWideCString(const wchar_t* text);
    CString& AssignWideChars(const wchar_t* units, size_t count);
    CString& AssignWString(const std::wstring& text) { return AssignWideChars(text.data(), text.size()); }
    CString& AssignUtf16(const wchar_t* units, size_t offset, size_t count);
    CString& AssignUtf16Block(const CBlock& units, size_t offset, size_t count);
    CString& SetFromUtf16Block(const CBlock& units, size_t offset, size_t count);
    CString& AssignUtf16BlockAll(const CBlock& units);
    CString& AssignUtf32(const char32_t* codePoints, size_t offset, size_t count);

    CString& AssignMultiByte(const void* bytes, size_t offset, size_t count, uint32_t codePage);
    CString& AssignMultiByteChars(const void* bytes, size_t count, uint32_t codePage);
    CString& AssignMultiByteCString(const char* text, uint32_t codePage);
    CString& AssignMultiByteBlock(const CBlock& bytes, uint32_t codePage);
    CString& AssignStdString(const std::string& text, uint32_t codePage = kUtf8CodePage);
    CString& AssignPascalString(const void* text, uint32_t codePage);  // its first byte is its length

    CString& AssignRepeated(char32_t codePoint, size_t count);
    CString& AssignFromCount(const CStringIterator& from, uint32_t count);

    // -- Into other encodings: into a block or a string of the caller's, or for a call of the system --

    // The UTF-8 bytes themselves, not terminated, until the string changes.
    std::string_view GetBytes() const { return m_data ? m_data->GetBytes() : std::string_view(); }

    uint64_t CopyBytesTo(CBlock& block) const;
    const char* CopyCString(CBlock& block) const;
    const char* GetCString() const;

    uint64_t ToMultiByte(CBlock& block, uint32_t codePage) const;
    const char* ToMultiByteCString(CBlock& block, uint32_t codePage) const;
    const char* GetMultiByteCString(uint32_t codePage) const;
    std::string ToStdString(uint32_t codePage = kUtf8CodePage) const;
    size_t CopyToStdString(std::string& text, uint32_t codePage = kUtf8CodePage) const;

    uint64_t CopyUtf16To(CBlock& block) const;  // answers units
    const wchar_t* ToUtf16CString(CBlock& block) const;
    const wchar_t* GetWideCString() const;
    std::wstring GetWString() const;
    size_t ToWString(std::wstring& text) const;

    uint64_t CopyUtf32To(CBlock& block) const;
    const char32_t* ToUtf32CString(CBlock& block) const;
    const char32_t* GetUtf32CString() const;

    // A length byte and at most so many others, or 255: the capacity doesn't include the length byte. False
    // when the text was cut, be it within a character.
    bool ToPascalUtf8(void* buffer, size_t capacity) const
    {
        return ToPascalString(buffer, capacity, kUtf8CodePage);
    }
    bool ToPascalString(void* buffer, size_t capacity, uint32_t codePage) const;

    void WriteTo(CStream& stream) const;
    void ReadFrom(CStream& stream);  // a failure leaves the string empty

    // -- Questions --

    uint32_t GetLength() const { return m_data ? m_data->characterCount : 0; }
    uint32_t GetByteLength() const { return m_data ? m_data->byteLength : 0; }
    bool IsEmpty() const { return !m_data; }
    bool IsNotEmpty() const { return m_data; }
    bool IsBlank() const;  // nothing but spaces
    bool IsLocalizationKey() const { return GetBytes().starts_with("$$$"); }
    uint32_t Hash() const;

    bool Equals(const CString& other) const;
    bool EqualsBytes(const CString& other) const;  // up to the first zero byte
    bool EqualsCString(const char* utf8) const;

    // These answer -1, 0 or 1. Without case, the byte-wise ones take only A to Z for a to z.
    int CompareBytes(const CString& other, bool caseSensitive = true) const;
    int CompareCString(const char* utf8, bool caseSensitive = true) const;
    // In the order of a dictionary: of no language in particular, or the system's.
    int Compare(const CString& other, bool caseSensitive = true, bool diacriticsSignificant = true,
                bool systemLocale = false) const;

    bool StartsWith(const CString& other, bool caseSensitive = true) const;
    bool EndsWith(const CString& other, bool caseSensitive = true) const;
    bool StartsWithBytes(const CString& other, bool caseSensitive = true) const;
    bool StartsWithCString(const char* utf8, bool caseSensitive = true) const;
    bool EndsWithCString(const char* utf8, bool caseSensitive = true) const;

    // Two texts that no order tells apart may still differ.
    friend bool operator==(const CString& a, const CString& b) { return a.Equals(b); }
    friend bool operator==(const CString& a, const char* utf8) { return a.EqualsCString(utf8); }
    friend std::weak_ordering operator<=>(const CString& a, const CString& b) { return a.Compare(b) <=> 0; }

    // -- Changing --

    CString& ToLower();
    CString& ToUpper();
    CString& ToLowerAscii();
    CString& ToUpperAscii();

    CString& Append(const CString& other);
    CString& AppendRepeated(char32_t codePoint, uint32_t count = 1);
    CString& Prepend(const CString& other);
    CString& PrependRepeated(char32_t codePoint, uint32_t count = 1);
    CString& Insert(const CStringIterator& at, const CString& other);
    CString& InsertRepeated(const CStringIterator& at, char32_t codePoint, uint32_t count = 1);
    CString& operator+=(const CString& other) { return Append(other); }
    friend CString operator+(const CString& a, const CString& b) { return Concat(a, b); }

    CString& RemoveChars(const CStringIterator& at, uint32_t count);
    char32_t RemoveCharAt(const CStringIterator& at);
    CString Extract(const CStringIterator& at, uint32_t count);  // removes what it answers
    CString& ReplaceChars(const CStringIterator& at, uint32_t count, const CString& other);
    CString& ReplaceCharsWithRepeated(const CStringIterator& at, uint32_t count, char32_t codePoint,
                                      uint32_t repeat);
    CString& Truncate(uint32_t count);

    CString& TrimSpaces(bool leading = true, bool trailing = true);
    CString& TrimWhitespace(bool leading = true, bool trailing = true);  // all up to U+0020
    CString& RemoveTrailingNul();
    CString& TrimTrailingNuls();
    CString& AppendNulIfMissing();
    // What stands in the first table becomes what stands at the same place in the second; 0 keeps it.
    CString& MapChars(const char32_t* from, const char32_t* to, size_t count);
    CString& MakeValidFileName();

    // -- Parts --

    CStringIterator GetStartPosition() const;
    CStringIterator GetEndPosition() const;
    CStringIterator GetLastPosition() const;  // onto the last character

    CString& Substring(const CString& source, const CStringIterator& from, const CStringIterator& to);
    CString GetSubstring(const CStringIterator& from, const CStringIterator& to) const;
    CString Head(const CStringIterator& to) const;
    CString Tail(const CStringIterator& from) const;
    CString Mid(const CStringIterator& from, uint32_t count) const;

    // Adds the pieces to the list, without an empty last one.
    void Split(std::vector<CString>& pieces, char32_t delimiter) const;
    static CString Join(const std::vector<CString>& pieces, char32_t separator);

    // -- Searching. Matches may overlap where they are counted --

    bool Contains(const CString& other, bool caseSensitive = true) const;
    bool ContainsCString(const char* utf8, bool caseSensitive = true) const;
    uint32_t CountOccurrences(const CString& other) const;
    uint32_t CountOccurrencesFrom(const CStringIterator& from, const CString& other) const;
    uint32_t CountOccurrencesBefore(const CStringIterator& before, const CString& other) const;
    uint32_t CountChar(char32_t codePoint) const;
    uint32_t CountCharFrom(const CStringIterator& from, char32_t codePoint) const;
    uint32_t CountCharBefore(const CStringIterator& before, char32_t codePoint) const;

    uint32_t ReplaceAllInPlace(const CString& from, const CString& to);  // answers how many
    CString ReplaceAll(const CString& from, const CString& to) const;
    // The next one at or after the cursor, which moves behind the inserted text; false when there is none.
    bool ReplaceNext(CStringIterator& cursor, const CString& from, const CString& to);

    // -- Texts for the user --

    // Text for the user is written as "$$$/Area/Key=Default text". This puts the translation, or else the
    // default text, in its place; any other string stays. Interface thread only.
    CString& Localize();
    CString& ExpandEscapes();  // "^r", "\n" ...: see text/localisation.cpp
    // Fills the first place "^index"; an argument that is a key is localised.
    CString& ReplaceArgument(uint32_t index, const CString& argument);
    bool HasArgument(uint32_t index) const;

    char32_t GetMnemonic() const;  // the character after a single "&", 0 without one
    CString& EscapeAmpersands();
    CString& StripMnemonic();
    CString& RemoveTrailingEllipsis();
    CString& ConvertLineEnds();  // CR to CR LF

    // -- Numbers. Text for the user has the decimal separator that he chose in the system, raw text a "." --

    static CString FromDouble(double value, int decimals, bool fixed = false);  // fixed: shows all decimals
    static CString FromDoubleRaw(double value, int decimals, bool fixed = false);
    static CString FromDoubleG(double value);  // up to 13 digits
    static CString FromDoubleGRaw(double value);
    static CString FromInteger(int64_t value) { return FromInt64(value); }
    static CString FromInt64(int64_t value);
    static CString FromUInt64(uint64_t value);

    CString& LocalizeDecimalPoint();
    CString& NormalizeDecimalPoint();
    CString& MapFullWidthDigits();
    CString& ReplaceDecimalSeparators();
    CString& ReplaceLastDecimalSeparator();

    double ToDouble() const;  // 0 without a number; what follows the number doesn't matter
    double ToDoubleRaw() const;
    // Every character but 1 to 9 counts as the digit 0, so only digits may stand there.
    int32_t ToInteger() const { return static_cast<int32_t>(ToInt64()); }
    int64_t ToInt64() const;
    uint32_t ToUnsigned() const { return static_cast<uint32_t>(ToUInt64()); }
    uint64_t ToUInt64() const;

    // -- Paths --

    char32_t GetPathSeparator() const;  // the one that the path uses
    bool IsNotRootPath() const;
    CString& RemoveTrailingSeparator();
    CString& EnsureTrailingSeparator();
    CString GetFileName() const;  // the last component
    CString GetExtension() const;
    void SplitExtension(CString& name, CString& extension, bool lastComponentOnly) const;
    CString& ToParentPath();
    CPathParts SplitPath() const;  // at backslashes
    static CString JoinPath(const CPathParts& parts);

private:
    void Adopt(CStrData* data) noexcept;
    bool Holds(const void* bytes) const;
    void RepairOwnBytes();

    CStrData* m_data = nullptr;
};

// What is not there is empty.
struct CPathParts {
    CString server;
    CString share;
    CString drive;  // the letter
    std::vector<CString> directories;
    CString fileName;
};

}  // namespace Velmar
