#pragma once
// A person in front of a test window, on the thread whose loop the window needs: each action goes on until
// the window has dealt with it. For suites whose name ends in "Display".

#include "foundation/run/process.h"
#include "support/screen.h"
#include "windows/view/view.h"

namespace Velmar {

class CWindowUser {
public:
    explicit CWindowUser(CProcess& process)
        : m_process(process)
    {
    }

    // To a point of the view.
    void Move(const CView& view, const CPointD& point, DWORD button = 0)
    {
        MovePointer(PlaceOf(view, point), button);
        Look();
    }
    void Click(const CView& view, const CPointD& point)
    {
        Move(view, point);
        Move(view, point, MOUSEEVENTF_LEFTDOWN);
        Move(view, point, MOUSEEVENTF_LEFTUP);
    }
    // At once, as the second click has to come in time.
    void DoubleClick(const CView& view, const CPointD& point)
    {
        Move(view, point);
        for (int click = 0; click < 2; ++click)
            ClickAt(PlaceOf(view, point));
        Look();
    }
    void Drag(const CView& view, const CPointD& from, const CPointD& to)
    {
        Move(view, from);
        Move(view, from, MOUSEEVENTF_LEFTDOWN);
        Move(view, to);
    }
    void Press(WORD key)
    {
        PressKey(key);
        Look();
    }

    // Runs the window's loop until it has nothing to do for a moment.
    void Look()
    {
        constexpr DWORD kMoment = 50;
        for (DWORD quietSince = GetTickCount(); GetTickCount() - quietSince < kMoment;) {
            if (m_process.RunEventStep(CProcess::kStep_DontWait))
                quietSince = GetTickCount();
        }
    }
    // Answers whether it has come to that within five seconds.
    template <class Condition>
    bool WaitUntil(Condition condition)
    {
        for (const DWORD start = GetTickCount(); !condition() && GetTickCount() - start < 5000;)
            m_process.RunEventStep(CProcess::kStep_DontWait);
        return condition();
    }

private:
    static POINT PlaceOf(const CView& view, const CPointD& point)
    {
        const CPointD onScreen = view.ViewToPortPoint(point);
        return {TruncateToInt32(onScreen.x), TruncateToInt32(onScreen.y)};
    }

    CProcess& m_process;
};

}  // namespace Velmar
