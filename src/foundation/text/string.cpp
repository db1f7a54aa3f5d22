/*
 * Keeps text as counted UTF-8 bytes in a buffer that copies share until one of them is about to
 * change. Copying only raises the reference count; before bytes are opened for writing, the text
 * gets a buffer of its own. Setting the length to 0 leaves no buffer at all. Byte length and
 * character count are kept apart, so whoever changes bytes must set the count too. Comparisons
 * work on bytes, folding only ASCII letters, or go through CompareStringW.
 */
#include "foundation/text/string.h"

#include "foundation/base/platform.h"
#include "foundation/error/exception.h"
#include "foundation/memory/block.h"
#include "foundation/text/utf8.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

namespace Velmar {

namespace {

constexpr uint64_t kStorageStep = 16;

// Bytes from 0x80 up, the parts of longer UTF-8 sequences, pass unchanged. The unsigned result
// makes them sort after ASCII.
uint8_t FoldAscii(char byte)
{
    return static_cast<uint8_t>(byte >= 'A' && byte <= 'Z' ? byte + ('a' - 'A') : byte);
}

// -1 or 1 for the first difference, 0 for a zero byte that both have, and nothing when one text ends first.
std::optional<int> FirstDifference(std::string_view a, std::string_view b, bool caseSensitive)
{
    const size_t length = std::min(a.size(), b.size());
    for (size_t i = 0; i < length; ++i) {
        const uint8_t left = caseSensitive ? a[i] : FoldAscii(a[i]);
        const uint8_t right = caseSensitive ? b[i] : FoldAscii(b[i]);
        if (left != right)
            return left < right ? -1 : 1;
        if (left == 0)
            return 0;
    }
    return {};
}

// True also when one text is merely the beginning of the other, so callers check the lengths
// first.
bool LooksLike(std::string_view part, std::string_view other, bool caseSensitive)
{
    return FirstDifference(part, other, caseSensitive).value_or(0) == 0;
}

std::string_view ViewOf(const char* text)
{
    return {text, StringLength(text)};
}

}  // namespace

// -- The shared buffer --

CStrData::CStrData(const CStrData& other)
{
    Assign(other);
}

CStrData::~CStrData()
{
    FreeMemory(bytes);
}

void* CStrData::operator new(size_t size)
{
    return AllocateMemoryNoClear(size);
}

void CStrData::operator delete(void* memory)
{
    FreeMemory(memory);
}

void CStrData::Assign(const CStrData& other)
{
    SetLength(other.byteLength);
    MoveBytes(other.bytes, bytes, other.byteLength);
    characterCount = other.characterCount;
}

// Reallocates only when the capacity, rounded up in steps of 16, changes: going from 17 to 30
// bytes stays within 32, going on to 33 needs 48. The character count isn't adjusted here.
void CStrData::SetLength(uint64_t length)
{
    if (length > UINT32_MAX)
        OSThrow(ERROR_OUTOFMEMORY);
    if (length == 0)
        FreeMemory(std::exchange(bytes, nullptr));
    else if (const uint64_t capacity = CBlock::RoundUp(length, kStorageStep);
             capacity != CBlock::RoundUp(byteLength, kStorageStep))
        bytes = static_cast<char*>(ReallocateMemory(bytes, capacity));
    byteLength = static_cast<uint32_t>(length);
}

// In abcdef, replacing 2 bytes at offset 1 by 4 moves the tail of 3 bytes from 3 to 5 and makes
// the length 8. Growing must come before the move to have the room, cutting after it to lose no
// tail. The replaced part must lie within the text, or the tail's length wraps.
void CStrData::MoveTail(uint32_t offset, uint32_t oldLength, uint32_t newLength)
{
    const uint32_t tail = byteLength - offset - oldLength;
    const uint64_t length = uint64_t{offset} + newLength + tail;
    if (newLength > oldLength)
        SetLength(length);
    MoveBytes(bytes + offset + oldLength, bytes + offset + newLength, tail);
    if (newLength < oldLength)
        SetLength(length);
}

// -- Sharing it, and making it one's own --

CString::CString(const CString& other) noexcept
    : m_data(other.m_data)
{
    // Relaxed order is enough, since the other text already holds a reference. Release needs the
    // stronger order, so that whoever deletes sees the writes of earlier holders.
    if (m_data)
        m_data->referenceCount.fetch_add(1, std::memory_order_relaxed);
}

CString::CString(CString&& other) noexcept
    : m_data(std::exchange(other.m_data, nullptr))
{
}

CString::CString(const char* ascii)
{
    AssignCString(ascii);
}

CString::CString(const wchar_t* text)
{
    AssignWideCString(text);
}

CString::CString(const std::wstring& text)
{
    AssignWString(text);
}

CString& CString::operator=(CString&& other) noexcept
{
    std::swap(m_data, other.m_data);
    return *this;
}

CString& CString::Assign(const CString& other) noexcept
{
    // The new reference is taken before the old one goes, so assigning a text to itself keeps its
    // buffer.
    CString shared(other);
    std::swap(m_data, shared.m_data);
    return *this;
}

CString& CString::AssignUnshared(const CString& other)
{
    Assign(other).Unshare();
    return *this;
}

CString CString::CopyUnshared() const
{
    CString copy(*this);
    copy.Unshare();
    return copy;
}

void CString::Release() noexcept
{
    CStrData* data = std::exchange(m_data, nullptr);
    if (data && data->referenceCount.fetch_sub(1, std::memory_order_acq_rel) <= 1)
        delete data;
}

void CString::Adopt(CStrData* data) noexcept
{
    data->referenceCount = 1;
    Release();
    m_data = data;
}

// Must precede a write to the bytes, or the other holders would see it. The copy is complete
// before Adopt lets go of the shared buffer.
void CString::Unshare()
{
    if (m_data && m_data->referenceCount >= 2)
        Adopt(new CStrData(*m_data));
}

// Lets go only of a buffer that others hold too. The pointer it answers carries no reference, so
// it is valid only while another holder remains.
const CStrData* CString::DropSharedReference() noexcept
{
    if (!m_data || m_data->referenceCount < 2)
        return nullptr;
    const CStrData* data = m_data;
    Release();
    return data;
}

// Doesn't promise the old contents: a shared buffer is replaced by a new one without copying.
// SetByteLengthKeep carries the bytes over.
void CString::SetByteLength(uint64_t length)
{
    if (length == 0)
        return Release();
    if (m_data && m_data->referenceCount < 2)
        return m_data->SetLength(length);
    auto data = std::make_unique<CStrData>();
    data->SetLength(length);
    Adopt(data.release());
}

void CString::SetByteLengthKeep(uint64_t length)
{
    if (!m_data || length == 0)
        return SetByteLength(length);
    Unshare();
    m_data->SetLength(length);
}

void CString::SetCharacterCount(uint64_t count)
{
    if (m_data)
        m_data->characterCount = static_cast<uint32_t>(count);
}

// Only makes room: the caller writes the newLength bytes at the offset afterwards and sets the
// character count. That is why the buffer is unshared even when both lengths are equal.
void CString::ReplaceBytes(uint32_t offset, uint32_t oldLength, uint32_t newLength)
{
    if (newLength == 0 && oldLength == GetByteLength())
        return Release();
    if (!m_data)
        return SetByteLength(newLength);
    Unshare();
    if (oldLength != newLength)
        m_data->MoveTail(offset, oldLength, newLength);
}

CString& CString::AssignRepeated(char32_t codePoint, size_t count)
{
    char sequence[6];
    const uint32_t length = EncodeUtf8Char(codePoint, sequence);
    // U+00E9 three times takes 2 bytes each: 6 bytes, 3 characters. A count of 0 leaves no buffer.
    SetByteLength(uint64_t{length} * count);
    if (m_data)
        RepeatUtf8Bytes(sequence, length, count, m_data->bytes);
    SetCharacterCount(count);
    return *this;
}

CString CString::CreateFromCharRepeated(char32_t codePoint, size_t count)
{
    return CString().AssignRepeated(codePoint, count);
}

CString CString::Concat(const CString& first, const CString& second)
{
    return CString(first).Append(second);
}

// -- Questions --

bool CString::IsBlank() const
{
    return GetBytes().find_first_not_of(' ') == std::string_view::npos;
}

uint32_t CString::Hash() const
{
    return static_cast<uint32_t>(std::hash<std::string_view>()(GetBytes()));
}

bool CString::Equals(const CString& other) const
{
    return m_data == other.m_data || (GetLength() == other.GetLength() && GetBytes() == other.GetBytes());
}

bool CString::EqualsBytes(const CString& other) const
{
    // The comparison ends at a zero byte that both have, so for two texts of equal length that
    // differ only behind it Equals says no and this says yes.
    return GetByteLength() == other.GetByteLength() && LooksLike(GetBytes(), other.GetBytes(), true);
}

bool CString::EqualsCString(const char* utf8) const
{
    return GetBytes() == ViewOf(utf8);
}

int CString::CompareBytes(const CString& other, bool caseSensitive) const
{
    const std::string_view own = GetBytes();
    const std::string_view others = other.GetBytes();
    if (others.empty())
        return own.empty() || own[0] == '\0' ? 0 : 1;
    const int longer = own.size() == others.size() ? 0 : own.size() > others.size() ? 1 : -1;
    return FirstDifference(own, others, caseSensitive).value_or(longer);
}

int CString::CompareCString(const char* utf8, bool caseSensitive) const
{
    // The terminating zero takes part, so that a text with a zero byte of its own ends there.
    const size_t length = StringLength(utf8);
    const std::string_view terminated(utf8 ? utf8 : "", length + 1);
    // The fallback is reached only where this text is no longer than the other: ab against ab
    // gives 0, against abc -1. With abc against ab, the c meets the terminating zero, which gives
    // 1.
    return FirstDifference(GetBytes(), terminated, caseSensitive)
        .value_or(GetByteLength() == length ? 0 : -1);
}

int CString::Compare(const CString& other, bool caseSensitive, bool diacriticsSignificant,
                     bool systemLocale) const
{
    if (Equals(other))
        return 0;
    if (IsEmpty() || other.IsEmpty())
        return IsEmpty() ? -1 : 1;
    const LCID locale = systemLocale ? LOCALE_SYSTEM_DEFAULT : LOCALE_INVARIANT;
    const DWORD flags = NORM_IGNOREWIDTH | (caseSensitive ? 0 : NORM_IGNORECASE) |
                        (diacriticsSignificant ? 0 : NORM_IGNORENONSPACE);
    const std::wstring own = GetWString();
    const std::wstring others = other.GetWString();
    const int order = CompareStringW(locale, flags, own.data(), static_cast<int>(own.size()), others.data(),
                                     static_cast<int>(others.size()));
    // CompareStringW answers 1, 2 or 3, which become -1, 0 and 1; its failure, 0, becomes -1 as
    // well and so doesn't pass for equality.
    return order == 0 ? -1 : order - CSTR_EQUAL;
}

bool CString::StartsWith(const CString& other, bool caseSensitive) const
{
    if (other.IsEmpty() || other.GetLength() > GetLength())
        return false;
    // Cut by characters, not bytes, because texts that compare equal may differ in byte length, as
    // with another case or width.
    const size_t length = Utf8ByteLength(GetBytes(), other.GetLength());
    return FromUtf8(GetBytes().substr(0, length)).Compare(other, caseSensitive) == 0;
}

bool CString::EndsWith(const CString& other, bool caseSensitive) const
{
    if (other.IsEmpty() || other.GetLength() > GetLength())
        return false;
    const size_t start = Utf8ByteLength(GetBytes(), GetLength() - other.GetLength());
    return FromUtf8(GetBytes().substr(start)).Compare(other, caseSensitive) == 0;
}

bool CString::StartsWithBytes(const CString& other, bool caseSensitive) const
{
    const std::string_view start = other.GetBytes();
    return !start.empty() && start.size() <= GetByteLength() &&
           LooksLike(GetBytes().substr(0, start.size()), start, caseSensitive);
}

bool CString::StartsWithCString(const char* utf8, bool caseSensitive) const
{
    const std::string_view start = ViewOf(utf8);
    return !start.empty() && start.size() <= GetByteLength() &&
           LooksLike(GetBytes().substr(0, start.size()), start, caseSensitive);
}

bool CString::EndsWithCString(const char* utf8, bool caseSensitive) const
{
    const std::string_view end = ViewOf(utf8);
    return !end.empty() && end.size() <= GetByteLength() &&
           LooksLike(GetBytes().substr(GetByteLength() - end.size()), end, caseSensitive);
}

bool CString::ContainsCString(const char* utf8, bool caseSensitive) const
{
    const std::string_view wanted = ViewOf(utf8);
    std::string_view rest = GetBytes();
    // Stepping by bytes finds no false match inside a character, since valid UTF-8 can't begin
    // with a continuation byte.
    for (; !wanted.empty() && rest.size() >= wanted.size(); rest.remove_prefix(1))
        if (LooksLike(rest.substr(0, wanted.size()), wanted, caseSensitive))
            return true;
    return false;
}

}  // namespace Velmar
