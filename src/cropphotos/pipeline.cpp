#include "cropphotos/pipeline.h"

#include "cropphotos/close_prints.h"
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

DetectorCode Reduce(const DetectionContext& context, const CropRect& area, int32_t factor,
                    const CropRect& reducedArea, std::unique_ptr<An8BitImage>& reduced, GenProgress* progress)
{
    if (const auto error = context.resources.createImage(context.workingPlanes, reducedArea, reduced))
        return error;
    return RunStage(progress, factor, factor * context.planesWithTransparency * reducedArea.Area(), [&] {
        return ReduceImageStage(*context.currentSource, area, factor, context.tile, context.byteBuffers[0],
                                context.wordBuffer, context.byteBuffers[1], *reduced, progress);
    });
}

// The wider the filter for the edges is, the weaker ones it finds, and the farther apart prints have to lie.
struct OutlineSearch {
    const An8BitImage& source;
    An8BitImage& edges;  // both are used up
    An8BitImage& seeds;
    CropRect area;
    const DetectionParameters& parameters;
    int32_t gradientRadius;
};

DetectorCode FindOutlines(const DetectionContext& context, const OutlineSearch& search, CropQuadList& quads,
                          GenProgress* progress)
{
    const auto& [source, edges, seeds, area, parameters, radius] = search;
    const double pixels = area.Area();
    const double gradientWork = radius * (2 * context.planesWithTransparency * pixels + pixels);
    if (const auto error = RunStage(progress, radius, gradientWork, [&] {
            return GradientStage(source, area, radius, context.tile, context.BuffersForGradient(), edges,
                                 nullptr, progress);
        }))
        return error;
    const auto& buffers = context.byteBuffers;
    const TiledImage tiledEdges = {edges, area, context.tile, buffers[1]};
    if (const auto error = RunStage(progress, 1.0, pixels, [&] {
            return ThresholdToZero(tiledEdges, context.threshold, seeds, progress);
        }))
        return error;
    const PhotoCriteria criteria = {static_cast<double>(context.threshold), context.extensionStep,
                                    parameters};
    const TiledImage tiledSeeds = {seeds, area, context.tile, buffers[0]};
    if (context.onePhoto) {
        return RunStage(progress, 1.0, pixels,
                        [&] { return RefineFinalRects(tiledSeeds, buffers[1], criteria, quads, progress); });
    }
    return RunStage(progress, kSelectionWeight, 2 * pixels * kSelectionWeight, [&] {
        return SelectFinalRects(tiledSeeds, buffers[2], tiledEdges, criteria, quads, progress);
    });
}

void MapQuadsToFullResolution(const GridTransform& transform, CropQuadList& quads)
{
    for (CropQuad& quad : quads) {
        for (CropPoint& corner : quad.corners)
            corner = transform.Apply(corner);
    }
}

// The narrowest filter sees the gaps between prints, and on a copy of half the size it takes little time.
DetectorCode LookForClosePrints(const DetectionContext& context, CropQuadList& quads, GenProgress* progress)
{
    const double resolution = context.reducedParameters.resolution;
    const ReducedGrid grid = ReducedGridTransforms(context.reducedRect, 2);
    const CropRect area = {0, 0, grid.height, grid.width};
    std::unique_ptr<An8BitImage> half, edges, seeds;
    if (const auto error = Reduce(context, context.reducedRect, 2, area, half, progress))
        return error;
    for (auto* image : {&edges, &seeds}) {
        if (const auto error = context.resources.createImage(1, area, *image))
            return error;
    }
    CropQuadList finer;
    const DetectionParameters parameters = FillDetectionParameters(grid.width, grid.height, resolution / 2);
    if (const auto error =
            FindOutlines(context, {*half, *edges, *seeds, area, parameters, 1}, finer, progress))
        return error;
    // The search has used up its edges.
    if (const auto error = GradientStage(*half, area, 1, context.tile, context.BuffersForGradient(), *edges,
                                         nullptr, nullptr))
        return error;
    const TiledImage tiledEdges = {*edges, area, context.tile, context.byteBuffers[1]};
    if (const auto error = KeepOutlinesAlongEdges(tiledEdges, context.threshold, finer, progress))
        return error;
    MapQuadsToFullResolution(grid.toFull, finer);
    PartClosePrints(quads, finer, resolution);
    return kNoError;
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

// The outlines are known one by one; what they are together decides which photographs there are.
DetectorCode SettleOutlines(const DetectionContext& context, CropQuadList& quads)
{
    SquareUpOverhangingQuads(quads, context.workRect, kLargestOverhangAngle);
    const double resolution = context.fullParameters.resolution;
    JoinQuadPieces(quads, context.workRect, resolution);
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
        if (const auto error = Reduce(context, context.workRect, context.reductionFactor, context.reducedRect,
                                      context.reducedImage, progress))
            return error;
        context.currentSource = context.reducedImage.get();
    }
    quads.clear();
    const OutlineSearch search = {*context.currentSource, *context.gradientImage,    *context.selectionImage,
                                  context.reducedRect,    context.reducedParameters, context.gradientRadius};
    if (const auto error = FindOutlines(context, search, quads, progress))
        return error;
    if (!context.onePhoto) {
        if (const auto error = LookForClosePrints(context, quads, progress))
            return error;
    }
    if (context.reductionFactor > 1)
        MapQuadsToFullResolution(context.toFullResolution, quads);
    const double refinementWeight = context.refinementRadius;
    if (const auto error = RunStage(progress, refinementWeight, refinementWeight * (2 * planes * full + full),
                                    [&] { return RefineEdgeMapAlongSides(context, quads, progress); }))
        return error;
    if (const auto error = DetectionPassEdges(context, quads))
        return error;
    return SettleOutlines(context, quads);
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
