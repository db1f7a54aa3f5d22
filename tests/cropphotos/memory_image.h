#pragma once
// The detector's images and buffers without a host: planes in memory.

#include "cropphotos/context.h"
#include "standin/host/picture.h"

#include <algorithm>
#include <string_view>

class MemoryImage : public CropPhotos::An8BitImage {
public:
    MemoryImage(int32_t planes, const CropPhotos::CropRect& bounds)
        : m_bounds(bounds)
        , m_planes(planes, std::vector<uint8_t>(static_cast<size_t>(bounds.Width()) * bounds.Height()))
    {
    }

    // Some planes of a picture; deeper samples lose their lower bits.
    MemoryImage(const StandIn::Picture& picture, int32_t firstPlane, int32_t planes)
        : MemoryImage(planes, {0, 0, picture.height, picture.width})
    {
        const StandIn::Picture bytes = StandIn::ConvertDepth(picture, 8);
        for (int32_t plane = 0; plane < planes; ++plane) {
            for (size_t i = 0; i < m_planes[plane].size(); ++i)
                m_planes[plane][i] = bytes.samples[i * bytes.planes + firstPlane + plane];
        }
    }

    // One plane from a drawing: a digit is itself times ten, anything else 0.
    explicit MemoryImage(const std::vector<std::string_view>& rows)
        : MemoryImage(1, {0, 0, static_cast<int32_t>(rows.size()), static_cast<int32_t>(rows[0].size())})
    {
        for (int32_t y = 0; y < m_bounds.bottom; ++y) {
            for (int32_t x = 0; x < m_bounds.right; ++x)
                At(x, y) = rows[y][x] >= '0' && rows[y][x] <= '9' ? (rows[y][x] - '0') * 10 : 0;
        }
    }

    const std::vector<uint8_t>& Plane(int32_t plane = 0) const { return m_planes[plane]; }
    uint8_t& At(int32_t x, int32_t y, int32_t plane = 0) { return *Pixel(plane, x, y); }

    int32_t GetPlaneCount() const override { return static_cast<int32_t>(m_planes.size()); }
    CropPhotos::CropRect GetBounds() const override { return m_bounds; }

    CropPhotos::DetectorCode GetPixels(int32_t plane, const CropPhotos::CropRect& rect, int32_t x, int32_t y,
                                       uint8_t* data, int32_t width, int32_t height,
                                       CropPhotos::PaddingMode mode, uint8_t fill) const override
    {
        const auto inside = CropPhotos::CropRect::Intersect(rect.MovedBy(x, y), m_bounds);
        if (inside.IsEmpty() || rect.Width() > width || rect.Height() > height)
            return CropPhotos::kFailed;
        const CropPhotos::CropBuffer buffer = {width, height, 8, data};
        for (int32_t row = inside.top; row < inside.bottom; ++row)
            std::copy_n(Pixel(plane, inside.left, row), inside.Width(),
                        buffer.Bytes(row - y) + inside.left - x);
        CropPhotos::PadRequest(buffer, rect, inside.MovedBy(-x, -y), mode, fill);
        return CropPhotos::kNoError;
    }

    CropPhotos::DetectorCode SetPixels(int32_t plane, const CropPhotos::CropRect& rect, int32_t x, int32_t y,
                                       const uint8_t* data, int32_t width, int32_t) override
    {
        const auto inside = CropPhotos::CropRect::Intersect(rect.MovedBy(x, y), m_bounds);
        if (inside.IsEmpty())
            return CropPhotos::kFailed;
        for (int32_t row = inside.top; row < inside.bottom; ++row)
            std::copy_n(data + static_cast<ptrdiff_t>(row - y) * width + inside.left - x, inside.Width(),
                        Pixel(plane, inside.left, row));
        return CropPhotos::kNoError;
    }

private:
    uint8_t* Pixel(int32_t plane, int32_t x, int32_t y) const
    {
        const size_t index = static_cast<size_t>(y - m_bounds.top) * m_bounds.Width() + (x - m_bounds.left);
        return const_cast<uint8_t*>(m_planes[plane].data() + index);
    }

    CropPhotos::CropRect m_bounds;
    std::vector<std::vector<uint8_t>> m_planes;
};

// A buffer with memory of its own.
class OwnBuffer : public CropPhotos::CropBuffer {
public:
    OwnBuffer(int32_t width, int32_t height, int32_t depth = 8)
        : CropBuffer{width, height, depth, nullptr}
        , m_bytes(static_cast<size_t>(width) * height * depth / 8)
    {
        data = m_bytes.data();
    }
    OwnBuffer(const OwnBuffer&) = delete;
    OwnBuffer& operator=(const OwnBuffer&) = delete;

private:
    std::vector<uint8_t> m_bytes;
};

// Images and buffers as the detector asks for them.
inline CropPhotos::DetectorResources MemoryResources()
{
    using namespace CropPhotos;
    return {.createImage =
                [](int32_t planes, const CropRect& rect, std::unique_ptr<An8BitImage>& image) {
                    image = std::make_unique<MemoryImage>(planes, rect);
                    return kNoError;
                },
            .allocateBuffer =
                [](int32_t width, int32_t height, int32_t depth) {
                    void* const data = ::operator new(static_cast<size_t>(width) * height * depth / 8);
                    return CropBufferOwner(new CropBuffer{width, height, depth, data},
                                           [](CropBuffer* buffer) {
                                               ::operator delete(buffer->data);
                                               delete buffer;
                                           });
                }};
}
