#pragma once
// Finds the region around a pixel: all pixels other than 0 that are connected with it. Neither image is ever
// held whole; a region that crosses the border of a tile is continued in the next one.

#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

namespace CropPhotos {

// Copies the region around (x, y) from the seed image into the label image, which the caller has cleared, and
// answers the box around it. The buffers hold a tile with a ring of one pixel. Small tiles are the quick
// ones: most regions are specks, and the edges of a photograph pass through few of the tiles in its box.
DetectorCode LabelRegions(const TiledImage& seeds, int32_t x, int32_t y, const TiledImage& labels,
                          CropRect& region, GenProgress* progress);

}  // namespace CropPhotos
