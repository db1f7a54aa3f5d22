#pragma once
// Makes the list of photographs from an image of edge strengths whose other pixels are 0: one by one, every
// connected region gets a rectangle fitted to it.

#include "cropphotos/rect_fit.h"

namespace CropPhotos {

// Every accepted region is a photograph; edges inside of it start none. Erases the seeds as it goes. The
// label image is of the same size and is used up; the scan buffer must be another than that of the seeds.
DetectorCode SelectFinalRects(const TiledImage& seeds, const CropBuffer& scanBuffer, const TiledImage& labels,
                              const PhotoCriteria& criteria, CropQuadList& quads, GenProgress* progress);

// For a scan of a single photograph: all seeds together are its region. The second buffer holds a tile, too.
DetectorCode RefineFinalRects(const TiledImage& seeds, const CropBuffer& secondBuffer,
                              const PhotoCriteria& criteria, CropQuadList& quads, GenProgress* progress);

}  // namespace CropPhotos
