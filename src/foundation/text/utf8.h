#pragma once
// Transcoding between UTF-8, UTF-16 and UTF-32. UTF-8 here is its first definition, of up to six bytes a
// character, so every 31-bit code point has a form. Broken text is taken as it comes: nothing here fails or
// reads beyond the bytes it is given. The caller sizes the output.

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace Velmar {

constexpr char32_t kReplacementCharacter = 0xFFFD;

// How many bytes the character has that a byte begins; 0 for a byte that can't begin one.
inline constexpr std::array<uint8_t, 256> Utf8LeadLengthTable = [] {
    std::array<uint8_t, 256> table{};
    for (int byte = 0; byte < 256; ++byte) {
        table[byte] = byte < 0x80   ? 1
                      : byte < 0xC0 ? 0
                      : byte < 0xE0 ? 2
                      : byte < 0xF0 ? 3
                      : byte < 0xF8 ? 4
                      : byte < 0xFC ? 5
                                    : 6;
    }
    return table;
}();

inline uint32_t Utf8LeadLength(const char* byte)
{
    return Utf8LeadLengthTable[static_cast<uint8_t>(*byte)];
}

// How many bytes the first characters have, at most all.
size_t Utf8ByteLength(std::string_view utf8, size_t characterCount);

// The first character of a text that isn't empty, and its length. Where no character can begin, or it is cut
// off, that is U+FFFD; a length of 0 then says that the byte can't begin one.
char32_t DecodeUtf8Char(std::string_view utf8, uint32_t& length);

uint32_t EncodeUtf8Char(char32_t codePoint, char* out);  // answers the byte count, at most 6
uint32_t Utf8CharLength(char32_t codePoint);
void RepeatUtf8Bytes(const char* sequence, uint32_t length, size_t count, char* out);

size_t StringLength(const char* text);  // 0 for null

// Copies 7-bit text; every other byte becomes "?".
size_t CopyAsciiBytes(const char* source, char* destination, size_t count);

// Counts characters. A byte that can't begin one is replaced when it is to be repaired, else the count ends
// there; but A9, the copyright sign of old 8-bit texts, always becomes "c". The last may be cut off.
size_t CountUtf8Chars(char* bytes, size_t byteCount, bool repair, char replacement);

// Makes the bytes whole characters and counts them: a last one that is cut off becomes "?", which may shorten
// the text.
size_t RepairUtf8(char* bytes, size_t& byteCount);

size_t Utf8LengthOfUtf16(const wchar_t* units, size_t count);  // in bytes

// The count comes back as that of characters. An unpaired surrogate is a character of its own. At most 3
// bytes a unit.
size_t Utf16ToUtf8(const wchar_t* units, char* out, size_t& count);

// Code points that UTF-16 can't hold become U+FFFD. At most a unit a byte.
size_t Utf8ToUtf16(std::string_view utf8, wchar_t* out);
size_t Utf8ToUtf32(std::string_view utf8, char32_t* out);
size_t Utf32ToUtf8(const char32_t* codePoints, char* out, size_t count);  // at most 6 bytes a code point

}  // namespace Velmar
