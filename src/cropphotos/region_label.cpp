#include "cropphotos/region_label.h"

#include "cropphotos/flood_fill.h"

#include <algorithm>

namespace CropPhotos {

namespace {

struct SeedPoint {
    int32_t y;
    int32_t x;
};

// The core of the current tile. Both pointers stand at its first pixel; the ring lies around it.
struct RegionFillContext {
    const uint8_t* seeds;
    uint8_t* labels;
    ptrdiff_t seedRowBytes;
    ptrdiff_t labelRowBytes;
    int32_t minX, minY, maxX, maxY;  // what has been filled since the last seed

    uint8_t Seed(int32_t x, int32_t y) const { return seeds[y * seedRowBytes + x]; }
    uint8_t& Label(int32_t x, int32_t y) const { return labels[y * labelRowBytes + x]; }

    bool Contains(int32_t x, int32_t y) const { return Seed(x, y) && !Label(x, y); }

    void Fill(int32_t x, int32_t y)
    {
        Label(x, y) = Seed(x, y);
        minX = std::min(minX, x);
        maxX = std::max(maxX, x);
        minY = std::min(minY, y);
        maxY = std::max(maxY, y);
    }
};

class RegionLabeller {
public:
    RegionLabeller(const TiledImage& seeds, const TiledImage& labels, GenProgress* progress)
        : m_seeds(seeds)
        , m_labels(labels)
        , m_progress(progress)
        , m_bounds(CropRect::Intersect(seeds.image.GetBounds(), seeds.area))
        , m_tiles(m_bounds.GrownBy(1), seeds.tile.GrownBy(1), 1, 1)
    {
    }

    DetectorCode Label(int32_t x, int32_t y, CropRect& region)
    {
        if (Holds(m_bounds, {y, x}))
            m_open.push_back({y, x});
        while (!m_open.empty()) {
            if (const auto error = EnterTile(m_open.back()))
                return error;
            if (const auto error = FillFromOpenSeeds(region))
                return error;
            if (const auto error = WriteTile(m_labels.image, 0, m_tile, m_labels.buffer))
                return error;
            if (IsCancelled(m_progress))
                return kCancelled;
            ContinueInNeighbours();
        }
        return kNoError;
    }

private:
    static bool Holds(const CropRect& rect, const SeedPoint& point)
    {
        return point.x >= rect.left && point.x < rect.right && point.y >= rect.top && point.y < rect.bottom;
    }

    DetectorCode EnterTile(const SeedPoint& point)
    {
        if (Holds(m_core, point))
            return kNoError;
        m_tile = m_tiles.TileAt(point.x, point.y);
        m_core = m_tile.Core();
        const CropBuffer& seeds = m_seeds.buffer;
        const CropBuffer& labels = m_labels.buffer;
        m_fill = {seeds.Bytes(1) + 1, labels.Bytes(1) + 1, seeds.width, labels.width, 0, 0, 0, 0};
        if (const auto error = ReadTile(m_seeds.image, 0, m_tile, seeds))
            return error;
        return ReadTile(m_labels.image, 0, m_tile, labels);
    }

    DetectorCode FillFromOpenSeeds(CropRect& region)
    {
        const FillBounds bounds = {0, 0, m_core.Width() - 1, m_core.Height() - 1};
        while (!m_open.empty() && Holds(m_core, m_open.back())) {
            const int32_t x = m_open.back().x - m_core.left;
            const int32_t y = m_open.back().y - m_core.top;
            m_open.pop_back();
            if (m_fill.Label(x, y))
                continue;
            m_fill.minX = m_fill.maxX = x;
            m_fill.minY = m_fill.maxY = y;
            if (const auto error = FloodFillGuarded(x, y, bounds, m_fill))
                return error;
            const CropRect filled = {m_fill.minY, m_fill.minX, m_fill.maxY + 1, m_fill.maxX + 1};
            region = CropRect::Union(region, filled.MovedBy(m_core.left, m_core.top));
        }
        return kNoError;
    }

    void ContinueInNeighbours()
    {
        const int32_t width = m_core.Width();
        const int32_t height = m_core.Height();
        if (m_core.top > m_bounds.top)
            ContinueAcross(width, 0, 0, 1, 0, 0, -1);
        if (m_core.right < m_bounds.right)
            ContinueAcross(height, width - 1, 0, 0, 1, 1, 0);
        if (m_core.bottom < m_bounds.bottom)
            ContinueAcross(width, 0, height - 1, 1, 0, 0, 1);
        if (m_core.left > m_bounds.left)
            ContinueAcross(height, 0, 0, 0, 1, -1, 0);
    }

    // Goes along a side of the core and leaves a seed beyond it for every run of pixels that the region
    // reaches.
    void ContinueAcross(int32_t length, int32_t x, int32_t y, int32_t stepX, int32_t stepY, int32_t outX,
                        int32_t outY)
    {
        bool isInRun = false;
        for (int32_t i = 0; i < length; ++i, x += stepX, y += stepY) {
            const bool isReached = m_fill.Label(x, y) && m_fill.Contains(x + outX, y + outY);
            if (isReached && !isInRun)
                m_open.push_back({m_core.top + y + outY, m_core.left + x + outX});
            isInRun = isReached;
        }
    }

    const TiledImage& m_seeds;
    const TiledImage& m_labels;
    GenProgress* m_progress;
    CropRect m_bounds;
    TileIterator m_tiles;
    std::vector<SeedPoint> m_open;  // the last one is next
    TileEntry m_tile;
    CropRect m_core;  // empty before the first tile
    RegionFillContext m_fill = {};
};

}  // namespace

DetectorCode LabelRegions(const TiledImage& seeds, int32_t x, int32_t y, const TiledImage& labels,
                          CropRect& region, GenProgress* progress)
{
    region = {};
    return RegionLabeller(seeds, labels, progress).Label(x, y, region);
}

}  // namespace CropPhotos
