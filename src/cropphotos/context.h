#pragma once
// Everything that one run of the photo detector works with: sizes and thresholds that follow from the scan's
// size and resolution, working images and tile buffers.

#include "cropphotos/gradient.h"
#include "cropphotos/reduction.h"

#include <functional>
#include <memory>

namespace CropPhotos {

using CropBufferOwner = std::unique_ptr<CropBuffer, std::function<void(CropBuffer*)>>;

// Where working images and buffers come from. A buffer that can't be had is null.
struct DetectorResources {
    std::function<DetectorCode(int32_t planes, const CropRect& rect, std::unique_ptr<An8BitImage>& image)>
        createImage;
    std::function<CropBufferOwner(int32_t width, int32_t height, int32_t depth)> allocateBuffer;
};

// What the user wants searched. The images stay the caller's.
struct DetectionRequest {
    An8BitImage* source = nullptr;
    An8BitImage* transparency = nullptr;  // one plane; null when there is none
    double resolution = 0;                // pixels per inch
    CropRect area;
    bool onePhoto = false;
};

struct DetectionContext {
    DetectorResources resources;

    int32_t colorPlanes = 0;
    int32_t planesWithTransparency = 0;
    int32_t workingPlanes = 0;  // one more than the colours once the transparency has joined them

    // The search runs on a copy of the scan that is smaller by this factor; outlines are refined on the scan.
    int32_t reductionFactor = 1;
    GridTransform toFullResolution;
    CropRect workRect;
    CropRect reducedRect;
    DetectionParameters fullParameters;
    DetectionParameters reducedParameters;

    int32_t gradientRadius = 0;
    int32_t refinementRadius = 2;
    uint8_t threshold = 10;  // weaker edges don't count
    bool onePhoto = false;
    int32_t offsetHalfRange = 0;  // pixels by which a side may move
    int32_t angleHalfRange = 1;   // degrees by which it may turn
    double sideThreshold = 30.0;  // the weakest edge that it moves to
    double sideRatio = 0.98;
    double sideMargin = 0;
    double extensionStep = 0;

    // What is searched now, and what outlines are refined on.
    An8BitImage* currentSource = nullptr;
    An8BitImage* fullSource = nullptr;
    An8BitImage* transparency = nullptr;
    std::unique_ptr<An8BitImage> joinedImage;
    std::unique_ptr<An8BitImage> reducedImage;
    std::unique_ptr<An8BitImage> gradientImage;
    std::unique_ptr<An8BitImage> selectionImage;

    // Each buffer holds a tile with the margin around it.
    TileSize tile;
    int32_t tileMargin = 0;
    std::vector<CropBufferOwner> ownedBuffers;
    std::vector<CropBuffer> byteBuffers;  // at least three, and one for every working plane
    std::vector<DerivativeBuffers> derivativeBuffers;
    CropBuffer wordBuffer;

    // Throws std::bad_alloc when there is none to be had.
    CropBuffer AddBuffer(int32_t depth);
    GradientBuffers BuffersForGradient() const;
};

DetectionParameters FillDetectionParameters(int32_t width, int32_t height, double resolution);

// Throws std::bad_alloc when the working images and buffers can't be made.
DetectionContext PrepareWorkingImage(const DetectionRequest& request, DetectorResources resources);

// How far the progress gets in a whole run.
double EstimateDetectionWork(const DetectionContext& context);

}  // namespace CropPhotos
