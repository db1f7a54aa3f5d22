#include "formats/gif/codes.h"

namespace Project {

int32_t GIFNextSubBlock(HostFile& file)
{
    const uint8_t size = file.ReadByte();
    if (size != kGIF_Trailer || size <= file.Left())
        return size;
    file.Skip(-1);  // The last sub-block was left out, and this is the trailer.
    return 0;
}

void GIFSkipSubBlocks(HostFile& file)
{
    while (const int32_t size = GIFNextSubBlock(file))
        file.Skip(size);
}

int32_t GIFCodeReader::ReadCode(int32_t width)
{
    while (m_bitCount < width) {
        if (m_left == 0) {
            m_left = m_hasEnded ? 0 : GIFNextSubBlock(*m_file);
            m_hasEnded = m_left == 0;
        }
        if (m_hasEnded) {
            m_isCutOff = true;
            return kNone;
        }
        m_bits |= uint32_t{m_file->ReadByte()} << m_bitCount;
        m_bitCount += 8;
        --m_left;
    }
    const auto code = static_cast<int32_t>(m_bits & ((1u << width) - 1));
    m_bits >>= width;
    m_bitCount -= width;
    return code;
}

void GIFCodeReader::SkipRest()
{
    m_file->Skip(m_left);
    if (!m_hasEnded)
        GIFSkipSubBlocks(*m_file);
    m_left = 0;
    m_hasEnded = true;
}

void GIFCodeWriter::WriteCode(int32_t code, int32_t width)
{
    m_bits |= static_cast<uint32_t>(code) << m_bitCount;
    m_bitCount += width;
    WriteBytes();
}

void GIFCodeWriter::Finish()
{
    m_bitCount = (m_bitCount + 7) / 8 * 8;
    WriteBytes();
    if (m_size > 0)
        WriteSubBlock();
    m_file->WriteByte(0);
}

void GIFCodeWriter::WriteBytes()
{
    for (; m_bitCount >= 8; m_bitCount -= 8) {
        m_subBlock[m_size++] = static_cast<uint8_t>(m_bits);
        m_bits >>= 8;
        if (m_size == m_subBlock.size())
            WriteSubBlock();
    }
}

void GIFCodeWriter::WriteSubBlock()
{
    m_file->WriteByte(m_size);
    m_file->Write(m_subBlock.data(), m_size);
    m_size = 0;
}

}  // namespace Project
