#include "cropphotos/port_image.h"

namespace CropPhotos {

namespace {

Rect32 ToHost(const CropRect& rect)
{
    return {rect.top, rect.left, rect.bottom, rect.right};
}

CropRect FromHost(const Rect32& rect)
{
    return {rect.top, rect.left, rect.bottom, rect.right};
}

bool IsStop(int32_t answer)
{
    const auto code = static_cast<FourCharCode>(answer);
    return code == "STOP"_4cc || code == "stop"_4cc;
}

// The buffer as the host sees it, from the pixel at which the transfer begins.
PixelMemory MemoryFrom(const CropBuffer& buffer, const CropRect& part)
{
    return {.data = buffer.data,
            .rowBits = buffer.width * buffer.depth,
            .columnBits = buffer.depth,
            .bitOffset = (part.top * buffer.width + part.left) * buffer.depth,
            .depth = buffer.depth};
}

}  // namespace

CP8BitImage::CP8BitImage(const PortSuite* suite, int32_t planes, const CropRect& rect)
    : m_suite(suite)
    , m_bounds(rect)
    , m_ports(planes)
    , m_ownsPorts(true)
{
    const Rect32 bounds = ToHost(rect);
    for (ChannelPort& port : m_ports) {
        if (suite->create(&port, &bounds, 8, false) || !port) {
            port = nullptr;
            DisposeOfPorts();
            throw std::bad_alloc();
        }
    }
}

CP8BitImage::CP8BitImage(const PortSuite* suite, std::vector<ChannelPort> ports)
    : m_suite(suite)
    , m_ports(std::move(ports))
    , m_ownsPorts(false)
{
    Rect32 bounds = {};
    if (m_ports.empty() || suite->getPixelBounds(m_ports[0], 0, &bounds))
        throw kFailed;
    m_bounds = FromHost(bounds);
}

CP8BitImage::~CP8BitImage()
{
    if (m_ownsPorts)
        DisposeOfPorts();
}

void CP8BitImage::DisposeOfPorts()
{
    for (ChannelPort& port : m_ports) {
        if (port)
            m_suite->dispose(&port);
    }
}

DetectorCode CP8BitImage::GetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y, uint8_t* data,
                                    int32_t width, int32_t height, PaddingMode mode, uint8_t fill) const
{
    if (rect.Width() > width || rect.Height() > height)
        return kFailed;
    return ReadPortRect(m_suite, {width, height, 8, data}, m_ports[plane], x, y, rect, mode, fill);
}

DetectorCode CP8BitImage::SetPixels(int32_t plane, const CropRect& rect, int32_t x, int32_t y,
                                    const uint8_t* data, int32_t width, int32_t height)
{
    // The host only reads from it.
    return WritePortRect(m_suite, {width, height, 8, const_cast<uint8_t*>(data)}, rect, m_ports[plane], x, y);
}

DetectorCode ReadPortRect(const PortSuite* suite, const CropBuffer& buffer, ChannelPort port, int32_t x,
                          int32_t y, const CropRect& rect, PaddingMode mode, uint32_t fill)
{
    Rect32 bounds = {};
    if (suite->getPixelBounds(port, 0, &bounds))
        return kReadFailed;
    if (FromHost(bounds).IsEmpty())
        return kNoError;
    const CropRect asked = CropRect::Intersect(rect.MovedBy(x, y), FromHost(bounds));
    const CropRect part = asked.MovedBy(-x, -y);
    if (asked.IsEmpty() || !buffer.Rect().Contains(part))
        return kFailed;

    Rect32 given = ToHost(asked);
    const PixelMemory memory = MemoryFrom(buffer, part);
    if (const int32_t answer = suite->read(port, 0, &given, &memory))
        return IsStop(answer) ? kCancelled : kReadFailed;
    const CropRect read = CropRect::Intersect(FromHost(given), asked).MovedBy(-x, -y);
    if (read.IsEmpty())
        return kReadFailed;
    if (!read.Contains(rect))
        PadRequest(buffer, rect, read, mode, fill);
    return kNoError;
}

DetectorCode WritePortRect(const PortSuite* suite, const CropBuffer& buffer, const CropRect& rect,
                           ChannelPort port, int32_t x, int32_t y)
{
    Rect32 limits = {};
    if (suite->getWriteLimits(port, 0, &limits))
        return kWriteFailed;
    if (FromHost(limits).IsEmpty())
        return kNoError;
    const CropRect written = CropRect::Intersect(rect.MovedBy(x, y), FromHost(limits));
    const CropRect part = written.MovedBy(-x, -y);
    if (written.IsEmpty() || !buffer.Rect().Contains(part))
        return kFailed;
    const Rect32 hostRect = ToHost(written);
    const PixelMemory memory = MemoryFrom(buffer, part);
    if (const int32_t answer = suite->writeBaseLevel(port, &hostRect, &memory))
        return IsStop(answer) ? kCancelled : kWriteFailed;
    return kNoError;
}

DetectorCode CreatePortImage(int32_t planes, const CropRect& rect, const PortSuite* suite,
                             std::unique_ptr<An8BitImage>& image)
{
    try {
        image = std::make_unique<CP8BitImage>(suite, planes, rect);
        return kNoError;
    } catch (const std::bad_alloc&) {
        return kNoImage;
    }
}

CropBufferOwner AllocCropImage(int32_t width, int32_t height, int32_t depth, const BufferSuite* suite)
{
    if (!suite || depth < 8 || depth > 32)
        return nullptr;
    const int64_t size = static_cast<int64_t>(width) * height * (depth / 8);
    if (size > UINT32_MAX)
        return nullptr;
    CropBufferOwner buffer(new CropBuffer{width, height, depth, nullptr}, [suite](CropBuffer* released) {
        char* lent = static_cast<char*>(released->data);
        if (lent)
            suite->free(&lent);
        delete released;
    });
    buffer->data = suite->allocate(nullptr, static_cast<uint32_t>(size));
    return buffer->data ? std::move(buffer) : nullptr;
}

}  // namespace CropPhotos
