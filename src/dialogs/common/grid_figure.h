#pragma once
// The figures of the distorting filters: what becomes of a regular pattern in a square of 128 units.

#include "dialogs/common/line_canvas.h"
#include "filters/common/fixed_point.h"

#include <array>

namespace Project {

constexpr int32_t kFigureRadius = 64;

// A vertical and a horizontal line through the middle.
void DrawCross(LineCanvas& canvas);
// The line in all eight parts of the square. Its ends count from the middle.
void DrawMirrored(LineCanvas& canvas, const Velmar::CPointI& from, const Velmar::CPointI& to);

// A grid of lines that are eight units apart and are bent every so many units: move(x, y) says where a point
// comes to lie. Points count from the middle.
template <typename Move>
void DrawGrid(LineCanvas& canvas, int32_t step, const Move& move)
{
    DrawCross(canvas);
    for (int32_t x = 8 - kFigureRadius; x < 0; x += 8) {
        for (int32_t y = 0; y + step <= kFigureRadius; y += step)
            DrawMirrored(canvas, move(x, y), move(x, y + step));
    }
}

// Four arms from the middle to the edges. Each distance from the middle has its own turn: {sine, cosine}.
template <typename Turn>
void DrawArms(LineCanvas& canvas, const Turn* turns)
{
    std::array<Velmar::CPointI, kFigureRadius> arm;
    for (int32_t i = 0; i < kFigureRadius; ++i) {
        const Fixed distance = (i + 1) * kFixedOne;
        arm[i] = {-FracMul(distance, turns[i].sine) >> 16, FracMul(distance, turns[i].cosine) >> 16};
    }
    for (int quarter = 0; quarter < 4; ++quarter) {
        canvas.MoveTo(kFigureRadius + arm[0].x, kFigureRadius + arm[0].y);
        for (auto& point : arm) {
            canvas.LineTo(kFigureRadius + point.x, kFigureRadius + point.y);
            point = {-point.y, point.x};
        }
    }
}

}  // namespace Project
