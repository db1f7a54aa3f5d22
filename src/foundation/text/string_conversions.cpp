// How a string is made from other encodings and turned into them.
#include "foundation/text/string.h"

#include "foundation/base/platform.h"
#include "foundation/error/service.h"
#include "foundation/memory/block.h"
#include "foundation/stream/stream.h"
#include "foundation/text/utf8.h"

#include <algorithm>
#include <climits>
#include <cwchar>

namespace Velmar {

namespace {

// Behind the Get operations. The buffers grow in steps, so calls of the system seldom allocate.
struct ConversionBuffers {
    CObjectBlock codePage{4, 256};
    CObjectBlock utf8{4, 256};
    CObjectBlock utf16{8, 512};
    CObjectBlock utf32{16, 1024};
};

ConversionBuffers& GetBuffers()
{
    return *CServiceT<ConversionBuffers>::Instance();
}

// Fills the block with the converted text and a terminator, if there is to be one, and answers the count of
// units without it. No conversion makes more units than there are bytes.
template <class Unit, class Convert>
uint64_t ConvertInto(CBlock& block, std::string_view utf8, bool terminate, Convert convert)
{
    block.SetSize((utf8.size() + terminate) * sizeof(Unit), false);
    Unit* units = reinterpret_cast<Unit*>(block.GetData());
    const uint64_t count = convert(utf8, units);
    if (terminate)
        units[count] = 0;
    block.SetSize((count + terminate) * sizeof(Unit));
    return count;
}

template <class Unit>
const Unit* DataOf(const CBlock& block)
{
    return reinterpret_cast<const Unit*>(block.GetData());
}

size_t CopyUtf8(std::string_view utf8, char* out)
{
    return utf8.copy(out, utf8.size());
}

}  // namespace

bool CString::Holds(const void* bytes) const
{
    const auto* byte = static_cast<const char*>(bytes);
    return m_data && byte >= m_data->bytes && byte < m_data->bytes + m_data->byteLength;
}

void CString::RepairOwnBytes()
{
    size_t length = m_data->byteLength;
    const size_t characters = RepairUtf8(m_data->bytes, length);
    m_data->SetLength(length);
    SetCharacterCount(characters);
}

// -- 7-bit text and UTF-8 --

CString CString::CreateFromBytes(const void* ascii, size_t count)
{
    return CString().AssignAsciiBytes(ascii, count);
}

CString CString::CreateFromBytesAt(const void* ascii, size_t offset, size_t count)
{
    return CString().AssignAsciiBytesAt(ascii, offset, count);
}

CString& CString::AssignCString(const char* ascii)
{
    return AssignAsciiBytes(ascii, StringLength(ascii));
}

CString& CString::AssignAsciiBytesAt(const void* ascii, size_t offset, size_t count)
{
    if (!ascii || count == 0)
        return Assign(CString());
    const auto* bytes = static_cast<const char*>(ascii) + offset;
    const CString source = Holds(bytes) ? *this : CString();
    SetByteLength(count);
    SetCharacterCount(CopyAsciiBytes(bytes, m_data->bytes, count));
    return *this;
}

CString& CString::AssignUtf8CString(const char* utf8)
{
    return AssignUtf8Bytes(utf8, StringLength(utf8));
}

CString& CString::AssignUtf8BytesAt(const void* utf8, size_t offset, size_t count)
{
    if (!utf8 || count == 0)
        return Assign(CString());
    const auto* bytes = static_cast<const char*>(utf8) + offset;
    const CString source = Holds(bytes) ? *this : CString();
    SetByteLength(count);
    MoveBytes(bytes, m_data->bytes, count);
    RepairOwnBytes();
    return *this;
}

uint64_t CString::CopyBytesTo(CBlock& block) const
{
    return ConvertInto<char>(block, GetBytes(), false, CopyUtf8);
}

const char* CString::CopyCString(CBlock& block) const
{
    ConvertInto<char>(block, GetBytes(), true, CopyUtf8);
    return DataOf<char>(block);
}

const char* CString::GetCString() const
{
    return CopyCString(GetBuffers().utf8);
}

// -- UTF-16 and UTF-32 --

CString CString::CreateFromWideChars(const wchar_t* units, size_t count)
{
    return CString().AssignWideChars(units, count);
}

CString CString::CreateFromWideCharsAt(const wchar_t* units, size_t offset, size_t count)
{
    return CString().AssignUtf16(units, offset, count);
}

CString& CString::AssignWideCString(const wchar_t* text)
{
    return AssignWideChars(text, text ? std::wcslen(text) : 0);
}

CString& CString::AssignWideChars(const wchar_t* units, size_t count)
{
    return AssignUtf16(units, 0, count);
}

CString& CString::AssignUtf16(const wchar_t* units, size_t offset, size_t count)
{
    if (!units || count == 0)
        return Assign(CString());
    SetByteLength(Utf8LengthOfUtf16(units + offset, count));
    Utf16ToUtf8(units + offset, m_data->bytes, count);
    SetCharacterCount(count);
    return *this;
}

CString& CString::AssignUtf16Block(const CBlock& units, size_t offset, size_t count)
{
    return AssignUtf16(DataOf<wchar_t>(units), offset, count);
}

CString& CString::SetFromUtf16Block(const CBlock& units, size_t offset, size_t count)
{
    return AssignUtf16Block(units, offset, count);
}

CString& CString::AssignUtf16BlockAll(const CBlock& units)
{
    return AssignUtf16Block(units, 0, units.GetSize() / sizeof(wchar_t));
}

CString& CString::AssignUtf32(const char32_t* codePoints, size_t offset, size_t count)
{
    if (!codePoints || count == 0)
        return Assign(CString());
    uint64_t length = 0;
    for (size_t i = 0; i < count; ++i)
        length += Utf8CharLength(codePoints[offset + i]);
    SetByteLength(length);
    Utf32ToUtf8(codePoints + offset, m_data->bytes, count);
    SetCharacterCount(count);
    return *this;
}

uint64_t CString::CopyUtf16To(CBlock& block) const
{
    return ConvertInto<wchar_t>(block, GetBytes(), false, Utf8ToUtf16);
}

const wchar_t* CString::ToUtf16CString(CBlock& block) const
{
    ConvertInto<wchar_t>(block, GetBytes(), true, Utf8ToUtf16);
    return DataOf<wchar_t>(block);
}

const wchar_t* CString::GetWideCString() const
{
    return ToUtf16CString(GetBuffers().utf16);
}

std::wstring CString::GetWString() const
{
    std::wstring text;
    ToWString(text);
    return text;
}

size_t CString::ToWString(std::wstring& text) const
{
    text.resize(GetByteLength());
    text.resize(Utf8ToUtf16(GetBytes(), text.data()));
    return text.size();
}

uint64_t CString::CopyUtf32To(CBlock& block) const
{
    return ConvertInto<char32_t>(block, GetBytes(), false, Utf8ToUtf32);
}

const char32_t* CString::ToUtf32CString(CBlock& block) const
{
    ConvertInto<char32_t>(block, GetBytes(), true, Utf8ToUtf32);
    return DataOf<char32_t>(block);
}

const char32_t* CString::GetUtf32CString() const
{
    return ToUtf32CString(GetBuffers().utf32);
}

// -- Code pages. The system converts them, by way of UTF-16; what it refuses is empty --

CString& CString::AssignMultiByte(const void* bytes, size_t offset, size_t count, uint32_t codePage)
{
    std::wstring text;
    if (bytes && count <= INT_MAX) {
        text.resize(2 * count + 128);
        text.resize(MultiByteToWideChar(codePage, 0, static_cast<const char*>(bytes) + offset,
                                        static_cast<int>(count), text.data(), static_cast<int>(text.size())));
    }
    return AssignWString(text);
}

CString& CString::AssignMultiByteChars(const void* bytes, size_t count, uint32_t codePage)
{
    return AssignMultiByte(bytes, 0, count, codePage);
}

CString& CString::AssignMultiByteCString(const char* text, uint32_t codePage)
{
    return AssignMultiByte(text, 0, StringLength(text), codePage);
}

CString& CString::AssignMultiByteBlock(const CBlock& bytes, uint32_t codePage)
{
    return AssignMultiByte(bytes.GetData(), 0, bytes.GetSize(), codePage);
}

CString& CString::AssignStdString(const std::string& text, uint32_t codePage)
{
    return AssignMultiByte(text.data(), 0, text.size(), codePage);
}

CString& CString::AssignPascalString(const void* text, uint32_t codePage)
{
    return AssignMultiByte(text, 1, text ? *static_cast<const uint8_t*>(text) : 0, codePage);
}

size_t CString::CopyToStdString(std::string& text, uint32_t codePage) const
{
    const std::wstring wide = GetWString();
    const int units = static_cast<int>(wide.size());
    text.resize(WideCharToMultiByte(codePage, 0, wide.data(), units, nullptr, 0, nullptr, nullptr));
    text.resize(WideCharToMultiByte(codePage, 0, wide.data(), units, text.data(),
                                    static_cast<int>(text.size()), nullptr, nullptr));
    return text.size();
}

std::string CString::ToStdString(uint32_t codePage) const
{
    std::string text;
    CopyToStdString(text, codePage);
    return text;
}

uint64_t CString::ToMultiByte(CBlock& block, uint32_t codePage) const
{
    const std::string text = ToStdString(codePage);
    block.AssignBytes(text.data(), 0, text.size());
    return text.size();
}

const char* CString::ToMultiByteCString(CBlock& block, uint32_t codePage) const
{
    const std::string text = ToStdString(codePage);
    block.AssignBytes(text.c_str(), 0, text.size() + 1);
    return DataOf<char>(block);
}

const char* CString::GetMultiByteCString(uint32_t codePage) const
{
    return ToMultiByteCString(GetBuffers().codePage, codePage);
}

bool CString::ToPascalString(void* buffer, size_t capacity, uint32_t codePage) const
{
    const std::string text = ToStdString(codePage);
    const size_t length = std::min({text.size(), capacity, size_t{255}});
    auto* bytes = static_cast<uint8_t*>(buffer);
    bytes[0] = static_cast<uint8_t>(length);
    MoveBytes(text.data(), bytes + 1, length);
    return length == text.size();
}

// -- Streams: the byte length, and unless that is 0 the character count and the bytes --

void CString::WriteTo(CStream& stream) const
{
    stream.WriteUInt32(GetByteLength());
    if (IsEmpty())
        return;
    stream.WriteUInt32(GetLength());
    stream.Write(m_data->bytes, m_data->byteLength);
}

void CString::ReadFrom(CStream& stream)
{
    try {
        const uint32_t length = stream.ReadUInt32();
        if (length == 0)
            return Release();
        stream.SkipRead(sizeof(uint32_t));  // the character count: the bytes themselves tell it
        stream.RequireBytes(length);
        SetByteLength(length);
        stream.Read(m_data->bytes, length);
        RepairOwnBytes();
    } catch (...) {
        Release();
        throw;
    }
}

}  // namespace Velmar
