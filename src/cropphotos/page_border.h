#pragma once

#include "cropphotos/image.h"

namespace CropPhotos {

// Whether a background lies along the borders: a good part of them has about the same brightness.
DetectorCode HasBackgroundAtBorders(const An8BitImage& image, const CropRect& area, bool& found);

// Whether these outlines lie on the page and share out most of it.
bool FillPage(const CropQuadList& quads, const CropRect& page);

}  // namespace CropPhotos
