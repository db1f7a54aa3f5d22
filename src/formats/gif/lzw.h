#pragma once
// GIF's compression of pixels: a code stands for a string of them that has come before. Both sides build the
// same table while they go. The first codes stand for single pixels, the two after them clear the table and
// end the data.

#include "formats/gif/codes.h"

#include <array>

namespace Project {

class GIFLzwCodec {
protected:
    static constexpr int32_t kNone = -1;
    static constexpr int32_t kMostCodeBits = 12;
    static constexpr int32_t kMostCodes = 1 << kMostCodeBits;

    // A string is the one of its prefix and a last pixel.
    struct Entry {
        int16_t prefix;
        uint8_t pixel;
    };

    void Start(int32_t rootBits);
    void ClearTable();
    void GrowWidth()
    {
        if (m_next == 1 << m_width && m_width < kMostCodeBits)
            ++m_width;
    }

    std::array<Entry, kMostCodes + 2> m_entries = {};
    int32_t m_rootBits = 0;
    int32_t m_clearCode = 0;
    int32_t m_endCode = 0;
    int32_t m_width = 0;         // of the next code
    int32_t m_next = 0;          // free entry
    int32_t m_previous = kNone;  // code
};

class GIFLzwEncoder : private GIFLzwCodec {
public:
    void Start(HostFile& file, int32_t rootBits);
    void Encode(const uint8_t* pixels, int32_t count);
    void Finish();

private:
    static constexpr int32_t kSlots = 8191;  // a prime, so that every step reaches all of them
    static constexpr int32_t kFullTable = 4093;

    int32_t Find(uint8_t pixel);  // the previous string with the pixel; kNone makes room for it in the slots
    void AddOrClear(uint8_t pixel);
    void AddEntry(uint8_t pixel);

    GIFCodeWriter m_codes;
    std::array<uint16_t, kSlots> m_slots = {};  // entries by their content; 0 is free
};

class GIFLzwDecoder : private GIFLzwCodec {
public:
    void Start(HostFile& file, int32_t rootBits);
    // After the end of the data, or a code that can't be, all pixels are 0.
    void Decode(uint8_t* pixels, int32_t count);
    // Leaves the file behind the data, however much of them was needed.
    void Finish() { m_codes.SkipRest(); }

    bool IsCutOff() const { return m_codes.IsCutOff(); }
    bool HasMetBadCode() const { return m_hasMetBadCode; }

private:
    bool ReadString();
    void AddEntry(int32_t string);
    void TurnRound(int32_t code);

    GIFCodeReader m_codes;
    bool m_hasEnded = false;
    bool m_hasMetBadCode = false;
    int32_t m_position = kNone;  // entry whose pixel comes next
    int32_t m_passed = kNone;    // the one before it
};

}  // namespace Project
