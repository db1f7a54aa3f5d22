#pragma once
// Fits a tilted rectangle to the edge points of a region: the directions of its outline tell the tilt, and
// turned upright it is a box.

#include "cropphotos/box_fit.h"
#include "cropphotos/progress.h"

namespace CropPhotos {

// The direction of the outline around a point, from -90 to 90 degrees.
double LocalEdgeAngle(const EdgePoints& points, int32_t centre, int32_t window);

// The angle by which RotateCoordLists turns the outline upright. There have to be at least six points.
std::optional<double> EstimateEdgeAngle(const EdgePoints& points, int32_t angleBins);

BorderFlags EdgePointsTouchBorder(const EdgePoints& points, const CropRect& area, double margin);

// Both turn about a centre, and in opposite directions: one undoes the other.
void RotateCoordLists(EdgePoints& points, double degrees, const CropPoint& centre);
void RotatePoint(CropPoint& point, double radians, const CropPoint& centre);

// The points end up turned.
DetectorCode FitEdgeLines(EdgePoints& points, int32_t angleBins, const BoxFitSettings& settings,
                          const CropRect& area, CropQuad& quad);

// What makes a photograph of a region.
struct PhotoCriteria {
    double threshold;      // the edge strength along which an outline grows to the border of the image
    double extensionStep;  // how near to the border counts as at it
    const DetectionParameters& parameters;
};

// Gives the candidate, whose box is known, its outline; accepted when that can be a photograph. The labels
// show the region.
DetectorCode FitRectangleToRegion(CropCandidate& candidate, EdgePoints& points, const TiledImage& labels,
                                  const PhotoCriteria& criteria, bool& accepted, GenProgress* progress);

}  // namespace CropPhotos
