#include "foundation/text/string.h"

#include "foundation/base/platform.h"

#include <algorithm>

namespace Velmar {

namespace {

template <class MapBuffer>
void MapWide(CString& text, MapBuffer mapBuffer)
{
    std::wstring wide = text.GetWString();
    mapBuffer(wide.data(), static_cast<DWORD>(wide.size()));
    text.AssignWString(wide);
}

}  // namespace

CString& CString::Append(const CString& other)
{
    if (IsEmpty())
        return Assign(other);
    const CString added = other;  // it may be this string
    const uint32_t length = GetByteLength();
    ReplaceBytes(length, 0, added.GetByteLength());
    added.GetBytes().copy(m_data->bytes + length, added.GetByteLength());
    SetCharacterCount(uint64_t{GetLength()} + added.GetLength());
    return *this;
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
    Unshare();
    for (uint32_t i = 0; i < GetByteLength(); ++i)
        if (char& byte = m_data->bytes[i]; byte >= 'A' && byte <= 'Z')
            byte += 'a' - 'A';
    return *this;
}

CString& CString::ToUpperAscii()
{
    Unshare();
    for (uint32_t i = 0; i < GetByteLength(); ++i)
        if (char& byte = m_data->bytes[i]; byte >= 'a' && byte <= 'z')
            byte -= 'a' - 'A';
    return *this;
}

}  // namespace Velmar
