#include "foundation/run/gesture.h"

namespace Velmar {

namespace {

SwipeDirection DirectionOf(float dx, float dy)
{
    if (dx < 0)
        return dy > 0 ? SwipeDirection::LeftUp : dy < 0 ? SwipeDirection::LeftDown : SwipeDirection::Left;
    if (dx > 0)
        return dy > 0 ? SwipeDirection::RightUp : dy < 0 ? SwipeDirection::RightDown : SwipeDirection::Right;
    return dy > 0 ? SwipeDirection::Up : SwipeDirection::Down;
}

}  // namespace

CSwipeGesture::CSwipeGesture(float dx, float dy, const CEventRecord& record)
    : CGesture(record)
    , m_dx(dx)
    , m_dy(dy)
    , m_direction(DirectionOf(dx, dy))
{
}

}  // namespace Velmar
