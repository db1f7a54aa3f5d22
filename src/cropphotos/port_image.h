#pragma once
// The detector's images and buffers as the host gives them: planes are channel ports, buffers are memory that
// the host lends.

#include "cropphotos/context.h"
#include "host/suites.h"

namespace CropPhotos {

using PortSuite = ChannelPortsSuite<2>;

// A port for each plane.
class CP8BitImage : public An8BitImage {
public:
    // Makes ports of its own. Throws std::bad_alloc when the host refuses.
    CP8BitImage(const PortSuite* suite, int32_t planes, const CropRect& rect);
    // Uses ports of the document. Throws kFailed when the host doesn't know them.
    CP8BitImage(const PortSuite* suite, std::vector<ChannelPort> ports);
    ~CP8BitImage() override;
    CP8BitImage(const CP8BitImage&) = delete;
    CP8BitImage& operator=(const CP8BitImage&) = delete;

    int32_t GetPlaneCount() const override { return static_cast<int32_t>(m_ports.size()); }
    CropRect GetBounds() const override { return m_bounds; }
    DetectorCode GetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y, uint8_t* data,
                           int32_t width, int32_t height, PaddingMode mode, uint8_t fill) const override;
    DetectorCode SetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y, const uint8_t* data,
                           int32_t width, int32_t height) override;

private:
    void DisposeOfPorts();

    const PortSuite* m_suite;
    CropRect m_bounds;
    std::vector<ChannelPort> m_ports;
    bool m_ownsPorts;
};

// Fills the part rect of the buffer, whose pixel (0, 0) is the port's (x, y), and pads what lies outside of
// the port. Without any pixels in the port the buffer stays as it is.
DetectorCode ReadPortRect(const PortSuite* suite, const CropBuffer& buffer, ChannelPort port, int32_t x,
                          int32_t y, const CropRect& rect, PaddingMode mode, uint32_t fill);
DetectorCode WritePortRect(const PortSuite* suite, const CropBuffer& buffer, const CropRect& rect,
                           ChannelPort port, int32_t x, int32_t y);

DetectorCode CreatePortImage(int32_t planes, const CropRect& rect, const PortSuite* suite,
                             std::unique_ptr<An8BitImage>& image);

// Null when the host has no memory, and for a depth that isn't 8 to 32 bits.
CropBufferOwner AllocCropImage(int32_t width, int32_t height, int32_t depth, const BufferSuite* suite);

}  // namespace CropPhotos
