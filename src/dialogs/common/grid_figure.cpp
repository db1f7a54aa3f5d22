#include "dialogs/common/grid_figure.h"

namespace Project {

using namespace Velmar;

void DrawCross(LineCanvas& canvas)
{
    canvas.MoveTo(kFigureRadius, 0);
    canvas.LineTo(kFigureRadius, 2 * kFigureRadius);
    canvas.MoveTo(0, kFigureRadius);
    canvas.LineTo(2 * kFigureRadius, kFigureRadius);
}

void DrawMirrored(LineCanvas& canvas, const CPointI& from, const CPointI& to)
{
    for (const int32_t sideX : {1, -1}) {
        for (const int32_t sideY : {1, -1}) {
            const auto place = [&](int32_t x, int32_t y) {
                return CPointI{kFigureRadius + sideX * x, kFigureRadius + sideY * y};
            };
            const CPointI lines[][2] = {{place(from.x, from.y), place(to.x, to.y)},
                                        {place(from.y, from.x), place(to.y, to.x)}};
            for (const auto& line : lines) {
                canvas.MoveTo(line[0].x, line[0].y);
                canvas.LineTo(line[1].x, line[1].y);
            }
        }
    }
}

}  // namespace Project
