/*
 * Draws pixels into a port by way of the host's display procedure. One DisplayPixels wraps a
 * pixmap in a PixelMap and hands it to the other, which cuts the map into tiles. DisplayTile has
 * the host draw each into a scratch image, and that is copied to its scaled place in the port. A
 * tile that the host refuses is left out, and the loop goes on.
 */
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/scratch_images.h"
#include "foundation/math/rectangles.h"
#include "host/bridge/lumeno_plugin.h"
#include "host/image_modes.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr int32_t kTileEdge = 256;

// Palette-relative colours of the device context, as hosts expect them.
constexpr COLORREF kBlack = 0x2000000;
constexpr COLORREF kWhite = 0x2FFFFFF;

// Older hosts take only the first form of pixel maps. One refusal is enough to know.
bool s_takesOnlyFirstVersion;

}  // namespace

// The host's procedure gives 0 for success. After a refusal the tile is tried again at once with a
// copy of the map marked as version 1, and the static flag spares later tiles the first attempt.
bool CLumenoPlugin::DisplayTile(const PixelMap& pixels, const Rect32& tile, HDC dc) const
{
    SetBkColor(dc, kBlack);
    SetTextColor(dc, kWhite);
    SetROP2(dc, R2_COPYPEN);
    const DisplayProc display = GetDisplayProc();
    if (pixels.version >= 2 && !s_takesOnlyFirstVersion) {
        if (!display(&pixels, &tile, 0, 0, dc))
            return true;
        s_takesOnlyFirstVersion = true;
    }
    PixelMap first = pixels;
    first.version = 1;
    return !display(&first, &tile, 0, 0, dc);
}

// Off the screen, tile by tile: the host knows nothing of a port's scale and clip region.
void CLumenoPlugin::DisplayPixels(const PixelMap& pixels, CSystemPort& port, const CPointD& corner) const
{
    if (!HasDisplayProc())
        return;
    const double scale = port.GetScaleFactor();
    const CRectD visible = port.GetClipRegion().GetBounds();
    const Rect32& bounds = pixels.bounds;
    for (int32_t top = bounds.top; top < bounds.bottom; top += kTileEdge) {
        for (int32_t left = bounds.left; left < bounds.right; left += kTileEdge) {
            // The last tile of a row or column is cut short: a map from 0 to 600 gives widths of
            // 256, 256 and 88.
            const Rect32 tile = {top, left, std::min(top + kTileEdge, bounds.bottom),
                                 std::min(left + kTileEdge, bounds.right)};
            const CRectI size = {0, 0, tile.right - left, tile.bottom - top};
            // Map pixels divided by the scale are port units. With bounds.left 0 and scale 2, the
            // tile from 256 to 512 lies 128 to 256 to the right of corner.x.
            const CRectD place = {
                corner.x + (left - bounds.left) / scale, corner.y + (top - bounds.top) / scale,
                corner.x + (tile.right - bounds.left) / scale, corner.y + (tile.bottom - bounds.top) / scale};
            if (!RectsOverlap(place, visible))
                continue;
            CImage& image = GetScratchImage(ScratchImage::HostPixels, size);
            if (DisplayTile(pixels, tile, image.PrepareDC()))
                port.CopyFromPort(image, ToDoubleRect(size), place);
        }
    }
}

void CLumenoPlugin::DisplayPixels(const CBasicPixmap& image, int32_t imageMode, bool isMasked,
                                  CSystemPort& port, const CPointD& corner) const
{
    const int32_t colorPlanes = GetImageModeInfo(imageMode).colorPlanes;
    if (image.GetPlaneCount() < colorPlanes)
        return;
    const CRectI bounds = image.GetBounds();
    PixelMap map = {};
    map.version = 1;
    map.bounds = {bounds.top, bounds.left, bounds.bottom, bounds.right};
    map.imageMode = imageMode;
    map.rowBytes = image.GetRowBytes();
    map.columnBytes = image.GetBytesPerSample();
    map.planeBytes = static_cast<int32_t>(image.GetPlaneBytes());
    map.data = reinterpret_cast<char*>(image.GetBaseAddress());
    // The mask is the plane right behind the colour planes, the fourth when there are three. The
    // map only points to this local, which lasts until the drawing below is done.
    PixelMask mask = {nullptr, map.data + colorPlanes * image.GetPlaneBytes(), map.rowBytes, map.columnBytes,
                      0};
    if (isMasked && image.GetPlaneCount() > colorPlanes) {
        map.masks = &mask;
        map.maskPhaseRow = bounds.top;
        map.maskPhaseColumn = bounds.left;
    }
    DisplayPixels(map, port, corner);
}

}  // namespace Velmar
