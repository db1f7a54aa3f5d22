#pragma once

#include "cropphotos/image.h"

namespace CropPhotos {

// Whether a background lies along the borders: a good part of them has about the same brightness, or else,
// under a lid that isn't evenly lit, it changes slowly beside the photographs. True where these cover all
// borders.
DetectorCode HasBackgroundAtBorders(const An8BitImage& image, const CropRect& area, double resolution,
                                    const CropQuadList& photos, bool& found);

}  // namespace CropPhotos
