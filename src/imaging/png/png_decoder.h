#pragma once
// Reads the framework's own pictures: PNG images of 8-bit samples into an image with a plane for each
// channel, red, green, blue (or grey) and, where the file has transparency, alpha. Checksums and chunks that
// say no more about the pixels are skipped.

#include "foundation/memory/block.h"
#include "imaging/pixmap/pixmap.h"
#include "imaging/png/png_rows.h"

#include <cstdint>
#include <memory>

namespace Velmar {

class CContainer;
class CMemoryContainer;

// Where the pixels of the image, or of one of the passes that a slowly loading image has, lie in it and in
// the data.
struct PNGPassLayout : PNGPass {
    uint32_t width;
    uint32_t height;
    uint64_t rowBytes;  // with the byte that names its filter

    uint64_t GetSize() const { return rowBytes * height; }
};

class CPNGDecoder {
public:
    // Throws what is wrong with the data, and answers null for a colour type that doesn't exist. Decode
    // begins where the container stands.
    std::unique_ptr<CMemoryPixmap> DecodeFromStart(CContainer& container);
    std::unique_ptr<CMemoryPixmap> Decode(CContainer& container);

private:
    struct Header {
        uint32_t width;
        uint32_t height;
        uint8_t bitDepth;
        uint8_t colourType;
        uint8_t compressionMethod;
        uint8_t filterMethod;
        uint8_t interlaceMethod;
    };

    void Reset() { *this = CPNGDecoder(); }
    static void CheckSignature(CContainer& container);
    void ReadHeader(CContainer& container);
    void SetLayouts();
    void ReadChunks(CContainer& container);
    void ReadPalette(CMemoryContainer& chunk);
    void ReadTransparency(CMemoryContainer& chunk);

    CMemoryBlock Inflate() const;
    void Reconstruct(uint8_t* data) const;
    std::unique_ptr<CMemoryPixmap> ConvertToPixmap(const uint8_t* data) const;
    void ConvertRows(const CPixelBuffer& buffer, const uint8_t* data, const PNGPassLayout& layout) const;

    Header m_header{};
    uint8_t m_channels = 0;
    PNGPassLayout m_passes[kPNGPassCount]{};  // the first is all there is, unless the image is interlaced
    uint8_t m_palette[4][256]{};              // red, green, blue and alpha
    bool m_hasTransparency = false;
    uint16_t m_transparentColour[3]{};
    CMemoryBlock m_imageData;
};

}  // namespace Velmar
