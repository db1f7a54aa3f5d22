#pragma once
// Images off the screen that drawing borrows, so that it needn't make new ones all the time. They only grow.

#include "drawing/port/image_port.h"
#include "imaging/pixmap/rectangles.h"

namespace Velmar {

enum class ScratchImage {
    Pictures,      // for the ports' own use: pictures on their way to the screen
    GreyPictures,  // the same, of one plane
    Views,         // for views and controls that draw off the screen
    HostPixels,    // what the host paints for a preview
    Copies,        // for the ports' own use: pixels on their way from one place of a port to another
};

// The image shows the rectangle, in device pixels, and can be drawn on nowhere else. Its pixels are what the
// last user left. It's yours until you have put it on the screen; draw nothing else in between that may want
// the same one.
CImage& GetScratchImage(ScratchImage use, const CRectI& rect);

}  // namespace Velmar
