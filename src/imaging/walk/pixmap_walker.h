#pragma once
// Walks rectangles of the same size through several images in lock step: a kernel sees the same part of each
// as pixels in memory, however the images are tiled.

#include "imaging/walk/pixmap_walk.h"

#include <functional>
#include <vector>

namespace Velmar {

class CPixmapWalker {
public:
    using Kernel = std::function<bool(const CPixmapWalker&)>;  // false stops

    // One that the kernel writes to, and one that it reads. False when the kernel couldn't find its way in
    // it: when the rectangle, as far as the image has it, is empty or differs in size from that of the first
    // image, or the image has fewer planes than that.
    bool AddDestination(CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {});
    bool AddSource(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {});

    // The pieces cover the rectangles in the order of the first image's tiles. False when the kernel stopped.
    bool Run(const Kernel& kernel);

    // The current piece of the image that was added as the index says.
    const CPixelBuffer& GetBuffer(size_t index) const { return m_walks[index].walk.GetBuffer(); }

private:
    struct Walk {
        CPixmapWalk walk;
        CRectI rect;
        bool isWritten;
    };

    bool Add(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes, bool isWritten);
    bool RunWithin(size_t index, const CRectI& part, const Kernel& kernel);
    bool RunPiece(const CRectI& part, const Kernel& kernel);

    std::vector<Walk> m_walks;
};

}  // namespace Velmar
