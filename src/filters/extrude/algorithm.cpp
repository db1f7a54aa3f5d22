#include "filters/common/fixed_point.h"
#include "filters/extrude/globals.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

constexpr int32_t kLargestHeight = 255;

// Moves a place away from the centre, the farther the higher a block is.
class Perspective {
public:
    Perspective(const ExtrudeScene& scene, int32_t height)
        : m_middleRow(scene.height / 2)
        , m_middleColumn(scene.width / 2)
        , m_factor(kFixedOne + FixMul(scene.parameters.depth * height, kFixedOne * 13 / 8))
    {
    }

    int32_t Row(int32_t row) const { return m_middleRow + Stretch(row - m_middleRow); }
    int32_t Column(int32_t column) const { return m_middleColumn + Stretch(column - m_middleColumn); }

private:
    int32_t Stretch(int64_t distance) const { return static_cast<int32_t>(distance * m_factor >> 16); }

    int32_t m_middleRow;
    int32_t m_middleColumn;
    Fixed m_factor;
};

PixelSpan ColumnsWithin(const ExtrudeScene& scene, int32_t left, int32_t right)
{
    return {std::max(left, 0), std::min(right, scene.width)};
}

void FindAverage(const ExtrudeScene& scene, const ExtrudeBand& source, ExtrudeBlock& block)
{
    const int32_t size = scene.parameters.size;
    const PixelSpan columns = ColumnsWithin(scene, block.column, block.column + size);
    const int32_t firstRow = std::max(block.row, 0);
    const int32_t endRow = std::min(block.row + size, scene.height);
    const int32_t count = columns.Count() * (endRow - firstRow);
    for (int32_t plane = 0; plane < scene.planes; ++plane) {
        int32_t sum = 0;
        for (int32_t row = firstRow; row < endRow; ++row) {
            const uint8_t* samples = source.pixels.Row<uint8_t>(row - source.firstRow) + plane;
            for (int32_t column = columns.first; column < columns.end; ++column)
                sum += samples[column * source.pixels.columnBytes];
        }
        block.colour[plane] = static_cast<uint8_t>(sum / count);
    }
}

int32_t HeightOf(const ExtrudeScene& scene, const uint8_t* colour)
{
    if (scene.planes == 1)
        return colour[0];
    const int32_t average = (colour[0] + colour[1] + (scene.planes > 2 ? colour[2] : 0)) / 3;
    return scene.planes == 4 ? average * colour[3] >> 8 : average;
}

struct Shade {
    int32_t multiplier;
    int32_t divisor;
};

void AddSide(const ExtrudeScene& scene, ExtrudeBlock& block, const ExtrudePolygon& polygon,
             const Shade& shade)
{
    ExtrudeSide& side = block.sides[block.sideCount++];
    side.polygon = polygon;
    for (int32_t plane = 0; plane < scene.planes; ++plane)
        side.colour[plane] =
            static_cast<uint8_t>(std::min(block.colour[plane] * shade.multiplier / shade.divisor, 255));
}

void Include(Rect32& area, const Rect32& part)
{
    area = {std::min(area.top, part.top), std::min(area.left, part.left), std::max(area.bottom, part.bottom),
            std::max(area.right, part.right)};
}

void ShapeCuboid(const ExtrudeScene& scene, const Rect32& square, ExtrudeBlock& block)
{
    const Perspective perspective(scene, block.height);
    const int32_t size = scene.parameters.size;
    Rect32& face = block.face;
    face.top = perspective.Row(square.top);
    face.left = perspective.Column(square.left);
    face.bottom = scene.parameters.hasSolidFaces ? perspective.Row(square.bottom) : face.top + size;
    face.right = scene.parameters.hasSolidFaces ? perspective.Column(square.right) : face.left + size;
    Include(block.area, face);

    using Corner = ExtrudePolygon::Corner;
    const Corner topLeft = {square.left, square.top};
    const Corner topRight = {square.right, square.top};
    const Corner bottomLeft = {square.left, square.bottom};
    const Corner bottomRight = {square.right, square.bottom};
    const Corner faceTopLeft = {face.left, face.top};
    const Corner faceTopRight = {face.right, face.top};
    const Corner faceBottomLeft = {face.left, face.bottom};
    const Corner faceBottomRight = {face.right, face.bottom};
    if (square.left < face.left)
        AddSide(scene, block, {faceTopLeft, topLeft, bottomLeft, faceBottomLeft}, {15, 16});
    if (face.right < square.right)
        AddSide(scene, block, {faceTopRight, faceBottomRight, bottomRight, topRight}, {7, 8});
    if (square.top < face.top)
        AddSide(scene, block, {faceTopLeft, faceTopRight, topRight, topLeft}, {9, 8});
    if (face.bottom < square.bottom)
        AddSide(scene, block, {faceBottomLeft, bottomLeft, bottomRight, faceBottomRight}, {13, 16});
}

void ShapePyramid(const ExtrudeScene& scene, const Rect32& square, ExtrudeBlock& block)
{
    const Perspective perspective(scene, block.height);
    const int32_t half = scene.parameters.size / 2;
    const ExtrudePolygon::Corner apex = {perspective.Column(square.left + half),
                                         perspective.Row(square.top + half)};
    Include(block.area, {apex.row, apex.column, apex.row, apex.column});

    const ExtrudePolygon::Corner topLeft = {square.left, square.top};
    const ExtrudePolygon::Corner topRight = {square.right, square.top};
    const ExtrudePolygon::Corner bottomLeft = {square.left, square.bottom};
    const ExtrudePolygon::Corner bottomRight = {square.right, square.bottom};
    const int32_t height = block.height;
    if (square.left < apex.column)
        AddSide(scene, block, {topLeft, bottomLeft, apex}, {1020 - height, 1020});
    if (apex.column < square.right)
        AddSide(scene, block, {topRight, apex, bottomRight}, {640 - height, 640});
    if (square.top < apex.row)
        AddSide(scene, block, {apex, topRight, topLeft}, {765 + height, 765});
    if (apex.row < square.bottom)
        AddSide(scene, block, {apex, bottomLeft, bottomRight}, {510 - height, 510});
}

// A block is also incomplete where its edge is the image's.
bool IsIncomplete(const ExtrudeScene& scene, const Rect32& area)
{
    return area.left < 0 || area.top < 0 || area.right >= scene.width || area.bottom >= scene.height;
}

template <int32_t kPlanes>
void CopySamples(const uint8_t* from, uint8_t* to)
{
    std::memcpy(to, from, kPlanes);
}

template <int32_t kPlanes>
void MixSamples(const uint8_t* upper, int32_t alpha, uint8_t* lower)
{
    for (int32_t plane = 0; plane < kPlanes; ++plane)
        lower[plane] = static_cast<uint8_t>((upper[plane] * alpha + lower[plane] * (255 - alpha)) >> 8);
}

// A part of a row on which the sides of a block are joined before they cover the image.
class SidePixels {
public:
    static constexpr int32_t kMaximumCount = 512;

    explicit SidePixels(const PixelSpan& columns)
        : m_columns(columns)
        , m_covered{columns.end, columns.first}
    {
        std::fill_n(m_alpha, columns.Count(), uint8_t{0});
    }

    void Add(const ExtrudeSide& side, int32_t row)
    {
        uint8_t coverage[kMaximumCount];
        const PixelSpan covered = side.polygon.CoverRow(row, m_columns, coverage);
        if (covered.Count() == 0)
            return;
        m_covered = {std::min(m_covered.first, covered.first), std::max(m_covered.end, covered.end)};
        for (int32_t i = covered.first - m_columns.first; i < covered.end - m_columns.first; ++i)
            Add(side.colour, coverage[i], i);
    }

    template <int32_t kPlanes>
    void Paint(uint8_t* destination, int32_t columnBytes) const
    {
        for (int32_t i = m_covered.first - m_columns.first; i < m_covered.end - m_columns.first; ++i) {
            uint8_t* samples = destination + (m_columns.first + i) * columnBytes;
            if (m_alpha[i] == 255)
                CopySamples<kPlanes>(m_samples[i], samples);
            else if (m_alpha[i])
                MixSamples<kPlanes>(m_samples[i], m_alpha[i], samples);
        }
    }

private:
    void Add(const uint8_t* colour, int32_t coverage, int32_t i)
    {
        if (coverage == 0)
            return;
        if (coverage == 255 || m_alpha[i] == 0) {
            CopySamples<kExtrudePlanes>(colour, m_samples[i]);
            m_alpha[i] = static_cast<uint8_t>(coverage);
        } else {
            MixSamples<kExtrudePlanes>(colour, coverage, m_samples[i]);
            m_alpha[i] = static_cast<uint8_t>(std::min(m_alpha[i] + coverage, 255));
        }
    }

    PixelSpan m_columns;
    PixelSpan m_covered;
    uint8_t m_alpha[kMaximumCount];
    uint8_t m_samples[kMaximumCount][kExtrudePlanes];
};

template <int32_t kPlanes>
class BlockPainter {
public:
    BlockPainter(const ExtrudeScene& scene, const ExtrudeBand& source, const ExtrudeBlock& block,
                 int32_t columnBytes)
        : m_scene(scene)
        , m_source(source)
        , m_block(block)
        , m_columnBytes(columnBytes)
    {
    }

    void PaintRow(int32_t row, uint8_t* pixels) const
    {
        if (row >= m_block.face.top && row < m_block.face.bottom)
            PaintFace(row, pixels);
        const PixelSpan columns = ColumnsWithin(m_scene, m_block.area.left, m_block.area.right);
        for (int32_t first = columns.first; first < columns.end; first += SidePixels::kMaximumCount)
            PaintSides(row, {first, std::min(first + SidePixels::kMaximumCount, columns.end)}, pixels);
    }

private:
    void PaintFace(int32_t row, uint8_t* pixels) const
    {
        const PixelSpan columns = ColumnsWithin(m_scene, m_block.face.left, m_block.face.right);
        if (m_block.copiesFace) {
            CopyFace(row, columns, pixels);
            return;
        }
        for (int32_t column = columns.first; column < columns.end; ++column)
            CopySamples<kPlanes>(m_block.colour, pixels + column * m_columnBytes);
    }

    // The square of the image becomes the front face, as far as both lie in the image.
    void CopyFace(int32_t row, const PixelSpan& columns, uint8_t* pixels) const
    {
        const int32_t sourceRow = m_block.row + row - m_block.face.top;
        if (sourceRow >= m_scene.height)
            return;
        const int32_t sourceBytes = m_source.pixels.columnBytes;
        const int32_t shift = m_block.column - m_block.face.left;
        const int32_t end = std::min(columns.end, m_scene.width - shift);
        const uint8_t* source =
            m_source.pixels.Row<uint8_t>(sourceRow - m_source.firstRow) + shift * sourceBytes;
        if (sourceBytes == kPlanes && m_columnBytes == kPlanes) {  // no other planes between
            std::copy(source + columns.first * kPlanes, source + std::max(columns.first, end) * kPlanes,
                      pixels + columns.first * kPlanes);
            return;
        }
        for (int32_t column = columns.first; column < end; ++column)
            CopySamples<kPlanes>(source + column * sourceBytes, pixels + column * m_columnBytes);
    }

    void PaintSides(int32_t row, const PixelSpan& columns, uint8_t* pixels) const
    {
        SidePixels sides(columns);
        for (int32_t index = 0; index < m_block.sideCount; ++index)
            sides.Add(m_block.sides[index], row);
        sides.Paint<kPlanes>(pixels, m_columnBytes);
    }

    const ExtrudeScene& m_scene;
    const ExtrudeBand& m_source;
    const ExtrudeBlock& m_block;
    int32_t m_columnBytes;
};

template <int32_t kPlanes>
void PaintBlock(const ExtrudeScene& scene, const ExtrudeBand& source, const ExtrudeBlock& block,
                const ExtrudeBand& destination)
{
    const BlockPainter<kPlanes> painter(scene, source, block, destination.pixels.columnBytes);
    const int32_t endRow = std::min(block.area.bottom, destination.endRow);
    for (int32_t row = std::max(block.area.top, destination.firstRow); row < endRow; ++row)
        painter.PaintRow(row, destination.pixels.Row<uint8_t>(row - destination.firstRow));
}

}  // namespace

PixelSpan ExtrudeScene::RowsReachedFrom(const PixelSpan& rows) const
{
    const Perspective highest(*this, kLargestHeight);
    return {std::max(std::min(rows.first, highest.Row(rows.first)), 0),
            std::min(std::max(rows.end, highest.Row(rows.end)), height)};
}

ExtrudeOrder::ExtrudeOrder(int32_t length, int32_t size)
    : m_size(size)
{
    const int32_t rest = length / 2 % size;
    m_first = rest ? rest - size : 0;
    m_count = (length - m_first + size - 1) / size;
    m_countBeforeCentre = (length / 2 - m_first) / size;
}

int32_t ExtrudeOrder::operator[](int32_t index) const
{
    const int32_t place = index < m_countBeforeCentre ? index : m_count - 1 - (index - m_countBeforeCentre);
    return m_first + place * m_size;
}

void ExtrudeShapeBlock(const ExtrudeScene& scene, const ExtrudeBand& source, ExtrudeBlock& block)
{
    FindAverage(scene, source, block);
    if (!scene.parameters.isRandom)
        block.height = HeightOf(scene, block.colour);
    const int32_t size = scene.parameters.size;
    const Rect32 square = {block.row, block.column, block.row + size, block.column + size};
    block.area = square;
    block.face = {};
    block.copiesFace = !scene.parameters.hasSolidFaces;
    block.sideCount = 0;
    if (scene.parameters.type == kExtrude_Blocks)
        ShapeCuboid(scene, square, block);
    else
        ShapePyramid(scene, square, block);
    if (scene.parameters.leavesIncompleteBlocks && IsIncomplete(scene, block.area)) {
        block.area = block.face = square;
        block.copiesFace = true;
        block.sideCount = 0;
    }
}

void ExtrudePaintBlock(const ExtrudeScene& scene, const ExtrudeBand& source, const ExtrudeBlock& block,
                       const ExtrudeBand& destination)
{
    constexpr decltype(&PaintBlock<1>) painters[kExtrudePlanes] = {PaintBlock<1>, PaintBlock<2>,
                                                                   PaintBlock<3>, PaintBlock<4>};
    painters[scene.planes - 1](scene, source, block, destination);
}

}  // namespace Project
