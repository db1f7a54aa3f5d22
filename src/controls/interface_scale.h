#pragma once
// The host may enlarge its interface. Controls that show icons grow with it, except views with
// kView_NoScaleUIForFont.

#include "foundation/run/process.h"
#include "windows/view/view.h"

#include <algorithm>

namespace Velmar {

// Rounded up by a half.
inline double ScaleLength(double length, bool isScaled, float minimumFactor = 1)
{
    return length * (isScaled ? std::max(CProcess::Current()->GetUiScaleFactor(), minimumFactor) : 1) + 0.5;
}

inline CPointD ScaleSize(const CPointD& size, const CView& view)
{
    const bool isScaled = !view.HasOption(kView_NoScaleUIForFont);
    return {ScaleLength(size.x, isScaled), ScaleLength(size.y, isScaled)};
}

// A view that isn't made by a layout text does as the view around it.
inline void ScaleAsEnclosingView(CView& view)
{
    const CView* around = view.GetEnclosingView();
    const bool isScaled =
        around && around->ScalesIconsWithFont() && !around->HasOption(kView_NoScaleUIForFont);
    view.SetOption(kView_NoScaleUIForFont, !isScaled);
}

}  // namespace Velmar
