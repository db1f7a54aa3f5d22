#pragma once
// Exchanges samples between images, or the bytes in a sample.

#include "imaging/kernels/samples.h"
#include "imaging/pixmap/pixmap.h"

#include <utility>

namespace Velmar {

// These change nothing when the rectangles, as far as the images have them, differ in size, or the images in
// depth, or b has fewer planes than a.
void PixSwapPixmaps(CPixmap& a, CPixmap& b);
void PixSwapRects(CPixmap& a, CPixmap& b, const CRectI& rectA, const CRectI& rectB, PlaneRange planesA = {},
                  PlaneRange planesB = {});

// Turns the bytes of 32-bit samples round; other images stay as they are.
void PixReverseBytesPixmap(CPixmap& pixmap);
void PixReverseBytesRect(CPixmap& pixmap, const CRectI& rect);

template <class Sample>
void PixSwapBuffers(const CPixelBuffer& a, const CPixelBuffer& b)
{
    ForEachSample<Sample>(
        a, [](Sample& x, Sample& y) { std::swap(x, y); }, b);
}

void PixReverseBytes32(const CPixelBuffer& buffer);  // of its first plane

}  // namespace Velmar
