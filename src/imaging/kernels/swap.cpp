/*
 * Changes samples in place by handing pixel kernels to a walker over one or two images. The
 * whole-image functions pass their bounds to the rectangle ones, which add each image as a
 * destination and then run a kernel on the pieces. Buffer 0 belongs to the image added first,
 * buffer 1 to the second.
 */
#include "imaging/kernels/swap.h"

#include "foundation/stream/stream.h"
#include "imaging/walk/pixmap_walker.h"

namespace Velmar {

void PixSwapPixmaps(CPixmap& a, CPixmap& b)
{
    PixSwapRects(a, b, a.GetBounds(), b.GetBounds());
}

void PixSwapRects(CPixmap& a, CPixmap& b, const CRectI& rectA, const CRectI& rectB, PlaneRange planesA,
                  PlaneRange planesB)
{
    CPixmapWalker walker;
    if (a.GetDepth() != b.GetDepth() || !walker.AddDestination(a, rectA, planesA) ||
        !walker.AddDestination(b, rectB, planesB))
        return;
    // The swap only moves bits, so the type has to match the width alone. A depth other than 8, 16
    // or 32 gets no call and swaps nothing.
    WithSampleType(a.GetDepth(), [&](auto sample) {
        walker.Run([](const CPixmapWalker& pieces) {
            PixSwapBuffers<decltype(sample)>(pieces.GetBuffer(0), pieces.GetBuffer(1));
            return true;
        });
    });
}

void PixReverseBytesPixmap(CPixmap& pixmap)
{
    PixReverseBytesRect(pixmap, pixmap.GetBounds());
}

void PixReverseBytesRect(CPixmap& pixmap, const CRectI& rect)
{
    CPixmapWalker walker;
    if (pixmap.GetDepth() != 32 || !walker.AddDestination(pixmap, rect))
        return;
    walker.Run([](const CPixmapWalker& pieces) {
        PixReverseBytes32(pieces.GetBuffer(0));
        return true;
    });
}

void PixReverseBytes32(const CPixelBuffer& buffer)
{
    ForEachPixel(
        buffer, [](uint32_t& sample) { sample = ReverseBytes(sample); }, buffer.GetPlane<uint32_t>(0));
}

}  // namespace Velmar
