#pragma once

#include "windows/track/tracker.h"

#include <vector>

namespace Velmar {

class CTabDock;
class CTabStack;

// Moves the boundary between a dock and the next one while the grip is dragged. Docks that have reached a
// limit hand the rest on to their neighbours. What the other side can't take changes the enclosure's height.
class CTabBarTracker : public CCoalescedTracker {
public:
    // Keeping the total, the boundary moves no farther than the docks below allow.
    CTabBarTracker(CTabDock& dock, const CMouseEvent& event, bool keepsTotal);

protected:
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    void OnEnd(bool cancelled) override;

private:
    struct Height {
        double start;
        double minimum;
        double maximum;
        double now;
    };

    double LimitBelow(double change) const;
    double ChangeOne(Height& height, double change);

    CTabDock& m_dock;
    CTabStack& m_stack;
    bool m_keepsTotal;
    bool m_belowCanResize = false;
    std::vector<Height> m_heights;
};

}  // namespace Velmar
