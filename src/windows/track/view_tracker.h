#pragma once
// The tracker of views that follow the pointer themselves: each of its hooks calls the view's operation of
// the same purpose (CView::TrackBegin and its companions).

#include "windows/track/tracker.h"

namespace Velmar {

class CViewTracker : public CCoalescedTracker {
public:
    // The tag is the view's: it tells its tracks apart.
    CViewTracker(CView& view, const CMouseEvent& startEvent, uint32_t options = kTrack_NoOptions,
                 uint32_t tag = 0)
        : CCoalescedTracker(view, startEvent, options)
        , m_tag(tag)
    {
    }

    static void Start(CView& view, const CMouseEvent& startEvent, uint32_t options = kTrack_NoOptions,
                      uint32_t tag = 0)
    {
        CTracker::Start(std::make_shared<CViewTracker>(view, startEvent, options, tag));
    }

    uint32_t GetTag() const { return m_tag; }

protected:
    void OnPrepare() override { GetView()->TrackPrepare(*this); }
    bool OnBegin() override { return GetView()->TrackBegin(*this); }
    bool OnStep(bool moved, bool modifiersChanged) override
    {
        return GetView()->TrackStep(*this, moved, modifiersChanged);
    }
    bool OnKey(CKeyboardMessage& message) override { return GetView()->TrackKey(*this, message); }
    bool OnButtonDown(const CMouseEvent& event) override { return GetView()->TrackButtonDown(*this, event); }
    bool OnIdle(double time) override { return GetView()->TrackIdle(*this, time); }
    void OnEnd(bool cancelled) override { GetView()->TrackEnd(*this, cancelled); }
    void OnFinish() override { GetView()->TrackFinish(*this); }

private:
    uint32_t m_tag;
};

}  // namespace Velmar
