/*
 * Packs bytes into repeats and literals and unpacks them again. A code byte below 128 stands
 * before code + 1 literal bytes, one above 128 before a single byte to repeat 257 - code times,
 * and 128 itself is passed over. The encoder writes through a bare pointer, so the caller must
 * provide room for the longest result.
 */
#include "foundation/stream/pack_bits.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr size_t kLongestRun = 128;
constexpr uint8_t kNoOperation = 128;

// The count must lie from 2 to 128: 3 gives the code 254 and 128 gives 129, while 1 would wrap to
// 0, which announces a literal.
uint8_t* WriteRepeat(uint8_t* out, size_t count, uint8_t byte)
{
    *out++ = static_cast<uint8_t>(257 - count);
    *out++ = byte;
    return out;
}

uint8_t* WriteLiterals(uint8_t* out, std::span<const uint8_t> bytes)
{
    while (!bytes.empty()) {
        const size_t count = std::min(bytes.size(), kLongestRun);
        // Two equal bytes take 2 bytes as a repeat but 3 as literals. Only the last piece can be
        // this short, so returning here drops nothing.
        if (count == 2 && bytes[0] == bytes[1])
            return WriteRepeat(out, count, bytes[0]);
        *out++ = static_cast<uint8_t>(count - 1);
        out = std::copy_n(bytes.begin(), count, out);
        bytes = bytes.subspan(count);
    }
    return out;
}

size_t MeasureRun(std::span<const uint8_t> bytes)
{
    bytes = bytes.first(std::min(bytes.size(), kLongestRun));
    return std::ranges::find_if(bytes, [=](uint8_t byte) { return byte != bytes[0]; }) - bytes.begin();
}

}  // namespace

size_t PackBitsEncode(std::span<const uint8_t> source, uint8_t* out)
{
    const uint8_t* const start = out;
    size_t literals = 0;
    while (literals < source.size()) {
        const size_t run = MeasureRun(source.subspan(literals));
        // A run of 2 joins the literals, since breaking them off for it saves nothing.
        if (run < 3) {
            literals += run;
            continue;
        }
        out = WriteRepeat(WriteLiterals(out, source.first(literals)), run, source[literals]);
        source = source.subspan(literals + run);
        literals = 0;
    }
    return WriteLiterals(out, source) - start;
}

size_t PackBitsDecode(std::span<const uint8_t> source, std::span<uint8_t> out)
{
    size_t used = 0;
    while (!out.empty() && used < source.size()) {
        const uint8_t code = source[used++];
        if (code == kNoOperation)
            continue;
        const bool isRepeat = code > kNoOperation;
        const auto data = source.subspan(used);
        const size_t count = std::min<size_t>(isRepeat ? 257 - code : code + 1, out.size());
        if (isRepeat && !data.empty()) {
            std::fill_n(out.begin(), count, data[0]);
            out = out.subspan(count);
            ++used;
        } else if (!isRepeat) {
            // With code 4 and only 3 bytes left, those 3 are copied and the loop ends.
            const size_t present = std::min(count, data.size());
            std::copy_n(data.begin(), present, out.begin());
            out = out.subspan(present);
            used += present;
        }
    }
    return used;
}

}  // namespace Velmar
