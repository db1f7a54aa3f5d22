#pragma once
// The host may enlarge its interface. Controls that show icons grow with it, except views with
// kView_NoScaleUIForFont.

#include "foundation/run/process.h"
#include "imaging/picture/picture.h"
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

inline void DrawScaledPicture(CSystemPort& port, const CPicture& picture, const CPointD& centre,
                              const CView& view)
{
    const CPointD size = ScaleSize({double(picture.GetWidth()), double(picture.GetHeight())}, view);
    port.DrawPicture(picture, AnchoredRect(centre, Floor(size.x), Floor(size.y), 0.5, 0.5));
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
