#include "filters/common/round_space.h"

#include <algorithm>

namespace Project {

RoundSpace MakeRoundSpace(int32_t width, int32_t height)
{
    return MakeRoundSpace(width, height, FixRatio(static_cast<int16_t>(width), static_cast<int16_t>(height)),
                          FixRatio(static_cast<int16_t>(height), static_cast<int16_t>(width)));
}

RoundSpace MakeRoundSpace(int32_t width, int32_t height, Fixed widthToHeight, Fixed heightToWidth)
{
    RoundSpace space = {.halfWidth = width / 2, .halfHeight = height / 2};
    if (height > width) {
        space.stretchWidth = heightToWidth;
        space.shrinkWidth = widthToHeight;
    } else if (width > height) {
        space.stretchHeight = widthToHeight;
        space.shrinkHeight = heightToWidth;
    }
    return space;
}

int32_t LongerSide(const Rect16& area)
{
    return std::max(area.right - area.left, area.bottom - area.top);
}

}  // namespace Project
