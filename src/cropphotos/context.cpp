#include "cropphotos/context.h"

#include <algorithm>
#include <cmath>

namespace CropPhotos {

namespace {

constexpr double kSearchResolution = 200.0;
constexpr int32_t kLargestTile = 256;
constexpr int32_t kSmallestTile = 3;  // as ReduceImageStage needs it, even where the scan is smaller
constexpr int32_t kLargestGradientRadius = 10;

int32_t GradientRadius(double resolution)
{
    // Below 24 pixels per inch the formula gives 0, and no filter is that narrow.
    return std::clamp(static_cast<int32_t>((resolution * 0.125 - 1.0) * 0.5), 1, kLargestGradientRadius);
}

void SetSizes(DetectionContext& context, double resolution)
{
    const int32_t factor = std::max(1, static_cast<int32_t>(std::ceil(resolution / kSearchResolution)));
    const CropRect& full = context.workRect;
    context.reductionFactor = factor;
    context.reducedRect = full;
    if (factor > 1) {
        const ReducedGrid grid = ReducedGridTransforms(full, factor);
        context.reducedRect = {0, 0, grid.height, grid.width};
        context.toFullResolution = grid.toFull;
    }
    const CropRect& reduced = context.reducedRect;
    context.reducedParameters =
        FillDetectionParameters(reduced.Width(), reduced.Height(), resolution / factor);
    context.fullParameters = FillDetectionParameters(full.Width(), full.Height(), resolution);

    const int32_t radius = GradientRadius(resolution / factor);
    context.gradientRadius = radius;
    context.offsetHalfRange = factor * (radius < 6 ? 2 : radius / 3);
    context.sideMargin = context.extensionStep = std::max(0.5, std::ceil(radius / 3.0));
    context.tile = {std::clamp(reduced.Width(), kSmallestTile, kLargestTile),
                    std::clamp(reduced.Height(), kSmallestTile, kLargestTile)};
    context.tileMargin = std::max({2, radius, factor});
}

std::unique_ptr<An8BitImage> MakeWorkingImage(const DetectionContext& context)
{
    std::unique_ptr<An8BitImage> image;
    if (context.resources.createImage(1, context.reducedRect, image))
        throw std::bad_alloc();
    return image;
}

void AllocateWorkingBuffers(DetectionContext& context)
{
    context.gradientImage = MakeWorkingImage(context);
    context.selectionImage = MakeWorkingImage(context);
    for (int32_t plane = 0; plane < context.workingPlanes; ++plane)
        context.derivativeBuffers.push_back({context.AddBuffer(32), context.AddBuffer(32)});
    for (int32_t i = 0; i < std::max(3, context.workingPlanes); ++i)
        context.byteBuffers.push_back(context.AddBuffer(8));
    context.wordBuffer = context.AddBuffer(32);
}

}  // namespace

CropBuffer DetectionContext::AddBuffer(int32_t depth)
{
    const TileSize size = tile.GrownBy(tileMargin);
    CropBufferOwner buffer = resources.allocateBuffer(size.width, size.height, depth);
    if (!buffer)
        throw std::bad_alloc();
    ownedBuffers.push_back(std::move(buffer));
    return *ownedBuffers.back();
}

GradientBuffers DetectionContext::BuffersForGradient() const
{
    return {byteBuffers[0], wordBuffer, derivativeBuffers, byteBuffers[1], {}};
}

DetectionParameters FillDetectionParameters(int32_t width, int32_t height, double resolution)
{
    DetectionParameters parameters;
    parameters.width = width;
    parameters.height = height;
    parameters.resolution = resolution;
    parameters.maximumAspectRatio = 10.0;
    parameters.minimumAreaInches = 0.25;
    parameters.minimumAreaPixels = 0.25 * resolution * resolution;
    parameters.maximumAreaFraction = 0.99;
    parameters.maximumAreaPixels = 0.99 * width * height;
    parameters.lengthInches = std::sqrt(0.025);
    parameters.lengthPixels = parameters.lengthInches * resolution;
    return parameters;
}

DetectionContext PrepareWorkingImage(const DetectionRequest& request, DetectorResources resources)
{
    DetectionContext context;
    context.resources = std::move(resources);
    context.colorPlanes = request.source->GetPlaneCount();
    context.planesWithTransparency = context.colorPlanes + (request.transparency ? 1 : 0);
    context.workingPlanes = context.colorPlanes;
    context.workRect = request.area;
    context.onePhoto = request.onePhoto;
    context.currentSource = context.fullSource = request.source;
    context.transparency = request.transparency;
    SetSizes(context, request.resolution);
    AllocateWorkingBuffers(context);
    return context;
}

double EstimateDetectionWork(const DetectionContext& context)
{
    const double reduced = context.reducedRect.Area();
    const double full = context.workRect.Area();
    const double planes = context.planesWithTransparency;
    double work = 0;
    if (context.transparency)
        work += context.colorPlanes * reduced + reduced;
    if (context.reductionFactor > 1)
        work += context.reductionFactor * planes * reduced;
    const auto searchWork = [&](double area, int32_t radius) {
        return radius * (2 * planes * area + area) + area + (context.onePhoto ? area : 2 * area * 15);
    };
    work += searchWork(reduced, context.gradientRadius);
    if (!context.onePhoto)
        work += 2 * planes * reduced / 4 + searchWork(reduced / 4, 1);
    work += context.refinementRadius * (2 * planes * full + full);
    return work;
}

}  // namespace CropPhotos
