/*
 * Applies the buffer kernels to rectangles of images. Each worker first hands its images to a
 * walker and returns with nothing changed if that refuses; then the image's depth picks the sample
 * type, and the kernel runs on the pieces that the walker shows. The forms for whole images pass
 * their bounds on to the forms for rectangles.
 */
#include "imaging/kernels/copy.h"

#include "imaging/walk/pixmap_walker.h"

namespace Velmar {

void PixCopyRect(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                 const CRectI& sourceRect, PlaneRange destinationPlanes, PlaneRange sourcePlanes)
{
    CPixmapWalker walker;
    // The depths must agree because one sample type, taken from the destination, serves to read
    // the source as well.
    if (source.GetDepth() != destination.GetDepth() ||
        !walker.AddDestination(destination, destinationRect, destinationPlanes) ||
        !walker.AddSource(source, sourceRect, sourcePlanes))
        return;
    WithSampleType(destination.GetDepth(), [&](auto sample) {
        walker.Run([](const CPixmapWalker& pieces) {
            // Buffers go by the order of adding: 0 is the destination, 1 the source.
            PixCopyBuffer<decltype(sample)>(pieces.GetBuffer(0), pieces.GetBuffer(1));
            return true;
        });
    });
}

void PixCopyPixmap(CPixmap& destination, const CPixmap& source, PlaneRange destinationPlanes,
                   PlaneRange sourcePlanes)
{
    PixCopyRect(destination, source, destination.GetBounds(), source.GetBounds(), destinationPlanes,
                sourcePlanes);
}

void PixFillRect(CPixmap& pixmap, const CRectI& rect, const void* values, PlaneRange planes)
{
    CPixmapWalker walker;
    if (!walker.AddDestination(pixmap, rect, planes))
        return;
    WithSampleType(pixmap.GetDepth(), [&](auto sample) {
        walker.Run([values](const CPixmapWalker& pieces) {
            // The values are read in the image's own sample type, so the caller's array must match
            // its depth.
            PixFillBuffer(pieces.GetBuffer(0), static_cast<const decltype(sample)*>(values));
            return true;
        });
    });
}

void PixFillPixmap(CPixmap& pixmap, const void* values, PlaneRange planes)
{
    PixFillRect(pixmap, pixmap.GetBounds(), values, planes);
}

void PixInvertRect(CPixmap& pixmap, const CRectI& rect, PlaneRange planes)
{
    CPixmapWalker walker;
    if (!walker.AddDestination(pixmap, rect, planes))
        return;
    WithSampleType(pixmap.GetDepth(), [&](auto sample) {
        walker.Run([](const CPixmapWalker& pieces) {
            PixInvertBuffer<decltype(sample)>(pieces.GetBuffer(0));
            return true;
        });
    });
}

void PixInvertPixmap(CPixmap& pixmap)
{
    PixInvertRect(pixmap, pixmap.GetBounds());
}

}  // namespace Velmar
