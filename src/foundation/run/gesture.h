#pragma once
// Gestures on a touch pad or screen.

#include "foundation/run/event_record.h"

namespace Velmar {

class CGesture {
public:
    explicit CGesture(const CEventRecord& record = CEventRecord::FromCursor(false))
        : m_record(record)
    {
    }
    virtual ~CGesture() = default;

    virtual bool IsEmpty() const { return true; }
    const CEventRecord& GetRecord() const { return m_record; }

private:
    CEventRecord m_record;
};

class CAmountGesture : public CGesture {
public:
    explicit CAmountGesture(float amount, const CEventRecord& record = CEventRecord::FromCursor(false))
        : CGesture(record)
        , m_amount(amount)
    {
    }

    bool IsEmpty() const override { return m_amount == 0; }
    float GetAmount() const { return m_amount; }

private:
    float m_amount;
};

class CMagnifyGesture : public CAmountGesture {
    using CAmountGesture::CAmountGesture;
};

class CRotateGesture : public CAmountGesture {
    using CAmountGesture::CAmountGesture;
};

enum class SwipeDirection : uint32_t {
    Left = 0,
    Up = 1,
    Right = 2,
    Down = 3,
    LeftUp = 4,
    RightUp = 5,
    RightDown = 6,
    LeftDown = 7,
};

class CSwipeGesture : public CGesture {
public:
    CSwipeGesture(float dx, float dy, const CEventRecord& record = CEventRecord::FromCursor(false));

    float GetDx() const { return m_dx; }
    float GetDy() const { return m_dy; }
    SwipeDirection GetDirection() const { return m_direction; }

private:
    float m_dx;
    float m_dy;
    SwipeDirection m_direction;
};

}  // namespace Velmar
