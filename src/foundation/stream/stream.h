#pragma once
// A stream of bytes with typed reads and writes. Values lie in it little-endian, or big-endian while the
// stream is swapped: who reads a file switches that as the file says.

#include "foundation/base/four_char.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <type_traits>

namespace Velmar {

class CMemoryContainer;

// The value with its bytes in reverse order; a pair of numbers, too, is turned round as a whole.
template <class T>
constexpr T ReverseBytes(T value)
{
    static_assert(std::is_trivially_copyable_v<T> && std::has_single_bit(sizeof(T)) && sizeof(T) <= 16);
    if constexpr (sizeof(T) == 1)
        return value;
    else if constexpr (sizeof(T) == 2)
        return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<uint16_t>(value)));
    else if constexpr (sizeof(T) == 4)
        return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<uint32_t>(value)));
    else if constexpr (sizeof(T) == 8)
        return std::bit_cast<T>(__builtin_bswap64(std::bit_cast<uint64_t>(value)));
    else {
        auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(value);
        std::reverse(bytes.begin(), bytes.end());
        return std::bit_cast<T>(bytes);
    }
}

class CStream {
public:
    virtual ~CStream() = default;

    // A read or a skip beyond the end throws and moves nothing.
    virtual void Read(void* destination, uint64_t count) = 0;
    virtual void Write(const void* source, uint64_t count) = 0;
    virtual void SkipRead(uint64_t count) = 0;
    virtual void SkipWrite(uint64_t count) = 0;

    // Throws the end-of-data error when fewer bytes are left. Ask it before you allocate for a length that
    // the stream gave. A stream that doesn't know its end says nothing.
    virtual void RequireBytes(uint64_t /*count*/) const {}

    bool IsSwapped() const { return m_isSwapped; }
    void SetSwapped(bool isSwapped) { m_isSwapped = isSwapped; }

    // Any value of 1, 2, 4, 8 or 16 bytes: numbers, enumerations, identifiers.
    template <class T>
    T ReadValue()
    {
        static_assert(!std::is_same_v<T, bool>, "use ReadBoolean");
        T value;
        Read(&value, sizeof(T));
        return InStreamOrder(value);
    }
    template <class T>
    CStream& ReadTo(T& value)
    {
        value = ReadValue<T>();
        return *this;
    }
    template <class T>
    void WriteValue(T value)
    {
        static_assert(!std::is_same_v<T, bool>, "use WriteBoolean");
        value = InStreamOrder(value);
        Write(&value, sizeof(T));
    }
    template <class T>
    void ReadArray(T* values, uint64_t count)
    {
        Read(values, count * sizeof(T));
        if (m_isSwapped)
            std::transform(values, values + count, values, ReverseBytes<T>);
    }
    template <class T>
    void WriteArray(const T* values, uint64_t count)
    {
        if (!m_isSwapped)
            return Write(values, count * sizeof(T));
        for (uint64_t i = 0; i < count; ++i)
            WriteValue(values[i]);
    }

    uint8_t ReadUInt8() { return ReadValue<uint8_t>(); }
    int8_t ReadSInt8() { return ReadValue<int8_t>(); }
    uint16_t ReadUInt16() { return ReadValue<uint16_t>(); }
    int16_t ReadSInt16() { return ReadValue<int16_t>(); }
    uint32_t ReadUInt32() { return ReadValue<uint32_t>(); }
    int32_t ReadSInt32() { return ReadValue<int32_t>(); }
    uint64_t ReadUInt64() { return ReadValue<uint64_t>(); }
    int64_t ReadSInt64() { return ReadValue<int64_t>(); }
    float ReadFloat() { return ReadValue<float>(); }
    double ReadDouble() { return ReadValue<double>(); }
    FourCharCode ReadOSType() { return ReadValue<FourCharCode>(); }
    CStream& ReadUInt16To(uint16_t& value) { return ReadTo(value); }
    CStream& ReadUInt32To(uint32_t& value) { return ReadTo(value); }

    void WriteUInt8(uint8_t value) { WriteValue(value); }
    void WriteSInt8(int8_t value) { WriteValue(value); }
    void WriteUInt16(uint16_t value) { WriteValue(value); }
    void WriteSInt16(int16_t value) { WriteValue(value); }
    void WriteUInt32(uint32_t value) { WriteValue(value); }
    void WriteSInt32(int32_t value) { WriteValue(value); }
    void WriteUInt64(uint64_t value) { WriteValue(value); }
    void WriteSInt64(int64_t value) { WriteValue(value); }
    void WriteFloat(float value) { WriteValue(value); }
    void WriteDouble(double value) { WriteValue(value); }
    void WriteOSType(FourCharCode value) { WriteValue(value); }

    // Two 32-bit numbers in 8 bytes, which a swapped stream turns round as a whole.
    template <class T>
    T ReadPair32()
    {
        static_assert(sizeof(T) == 8);
        return ReadValue<T>();
    }
    template <class T>
    void WritePair32(const T& pair)
    {
        static_assert(sizeof(T) == 8);
        WriteValue(pair);
    }

    // A truth value takes 2 bytes where the name doesn't say another width.
    bool ReadBoolean() { return ReadUInt16() != 0; }
    bool ReadBoolean8() { return ReadUInt8() != 0; }
    bool ReadBoolean32() { return ReadUInt32() != 0; }
    void WriteBoolean(bool value) { WriteUInt16(value); }
    void WriteBoolean8(bool value) { WriteUInt8(value); }
    void WriteBoolean32(bool value) { WriteUInt32(value); }

    void WriteFill(uint64_t count, uint8_t value);

    // Moves the next bytes into the container, which then stands at its start and reads as this stream does.
    void ReadContainer(CMemoryContainer& container, uint64_t count);
    void WriteContainer(const CMemoryContainer& container);  // all of it, wherever it stands

private:
    template <class T>
    T InStreamOrder(T value) const
    {
        return m_isSwapped ? ReverseBytes(value) : value;
    }

    bool m_isSwapped = false;
};

}  // namespace Velmar
