/*
 * Converts text between UTF-8, UTF-16 and UTF-32, and counts, measures and repairs UTF-8. Runs of
 * ASCII are handled in bulk where that pays, and other characters go one by one through
 * DecodeUtf8Char and EncodeUtf8Char. Bytes that can't begin a character count as one character
 * each, so that a walk moves on. The converters don't check the room in their output, so the
 * caller must provide enough; for UTF-16 input Utf8LengthOfUtf16 tells the exact size, and its
 * rules must stay in step with those of Utf16ToUtf8.
 */
#include "foundation/text/utf8.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Velmar {

namespace {

// Most text is plain ASCII, or has long stretches of it: these tell how long the next one is, 8 bytes at a
// time.
template <class Unit, uint64_t kBeyondAscii>
size_t AsciiLength(const Unit* text, size_t count)
{
    constexpr size_t kStep = sizeof(uint64_t) / sizeof(Unit);
    size_t length = 0;
    for (; length + kStep <= count; length += kStep) {
        uint64_t units;
        // Copying avoids any demand on the alignment of the text.
        std::memcpy(&units, text + length, sizeof units);
        // Relies on little-endian order, where the lowest set bit belongs to the first unit beyond
        // ASCII. In "ab" followed by C3 that is bit 23, and 23 / 8 gives 2.
        if (const uint64_t beyond = units & kBeyondAscii)
            return length + std::countr_zero(beyond) / (8 * sizeof(Unit));
    }
    // Takes the units left over after the last full step. They are compared unsigned, as a signed
    // char from 0x80 up would be negative and pass as ASCII.
    while (length < count && static_cast<std::make_unsigned_t<Unit>>(text[length]) < 0x80)
        ++length;
    return length;
}

size_t AsciiLength(const char* text, size_t count)
{
    return AsciiLength<char, 0x8080808080808080>(text, count);
}

size_t AsciiLength(const wchar_t* text, size_t count)
{
    // The mask holds four 16-bit units, so wchar_t must be 2 bytes wide.
    return AsciiLength<wchar_t, 0xFF80FF80FF80FF80>(text, count);
}

constexpr bool IsAscii(char byte)
{
    return static_cast<uint8_t>(byte) < 0x80;
}

// Whether two surrogates stand there that make one code point.
bool IsPairAt(const wchar_t* units, size_t index, size_t count)
{
    return (units[index] & 0xFC00) == 0xD800 && index + 1 < count && (units[index + 1] & 0xFC00) == 0xDC00;
}

// Hands the text on in runs of ASCII and single code points.
template <class TakeAscii, class TakeCodePoint>
void WalkUtf8(std::string_view utf8, TakeAscii takeAscii, TakeCodePoint takeCodePoint)
{
    while (!utf8.empty()) {
        if (IsAscii(utf8.front())) {
            const size_t ascii = AsciiLength(utf8.data(), utf8.size());
            takeAscii(utf8.data(), ascii);
            utf8.remove_prefix(ascii);
        } else {
            uint32_t length;
            takeCodePoint(DecodeUtf8Char(utf8, length));
            // The length is 0 for a byte that can't begin a character; without the minimum of 1
            // the loop would never end.
            utf8.remove_prefix(std::max(length, 1u));
        }
    }
}

// As CountUtf8Chars; also tells where the whole characters end, when the last one is cut off.
size_t CountCharacters(char* bytes, size_t byteCount, bool repair, char replacement, size_t& wholeEnd)
{
    constexpr char kCopyrightSign = '\xA9';
    wholeEnd = byteCount;
    size_t characters = 0;
    for (size_t i = 0; i < byteCount; ++characters) {
        if (IsAscii(bytes[i])) {
            const size_t ascii = AsciiLength(bytes + i, byteCount - i);
            // The loop itself adds the remaining 1.
            characters += ascii - 1;
            i += ascii;
            continue;
        }
        const uint32_t length = Utf8LeadLength(bytes + i);
        // The character is cut off by the end of the bytes. It still counts as one, and the step
        // below ends the loop.
        if (length > byteCount - i)
            wholeEnd = i;
        if (length == 0) {
            // A lone A9 becomes "c" even without repair, so the bytes can change in either case.
            // Any other such byte ends the count there unless repair is on.
            if (bytes[i] != kCopyrightSign && !repair)
                break;
            bytes[i] = bytes[i] == kCopyrightSign ? 'c' : replacement;
        }
        i += std::max(length, 1u);
    }
    return characters;
}

}  // namespace

size_t Utf8ByteLength(std::string_view utf8, size_t characterCount)
{
    size_t length = 0;
    for (; characterCount > 0 && length < utf8.size(); --characterCount)
        length += std::max(Utf8LeadLength(&utf8[length]), 1u);
    // A cut-off last character would reach past the end. For 61 C3 A9, one character gives 1 byte,
    // and two or more give 3.
    return std::min(length, utf8.size());
}

char32_t DecodeUtf8Char(std::string_view utf8, uint32_t& length)
{
    // What the marks of lead and continuation bytes add up to, by length.
    static constexpr uint32_t kMarks[] = {0, 0, 0x3080, 0xE2080, 0x3C82080, 0xFA082080, 0x82082080};
    // Reads the first byte, so the text must not be empty.
    length = Utf8LeadLength(utf8.data());
    if (length == 0)
        return kReplacementCharacter;
    if (length > utf8.size()) {
        // The cut-off character takes up all that is left, so a caller that moves on by length
        // comes to the end.
        length = static_cast<uint32_t>(utf8.size());
        return kReplacementCharacter;
    }
    const auto byteAt = [=](uint32_t index) { return static_cast<uint8_t>(utf8[index]); };
    if (length == 1)
        return byteAt(0);
    // The bytes are added up with their marks, which are subtracted in one go at the end. C3 A9
    // gives 0x30C0 + 0xA9 = 0x3169, and less 0x3080 that is 0xE9. With six bytes the sum wraps,
    // and the subtraction still comes out right.
    uint32_t codePoint = (byteAt(0) << 6) + byteAt(1);
    for (uint32_t i = 2; i < length; ++i)
        codePoint = (codePoint << 6) + byteAt(i);
    return codePoint - kMarks[length];
}

uint32_t Utf8CharLength(char32_t codePoint)
{
    if (codePoint < 0x80)
        return 1;
    if (codePoint < 0x800)
        return 2;
    // EncodeUtf8Char writes kReplacementCharacter for values from 0x7FFFFFFF up, so they must be
    // measured as that character.
    if (codePoint < 0x10000 || codePoint >= 0x7FFFFFFF)
        return 3;
    if (codePoint < 0x200000)
        return 4;
    return codePoint < 0x4000000 ? 5 : 6;
}

uint32_t EncodeUtf8Char(char32_t codePoint, char* out)
{
    static constexpr uint8_t kLeadMarks[] = {0, 0, 0xC0, 0xE0, 0xF0, 0xF8, 0xFC};
    if (codePoint >= 0x7FFFFFFF)
        codePoint = kReplacementCharacter;
    const uint32_t length = Utf8CharLength(codePoint);
    // Filled from the last byte back, 6 bits at a time; what remains goes into the lead byte. 0xE9
    // gives A9, then 3 remains and makes C3. Up to 6 bytes are written.
    for (uint32_t i = length - 1; i > 0; --i, codePoint >>= 6)
        out[i] = static_cast<char>(0x80 | (codePoint & 0x3F));
    out[0] = static_cast<char>(kLeadMarks[length] | codePoint);
    return length;
}

void RepeatUtf8Bytes(const char* sequence, uint32_t length, size_t count, char* out)
{
    // Writes nothing for a length that no character has.
    if (length < 1 || length > 6)
        return;
    if (length == 1) {
        std::fill_n(out, count, *sequence);
        return;
    }
    for (; count > 0; --count)
        out = std::copy_n(sequence, length, out);
}

size_t StringLength(const char* text)
{
    return text ? std::strlen(text) : 0;
}

size_t CopyAsciiBytes(const char* source, char* destination, size_t count)
{
    std::transform(source, source + count, destination,
                   [](char byte) { return static_cast<uint8_t>(byte) < 0x80 ? byte : '?'; });
    return count;
}

size_t CountUtf8Chars(char* bytes, size_t byteCount, bool repair, char replacement)
{
    size_t wholeEnd;
    return CountCharacters(bytes, byteCount, repair, replacement, wholeEnd);
}

size_t RepairUtf8(char* bytes, size_t& byteCount)
{
    size_t wholeEnd;
    const size_t characters = CountCharacters(bytes, byteCount, true, '?', wholeEnd);
    // One "?" stands for all bytes of the cut-off character: 61 E2 82 becomes "a?", byteCount
    // falls from 3 to 2, and the count of 2 characters still holds.
    if (wholeEnd < byteCount) {
        bytes[wholeEnd] = '?';
        byteCount = wholeEnd + 1;
    }
    return characters;
}

size_t Utf8LengthOfUtf16(const wchar_t* units, size_t count)
{
    // The leading ASCII takes one byte per unit, so the same number serves as length and as
    // starting index.
    size_t length = AsciiLength(units, count);
    for (size_t i = length; i < count; ++i) {
        if (IsPairAt(units, i, count)) {
            length += 4;
            ++i;
        } else {
            // A surrogate without its partner is measured alone, as 3 bytes.
            length += Utf8CharLength(units[i]);
        }
    }
    return length;
}

size_t Utf16ToUtf8(const wchar_t* units, char* out, size_t& count)
{
    const char* const start = out;
    // On entry count holds the units, on return the characters. It falls by one for each pair, so
    // the loop needs its own copy.
    const size_t unitCount = count;
    for (size_t i = 0; i < unitCount;) {
        const size_t ascii = AsciiLength(units + i, unitCount - i);
        out = std::transform(units + i, units + i + ascii, out,
                             [](wchar_t unit) { return static_cast<char>(unit); });
        i += ascii;
        if (i == unitCount)
            break;
        char32_t codePoint = units[i];
        if (IsPairAt(units, i, unitCount)) {
            // D83D DE00 gives 0xF400 + 0x200 + 0x10000 = 0x1F600.
            codePoint = ((codePoint - 0xD800) << 10) + (units[++i] - 0xDC00) + 0x10000;
            --count;
        }
        ++i;
        out += EncodeUtf8Char(codePoint, out);
    }
    return out - start;
}

size_t Utf8ToUtf16(std::string_view utf8, wchar_t* out)
{
    const wchar_t* const start = out;
    // A byte of input yields at most one unit on average, even for pairs, so utf8.size() units are
    // room enough.
    WalkUtf8(
        utf8, [&](const char* ascii, size_t count) { out = std::copy_n(ascii, count, out); },
        [&](char32_t codePoint) {
            // Sequences of five or six bytes can decode to values beyond 0x10FFFF, which no pair
            // can hold; they become kReplacementCharacter.
            if (codePoint >= 0x10000 && codePoint < 0x110000) {
                *out++ = static_cast<wchar_t>(0xD800 + ((codePoint - 0x10000) >> 10));
                *out++ = static_cast<wchar_t>(0xDC00 + ((codePoint - 0x10000) & 0x3FF));
            } else {
                *out++ = static_cast<wchar_t>(codePoint < 0x10000 ? codePoint : kReplacementCharacter);
            }
        });
    return out - start;
}

size_t Utf8ToUtf32(std::string_view utf8, char32_t* out)
{
    const char32_t* const start = out;
    // Here values beyond 0x10FFFF are passed on unchanged, unlike in Utf8ToUtf16.
    WalkUtf8(
        utf8, [&](const char* ascii, size_t count) { out = std::copy_n(ascii, count, out); },
        [&](char32_t codePoint) { *out++ = codePoint; });
    return out - start;
}

size_t Utf32ToUtf8(const char32_t* codePoints, char* out, size_t count)
{
    const char* const start = out;
    for (size_t i = 0; i < count; ++i)
        out += EncodeUtf8Char(codePoints[i], out);
    return out - start;
}

}  // namespace Velmar
