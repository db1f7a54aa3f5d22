#include "cropphotos/pipeline.h"

#include "cropphotos/nested_quads.h"
#include "cropphotos/page_border.h"
#include "cropphotos/plane_ops.h"
#include "cropphotos/quad_pieces.h"
#include "cropphotos/selection.h"
#include "cropphotos/side_refine.h"
#include "cropphotos/square_up.h"

#include <algorithm>
#include <cmath>

namespace CropPhotos {

namespace {

constexpr double kLargestOverhangAngle = 2.0;
constexpr double kSelectionWeight = 15.0;

// A unit of the stage's work counts with its weight. What the stage leaves out is made up for at its end.
template <typename Stage>
DetectorCode RunStage(GenProgress* progress, double weight, double work, Stage stage)
{
    if (!progress)
        return stage();
    progress->SetSpan(weight);
    const double target = progress->GetValue() + work;
    const DetectorCode code = stage();
    if (!code && progress->GetValue() < target)
        progress->SetValue(target);
    return code;
}

// The turns and moves with which a side is looked for.
struct SearchLists {
    std::vector<double> angles;
    std::vector<double> offsets;
};

SearchLists ListsForSearch(const DetectionContext& context)
{
    SearchLists lists;
    const int32_t angleSteps = 4 * context.angleHalfRange;
    for (int32_t step = -angleSteps; step <= angleSteps; ++step)
        lists.angles.push_back(step * 0.25);
    for (int32_t offset = -context.offsetHalfRange; offset <= context.offsetHalfRange; ++offset)
        lists.offsets.push_back(offset);
    return lists;
}

// The transparency becomes one more plane of the source, unless the scan is opaque everywhere.
DetectorCode JoinTransparencyPlane(DetectionContext& context, GenProgress* progress)
{
    TiledImage mask = {*context.transparency, context.workRect, context.tile, context.byteBuffers[0]};
    bool isTransparent = false;
    if (const auto error = HasPixelBelow255(mask, isTransparent, progress))
        return error;
    if (!isTransparent)
        return kNoError;

    const int32_t planes = context.workingPlanes;
    std::unique_ptr<An8BitImage> joined;
    if (const auto error = context.resources.createImage(planes + 1, context.workRect, joined))
        return error;
    const CropBuffer& words = context.wordBuffer;
    mask.buffer = {words.width * 4, words.height, 8, words.data};
    const std::span planeBuffers(context.byteBuffers.data(), planes);
    if (const auto error = MaskImagePlanes(*context.currentSource, planeBuffers, mask, *joined, progress))
        return error;
    context.joinedImage = std::move(joined);
    context.currentSource = context.fullSource = context.joinedImage.get();
    context.workingPlanes = planes + 1;

    // A change in one plane of many is a weaker edge.
    const double scale = std::sqrt(static_cast<double>(planes) / context.workingPlanes);
    context.threshold = static_cast<uint8_t>(context.threshold * scale + 0.5);
    context.sideThreshold *= scale;

    context.derivativeBuffers.push_back({context.AddBuffer(32), context.AddBuffer(32)});
    if (static_cast<int32_t>(context.byteBuffers.size()) < context.workingPlanes)
        context.byteBuffers.push_back(context.AddBuffer(8));
    return kNoError;
}

DetectorCode ReduceSource(DetectionContext& context, GenProgress* progress)
{
    std::unique_ptr<An8BitImage> reduced;
    if (const auto error = context.resources.createImage(context.workingPlanes, context.reducedRect, reduced))
        return error;
    if (const auto error = ReduceImageStage(*context.currentSource, context.workRect, context.reductionFactor,
                                            context.tile, context.byteBuffers[0], context.wordBuffer,
                                            context.byteBuffers[1], *reduced, progress))
        return error;
    context.reducedImage = std::move(reduced);
    context.currentSource = context.reducedImage.get();
    return kNoError;
}

DetectorCode SelectPhotos(DetectionContext& context, CropQuadList& quads, GenProgress* progress)
{
    const auto& buffers = context.byteBuffers;
    const PhotoCriteria criteria = {static_cast<double>(context.threshold), context.extensionStep,
                                    context.reducedParameters};
    const TiledImage seeds = {*context.selectionImage, context.reducedRect, context.tile, buffers[0]};
    if (context.onePhoto)
        return RefineFinalRects(seeds, buffers[1], criteria, quads, progress);
    const TiledImage labels = {*context.gradientImage, context.reducedRect, context.tile, buffers[1]};
    return SelectFinalRects(seeds, buffers[2], labels, criteria, quads, progress);
}

void MapQuadsToFullResolution(const GridTransform& transform, CropQuadList& quads)
{
    for (CropQuad& quad : quads) {
        for (CropPoint& corner : quad.corners)
            corner = transform.Apply(corner);
    }
}

// The image of edge strengths that the sides are refined on: the reduced one has been used up.
DetectorCode PrepareRefinementImage(DetectionContext& context)
{
    if (context.reductionFactor == 1)
        return kNoError;
    context.gradientImage.reset();
    return context.resources.createImage(1, context.workRect, context.gradientImage);
}

// The parts of the work area that the search for some side looks at: tiles, joined along their rows.
std::vector<CropRect> AreasAlongSides(const DetectionContext& context, const CropQuadList& quads)
{
    constexpr TileSize kTile = {48, 48};
    const SearchLists lists = ListsForSearch(context);
    std::vector<ScanBand> bands;
    for (const CropQuad& quad : quads) {
        for (int32_t i = 0; i < 4; ++i)
            bands.emplace_back(Segment{quad.corners[i], quad.corners[(i + 1) % 4]}, lists.angles,
                               lists.offsets, context.workRect);
    }
    std::vector<CropRect> areas;
    for (const TileEntry entry : TileIterator(context.workRect, kTile)) {
        const CropRect tile = entry.Core();
        if (std::ranges::none_of(bands, [&](const ScanBand& band) { return band.Touches(tile); }))
            continue;
        if (!areas.empty() && areas.back().top == tile.top && areas.back().right == tile.left)
            areas.back().right = tile.right;
        else
            areas.push_back(tile);
    }
    return areas;
}

// The edges at full resolution, but only where they matter.
DetectorCode RefineEdgeMapAlongSides(DetectionContext& context, const CropQuadList& quads,
                                     GenProgress* progress)
{
    if (const auto error = PrepareRefinementImage(context))
        return error;
    const std::vector<CropRect> areas = AreasAlongSides(context, quads);
    double total = 0;
    for (const CropRect& area : areas)
        total += area.Area();
    if (progress && total > 0)
        progress->SetSpan(context.workRect.Area() / total * context.refinementRadius);
    for (const CropRect& area : areas) {
        if (const auto error =
                GradientStage(*context.fullSource, area, context.refinementRadius, context.tile,
                              context.BuffersForGradient(), *context.gradientImage, nullptr, progress))
            return error;
    }
    return kNoError;
}

DetectorCode DetectionPassEdges(DetectionContext& context, CropQuadList& quads)
{
    const SearchLists lists = ListsForSearch(context);
    const SideSearch search = {lists.angles, lists.offsets, context.sideThreshold, context.sideMargin,
                               context.sideRatio};
    const TiledImage edges = {*context.gradientImage, context.workRect, context.tile, context.byteBuffers[0]};
    return RefineQuadSides(edges, search, context.fullParameters, quads, nullptr);
}

DetectorCode RunStages(DetectionContext& context, CropQuadList& quads, GenProgress* progress)
{
    const double reduced = context.reducedRect.Area();
    const double full = context.workRect.Area();
    const double planes = context.planesWithTransparency;

    if (context.transparency) {
        if (const auto error = RunStage(progress, 1.0, context.colorPlanes * reduced + reduced,
                                        [&] { return JoinTransparencyPlane(context, progress); }))
            return error;
    }
    if (context.reductionFactor > 1) {
        const double weight = context.reductionFactor;
        if (const auto error = RunStage(progress, weight, weight * planes * reduced,
                                        [&] { return ReduceSource(context, progress); }))
            return error;
    }
    const double gradientWeight = context.gradientRadius;
    if (const auto error =
            RunStage(progress, gradientWeight, gradientWeight * (2 * planes * reduced + reduced), [&] {
                return GradientStage(*context.currentSource, context.reducedRect, context.gradientRadius,
                                     context.tile, context.BuffersForGradient(), *context.gradientImage,
                                     nullptr, progress);
            }))
        return error;
    if (const auto error = RunStage(progress, 1.0, reduced, [&] {
            const TiledImage gradient = {*context.gradientImage, context.reducedRect, context.tile,
                                         context.byteBuffers[1]};
            return ThresholdToZero(gradient, context.threshold, *context.selectionImage, progress);
        }))
        return error;
    quads.clear();
    const double selectionWeight = context.onePhoto ? 1.0 : kSelectionWeight;
    const double selectionWork = context.onePhoto ? reduced : 2 * reduced * selectionWeight;
    if (const auto error = RunStage(progress, selectionWeight, selectionWork,
                                    [&] { return SelectPhotos(context, quads, progress); }))
        return error;
    if (context.reductionFactor > 1)
        MapQuadsToFullResolution(context.toFullResolution, quads);
    const double refinementWeight = context.refinementRadius;
    if (const auto error = RunStage(progress, refinementWeight, refinementWeight * (2 * planes * full + full),
                                    [&] { return RefineEdgeMapAlongSides(context, quads, progress); }))
        return error;
    if (const auto error = DetectionPassEdges(context, quads))
        return error;
    SquareUpOverhangingQuads(quads, context.workRect, kLargestOverhangAngle);
    const double resolution = context.fullParameters.resolution;
    DropNestedQuads(quads, context.workRect, resolution);
    JoinQuadPieces(quads, resolution);
    bool hasBackground = false;
    if (const auto error =
            HasBackgroundAtBorders(*context.fullSource, context.workRect, resolution, quads, hasBackground))
        return error;
    // A photograph that fills the scan has been cut into pieces.
    if (!hasBackground)
        quads.clear();
    if (quads.empty()) {
        const CropRect& all = context.workRect;
        quads.push_back(CropQuad::Upright(all.left, all.top, all.right - 1, all.bottom - 1));
    }
    return kNoError;
}

}  // namespace

DetectorCode DetectPhotos(DetectionContext& context, CropQuadList& quads, GenProgress* progress)
{
    try {
        return RunStages(context, quads, progress);
    } catch (const std::bad_alloc&) {
        return kNoMemory;
    } catch (...) {
        return kFailed;
    }
}

}  // namespace CropPhotos
