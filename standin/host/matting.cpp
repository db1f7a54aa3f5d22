#include "standin/host/matting.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace StandIn {

namespace {

template <typename Sample>
constexpr float kFull = 1;
template <>
constexpr float kFull<uint8_t> = 255;
template <>
constexpr float kFull<uint16_t> = 32768;

using Matte = std::array<float, 4>;  // 0 to 1

bool IsLab(ImageMode mode)
{
    return mode == kMode_LabColor || mode == kMode_Lab48;
}

Matte MatteOf(const Document& document, std::string_view handling)
{
    const float light = handling.ends_with("WhiteMat") ? 1 : 0;
    return IsLab(document.mode) ? Matte{light, 0.5f, 0.5f} : Matte{light, light, light, light};
}

template <typename Sample>
Sample FromShare(float share)
{
    if constexpr (std::is_same_v<Sample, float>)
        return share;
    else
        return static_cast<Sample>(std::clamp(share, 0.0f, 1.0f) * kFull<Sample> + 0.5f);
}

// The pixels of a layer: colour planes, then the transparency.
template <typename Sample>
class Layer {
public:
    explicit Layer(Picture& picture)
        : m_picture(picture)
        , m_colors(picture.planes - 1)
    {
    }

    template <typename Change>
    void ForEach(Change change)
    {
        Sample* pixel = m_picture.Row<Sample>(0);
        for (int64_t i = int64_t{m_picture.width} * m_picture.height; i > 0; --i, pixel += m_picture.planes)
            change(pixel);
    }

    void MixWith(const Matte& matte)
    {
        ForEach([&](Sample* pixel) {
            const float alpha = pixel[m_colors] / kFull<Sample>;
            for (int32_t plane = 0; plane < m_colors; ++plane) {
                const float color = pixel[plane] / kFull<Sample>;
                pixel[plane] = FromShare<Sample>(matte[plane] + (color - matte[plane]) * alpha);
            }
        });
    }

    void Unmix(const Matte& matte)
    {
        ForEach([&](Sample* pixel) {
            const float alpha = pixel[m_colors] / kFull<Sample>;
            for (int32_t plane = 0; plane < m_colors && alpha > 0; ++plane) {
                const float color = pixel[plane] / kFull<Sample>;
                pixel[plane] = FromShare<Sample>(matte[plane] + (color - matte[plane]) / alpha);
            }
        });
    }

    void ZapTo(const std::array<uint8_t, 4>& background)
    {
        ForEach([&](Sample* pixel) {
            for (int32_t plane = 0; plane < m_colors && pixel[m_colors] == 0; ++plane)
                pixel[plane] = FromShare<Sample>(background[plane] / 255.0f);
        });
    }

    // Transparent pixels take the colour of a visible neighbour in their row, empty rows that of a row beside
    // them.
    void Defringe()
    {
        int32_t lastVisible = -1;
        for (int32_t row = 0; row < m_picture.height; ++row) {
            if (DefringeRow(row)) {
                for (int32_t above = lastVisible < 0 ? 0 : row; above < row; ++above)
                    CopyColors(row, above);
                lastVisible = row;
            } else if (lastVisible >= 0) {
                CopyColors(lastVisible, row);
            }
        }
    }

    void MakeOpaque(const Rect32& area)
    {
        for (int32_t row = area.top; row < area.bottom; ++row) {
            for (int32_t column = area.left; column < area.right; ++column)
                At(row, column)[m_colors] = static_cast<Sample>(kFull<Sample>);
        }
    }

private:
    Sample* At(int32_t row, int32_t column)
    {
        return m_picture.Row<Sample>(row) + static_cast<ptrdiff_t>(column) * m_picture.planes;
    }

    // False when nothing in the row is visible.
    bool DefringeRow(int32_t row)
    {
        int32_t visible = -1;
        for (int32_t column = 0; column < m_picture.width; ++column) {
            if (At(row, column)[m_colors] != 0) {
                for (int32_t before = visible < 0 ? 0 : column; before < column; ++before)
                    std::copy_n(At(row, column), m_colors, At(row, before));
                visible = column;
            } else if (visible >= 0) {
                std::copy_n(At(row, visible), m_colors, At(row, column));
            }
        }
        return visible >= 0;
    }

    void CopyColors(int32_t fromRow, int32_t toRow)
    {
        for (int32_t column = 0; column < m_picture.width; ++column)
            std::copy_n(At(fromRow, column), m_colors, At(toRow, column));
    }

    Picture& m_picture;
    int32_t m_colors;
};

template <typename Sample>
void Prepare(std::string_view handling, const Document& document, Picture& picture)
{
    Layer<Sample> layer(picture);
    if (handling == "InDefringe")
        layer.Defringe();
    else if (handling == "InBackgroundZap")
        layer.ZapTo(document.background);
    else if (handling == "InWhiteMat" || handling == "InBlackMat")
        layer.MixWith(MatteOf(document, handling));
}

template <typename Sample>
void Restore(std::string_view handling, const Document& document, const Picture& prepared, Picture& picture)
{
    Layer<Sample> layer(picture);
    const Picture filtered = picture;
    if (handling == "OutWhiteMat" || handling == "OutBlackMat")
        layer.Unmix(MatteOf(document, handling));
    const size_t bytes = picture.PixelBytes();
    for (size_t at = 0; at < picture.samples.size(); at += bytes) {
        if (std::memcmp(&filtered.samples[at], &prepared.samples[at], bytes) == 0)
            std::memcpy(&picture.samples[at], &document.picture.samples[at], bytes);
    }
    if (handling == "OutFillMask")
        layer.MakeOpaque(document.FilterArea());
}

}  // namespace

void PrepareInput(std::string_view handling, const Document& document, Picture& layer)
{
    if (layer.depth == 8)
        Prepare<uint8_t>(handling, document, layer);
    else if (layer.depth == 16)
        Prepare<uint16_t>(handling, document, layer);
    else
        Prepare<float>(handling, document, layer);
}

bool IsBlank(const Document& document)
{
    const Picture& picture = document.picture;
    const Rect32 area = document.FilterArea();
    const size_t bytes = picture.depth / 8;
    for (int32_t row = area.top; row < area.bottom; ++row) {
        const uint8_t* transparency = picture.Row(row) + picture.PixelBytes() * (area.left + 1) - bytes;
        for (int32_t column = area.left; column < area.right;
             ++column, transparency += picture.PixelBytes()) {
            if (std::any_of(transparency, transparency + bytes, [](uint8_t byte) { return byte != 0; }))
                return false;
        }
    }
    return true;
}

void RestoreLayer(std::string_view handling, const Document& document, const Picture& prepared,
                  Picture& layer)
{
    if (layer.depth == 8)
        Restore<uint8_t>(handling, document, prepared, layer);
    else if (layer.depth == 16)
        Restore<uint16_t>(handling, document, prepared, layer);
    else
        Restore<float>(handling, document, prepared, layer);
}

}  // namespace StandIn
