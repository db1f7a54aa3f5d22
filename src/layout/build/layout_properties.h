#pragma once
// Readers for properties of views that are more than one value under one name. Anything else builders read
// from the context by its name.

#include "drawing/theme/draw_tools.h"
#include "foundation/math/geometry.h"
#include "layout/build/layout_context.h"
#include "windows/view/view.h"
#include "windows/window/window.h"

namespace Velmar {

// A set of bits comes from one property for the whole set and from flags that have names of their own, such
// as "view_target": these change their bit. At last the view's class may insist on some:
//     GetLayoutTextOptions(context, {.off = kEdit_MultiLine})
struct LayoutBits {
    uint32_t fallback = 0;  // when the property isn't there
    uint32_t on = 0;
    uint32_t off = 0;
};

uint32_t GetLayoutViewOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutViewBinding(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutWindowFeatures(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutTextOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutNumberFormat(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutStaticOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutComboOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutRadioOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutListOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutCellOptions(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutScrollerAttributes(const CLayoutContext& context, const LayoutBits& bits = {});
uint32_t GetLayoutAngleSliderOptions(const CLayoutContext& context, const LayoutBits& bits = {});

// What every pane is told: its frame in the parent, identifier, options, binding and the size of its image.
// The generator attaches the tips to what the builder has built.
ViewPlacement GetLayoutPlacement(const CLayoutContext& context, const CView& parent,
                                 const LayoutBits& options = {}, const LayoutBits& binding = {});

// The same for windows.
WindowPlacement GetLayoutWindowPlacement(const CLayoutContext& context);

// A property that names one of the theme's fonts, by its number in layout texts.
CFont GetLayoutFont(const CLayoutProperties& properties, const char* name, ThemeFont fallback = kFont_UI);

void ApplyLayoutViewTips(const CLayoutContext& context, CView& view);

// "frame_size" and the like: one value for all sides, others for an axis ("frame_size_x") and for one side
// ("frame_size_left").
CRectD GetLayoutSides(const CLayoutProperties& properties, const char* name, const CRectD& fallback = {});
// "cell_size" and the like: one value for both axes, or "cell_size_x" and "cell_size_y".
CPointD GetLayoutPair(const CLayoutProperties& properties, const char* name, const CPointD& fallback = {});

// "color1" or "color2": the first component in bits 16 to 23, the third in the lowest.
uint32_t GetLayoutColour(const CLayoutProperties& properties, const char* name, uint32_t fallback = 0);

}  // namespace Velmar
