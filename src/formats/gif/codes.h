#pragma once
// The codes of GIF's compression in the file: bits from the lowest on, in data sub-blocks of at most 255
// bytes that each begin with their size. One of size 0 ends them.

#include "formats/common/file.h"

#include <array>

namespace Project {

constexpr uint8_t kGIF_Trailer = 0x3B;  // the block that ends the file

// The size of the next sub-block; 0 when there are no more.
int32_t GIFNextSubBlock(HostFile& file);
void GIFSkipSubBlocks(HostFile& file);

class GIFCodeReader {
public:
    GIFCodeReader() = default;
    explicit GIFCodeReader(HostFile& file)
        : m_file(&file)
    {
    }

    static constexpr int32_t kNone = -1;
    int32_t ReadCode(int32_t width);  // kNone when the sub-blocks have ended before it
    bool IsCutOff() const { return m_isCutOff; }
    void SkipRest();

private:
    HostFile* m_file = nullptr;
    uint32_t m_bits = 0;
    int32_t m_bitCount = 0;
    int32_t m_left = 0;  // bytes of the sub-block
    bool m_hasEnded = false;
    bool m_isCutOff = false;
};

class GIFCodeWriter {
public:
    GIFCodeWriter() = default;
    explicit GIFCodeWriter(HostFile& file)
        : m_file(&file)
    {
    }

    void WriteCode(int32_t code, int32_t width);
    void Finish();

private:
    void WriteBytes();  // those that are complete
    void WriteSubBlock();

    HostFile* m_file = nullptr;
    uint32_t m_bits = 0;
    int32_t m_bitCount = 0;
    std::array<uint8_t, 255> m_subBlock = {};
    uint8_t m_size = 0;
};

}  // namespace Project
