#pragma once
// Diagonal stripes, four pixels wide, that move as long as somebody asks them to.

#include "drawing/paint/paint.h"

namespace Velmar {

class CMovingStripes {
public:
    CMovingStripes();

    // Moves them when it is time for the next step, and answers whether it was.
    bool Move(double now);
    PaintPattern GetPattern() const;

private:
    uint32_t m_phase = 0;
    double m_moveTime;
};

}  // namespace Velmar
