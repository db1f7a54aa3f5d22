#pragma once
// Readers for properties of views that are more than one value under one name. Anything else builders read
// from the context by its name.

#include "drawing/text/font.h"
#include "layout/build/layout_context.h"
#include "windows/view/view.h"
#include "windows/window/window.h"

namespace Velmar {

// A set of bits as the property gives it, changed by the flags that have names of their own; at last come the
// bits that the view's class insists on.
struct ForcedBits {
    uint32_t on = 0;
    uint32_t off = 0;
};

uint32_t GetLayoutViewOptions(const CLayoutContext& context, uint32_t fallback, ForcedBits forced = {});
uint32_t GetLayoutWindowFeatures(const CLayoutContext& context, uint32_t fallback, ForcedBits forced = {});

// The laid-out frame in the parent, with identifier, options, binding and the size of the image.
ViewPlacement GetLayoutPlacement(const CLayoutContext& context, const CView& parent, ForcedBits options = {},
                                 ForcedBits binding = {});
WindowPlacement GetLayoutWindowPlacement(const CLayoutContext& context);
void ApplyLayoutViewTips(const CLayoutContext& context, CView& view);

// A property that names one of the theme's fonts.
CFont GetLayoutFont(const CLayoutContext& context, const char* name);

// "frame_size" and the like: a general value, one for each axis and one for each side.
CRectD GetLayoutSides(const CLayoutContext& context, const char* name, const CRectD& fallback = {});
CPointD GetLayoutPair(const CLayoutContext& context, const char* name, double fallback = 0);

}  // namespace Velmar
