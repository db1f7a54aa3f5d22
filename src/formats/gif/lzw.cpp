#include "formats/gif/lzw.h"

#include <algorithm>
#include <utility>

namespace Project {

void GIFLzwCodec::Start(int32_t rootBits)
{
    m_rootBits = rootBits;
    m_clearCode = 1 << rootBits;
    m_endCode = m_clearCode + 1;
    for (int32_t code = 0; code <= m_endCode; ++code)
        m_entries[code] = {kNone, static_cast<uint8_t>(code)};
    ClearTable();
}

void GIFLzwCodec::ClearTable()
{
    m_width = m_rootBits + 1;
    m_next = m_endCode + 1;
    m_previous = kNone;
}

void GIFLzwEncoder::Start(HostFile& file, int32_t rootBits)
{
    GIFLzwCodec::Start(rootBits);
    m_codes = GIFCodeWriter(file);
    m_slots = {};
    m_codes.WriteCode(m_clearCode, m_width);
}

void GIFLzwEncoder::Encode(const uint8_t* pixels, int32_t count)
{
    for (const uint8_t* pixel = pixels; pixel < pixels + count; ++pixel) {
        const int32_t longer = m_previous == kNone ? *pixel : Find(*pixel);
        if (longer == kNone) {
            m_codes.WriteCode(m_previous, m_width);
            AddOrClear(*pixel);
        }
        m_previous = longer == kNone ? *pixel : longer;
    }
}

int32_t GIFLzwEncoder::Find(uint8_t pixel)
{
    int32_t slot = pixel * 32;
    while (true) {
        slot = (slot + m_previous + 1) % kSlots;
        const uint16_t code = m_slots[slot];
        if (code == 0) {
            m_slots[slot] = static_cast<uint16_t>(m_next);
            return kNone;
        }
        if (m_entries[code].prefix == m_previous && m_entries[code].pixel == pixel)
            return code;
    }
}

void GIFLzwEncoder::AddOrClear(uint8_t pixel)
{
    if (m_next < kFullTable) {
        AddEntry(pixel);
        return;
    }
    m_codes.WriteCode(m_clearCode, m_width);
    m_slots = {};
    ClearTable();
}

// The decoder is one entry behind, so the width grows before this one counts.
void GIFLzwEncoder::AddEntry(uint8_t pixel)
{
    m_entries[m_next] = {static_cast<int16_t>(m_previous), pixel};
    GrowWidth();
    ++m_next;
}

void GIFLzwEncoder::Finish()
{
    if (m_previous != kNone) {
        m_codes.WriteCode(m_previous, m_width);
        AddEntry(0);  // as the decoder does, for the end code's width
    }
    m_codes.WriteCode(m_endCode, m_width);
    m_codes.Finish();
}

void GIFLzwDecoder::Start(HostFile& file, int32_t rootBits)
{
    GIFLzwCodec::Start(rootBits);
    m_codes = GIFCodeReader(file);
    m_hasEnded = m_hasMetBadCode = false;
    m_position = kNone;
}

void GIFLzwDecoder::Decode(uint8_t* pixels, int32_t count)
{
    for (uint8_t* pixel = pixels; pixel < pixels + count; ++pixel) {
        if (m_position == kNone && !ReadString()) {
            std::fill(pixel, pixels + count, uint8_t{0});
            return;
        }
        // Behind the position, the table becomes what it was.
        Entry& entry = m_entries[m_position];
        const int32_t next = std::exchange(entry.prefix, static_cast<int16_t>(m_passed));
        m_passed = std::exchange(m_position, next);
        *pixel = entry.pixel;
    }
}

bool GIFLzwDecoder::ReadString()
{
    if (m_hasEnded)
        return false;
    int32_t code = m_codes.ReadCode(m_width);
    while (code == m_clearCode) {
        ClearTable();
        code = m_codes.ReadCode(m_width);
    }
    // The next entry may be used already: it is the previous string with its own first pixel at its end.
    const bool canAdd = m_previous != kNone && m_next < kMostCodes;
    m_hasMetBadCode = code > m_next || (code == m_next && !canAdd);
    m_hasEnded = m_hasMetBadCode || code == m_endCode || code == GIFCodeReader::kNone;
    if (m_hasEnded)
        return false;
    if (canAdd)
        AddEntry(code == m_next ? m_previous : code);
    TurnRound(code);
    m_previous = code;
    return true;
}

// The previous string with the first pixel of the given one.
void GIFLzwDecoder::AddEntry(int32_t string)
{
    while (m_entries[string].prefix != kNone)
        string = m_entries[string].prefix;
    m_entries[m_next++] = {static_cast<int16_t>(m_previous), m_entries[string].pixel};
    GrowWidth();
}

// Entries lead from a string's last pixel to its first. Turned round, they give the pixels in their order
// without a copy.
void GIFLzwDecoder::TurnRound(int32_t code)
{
    m_position = m_passed = kNone;
    while (code != kNone) {
        const int32_t before = std::exchange(m_entries[code].prefix, static_cast<int16_t>(m_position));
        m_position = std::exchange(code, before);
    }
}

}  // namespace Project
