#pragma once
// How the photo detector sees pixels: through An8BitImage, one plane and one rectangle at a time, copied into
// plain buffers. No image is ever held whole.

#include "cropphotos/geometry.h"

namespace CropPhotos {

// Every stage of the detector returns one of these.
enum DetectorCode : int32_t {
    kNoError = 0,
    kFailed = 1,
    kNoImage = 2,  // no port for a working image
    kReadFailed = 3,
    kWriteFailed = 4,
    kNoMemory = 5,
    kCancelled = 6,
    kBufferTooSmall = 10,  // not even one row or column of a region fits
};

// What stands in the pixels of a request that lie outside of the image.
enum PaddingMode : int32_t {
    kPad_Mirror = 0,  // about the edge pixel, which is not repeated; 0 beyond the mirrored part
    kPad_Replicate = 1,
    kPad_Constant = 2,
};

// Rows of samples without gaps between them. It doesn't own its memory.
struct CropBuffer {
    int32_t width = 0;
    int32_t height = 0;
    int32_t depth = 8;  // bits a sample: 8, 16 or 32
    void* data = nullptr;

    template <typename Sample>
    Sample* Row(int32_t row) const
    {
        return static_cast<Sample*>(data) + static_cast<ptrdiff_t>(row) * width;
    }
    uint8_t* Bytes(int32_t row = 0) const { return Row<uint8_t>(row); }
    uint16_t* Shorts(int32_t row = 0) const { return Row<uint16_t>(row); }
    int32_t* Words(int32_t row = 0) const { return Row<int32_t>(row); }

    CropRect Rect() const { return {0, 0, height, width}; }

    // The same memory in another shape; it must not hold more samples than Capacity.
    CropBuffer WithShape(int32_t newWidth, int32_t newHeight) const
    {
        return {newWidth, newHeight, depth, data};
    }
    int32_t Capacity() const { return width * height; }
};

// Planes of 8-bit samples.
class An8BitImage {
public:
    virtual ~An8BitImage() = default;

    virtual int32_t GetPlaneCount() const = 0;
    virtual CropRect GetBounds() const = 0;

    // Fills the part rect of a buffer of width x height bytes, whose first pixel stands for the image's (x,
    // y). What lies outside of the image is padded; a rect that lies outside altogether is a failure.
    virtual DetectorCode GetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y, uint8_t* data,
                                   int32_t width, int32_t height, PaddingMode mode = kPad_Mirror,
                                   uint8_t fill = 0) const = 0;
    // Writes the part rect of the buffer into the plane.
    virtual DetectorCode SetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y,
                                   const uint8_t* data, int32_t width, int32_t height) = 0;
};

// Completes a request of which only a part could be read; both are in the buffer's own coordinates. The side
// bands come first, so the corners repeat what the sides have got.
void PadRequest(const CropBuffer& buffer, const CropRect& request, const CropRect& read, PaddingMode mode,
                uint32_t fill);

}  // namespace CropPhotos
