#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/idler.h"
#include "foundation/run/input_state.h"
#include "foundation/run/pointer_track.h"
#include "foundation/run/process.h"
#include "foundation/run/window_services.h"

namespace Velmar {

namespace {

// The message that ends a drag with the button; 0 when it isn't held, or is none that can be followed.
UINT GetReleaseOfHeldButton(CObjID button)
{
    if (button == kMouseButton_Primary && IsPrimaryButtonDown(false))
        return WM_LBUTTONUP;
    if (button == kMouseButton_Context && IsSecondaryButtonDown(false))
        return WM_RBUTTONUP;
    if (button == kMouseButton_Tertiary && IsMiddleButtonDown(false))
        return WM_MBUTTONUP;
    return 0;
}

bool Waits(MSG& message, UINT first, UINT last)
{
    return PeekMessageW(&message, nullptr, first, last, PM_NOREMOVE);
}

// Takes the older one of the pointer's and the keyboard's messages, else one to paint, else a timer's.
bool TakeTrackingMessage(MSG& message, const MSG* mouse)
{
    MSG key;
    const bool keyWaits = Waits(key, WM_KEYFIRST, WM_KEYLAST);
    // The system's clock starts again from 0 after 49 days.
    if (keyWaits && (!mouse || static_cast<LONG>(key.time - mouse->time) < 0))
        return PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE);
    if (mouse)
        return PeekMessageW(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE);
    return PeekMessageW(&message, nullptr, WM_PAINT, WM_PAINT, PM_REMOVE) ||
           PeekMessageW(&message, nullptr, WM_TIMER, WM_TIMER, PM_REMOVE);
}

}  // namespace

bool CProcess::RunTrackingStep(CPointerTrack& track)
{
    bool handled = true;
    ReportExceptions([&] { handled = RunDragStep(track); });
    return handled;
}

bool CProcess::RunDragStep(CPointerTrack& track)
{
    const UINT release = GetReleaseOfHeldButton(track.GetButton());
    if (release == 0) {
        track.Stop();
        return true;
    }
    MSG mouse;
    const bool mouseWaits = Waits(mouse, WM_MOUSEFIRST, WM_MOUSELAST);
    if (mouseWaits && mouse.message == release) {
        track.Stop();
        ClearEvents();
        return true;
    }
    if (!mouseWaits)
        PumpPointerMessages();

    const bool wantsIdle = track.WantsIdle();
    const bool hasMessage = TakeTrackingMessage(m_lastMessage, mouseWaits ? &mouse : nullptr);
    // The system hands out this one whatever is asked for.
    if (hasMessage && m_lastMessage.message == WM_QUIT) {
        track.Stop();
        StopForQuit();
        return true;
    }
    const bool changed = FeedTrack(track, CEventRecord::FromCursor(false));
    if (hasMessage) {
        const MSG message = m_lastMessage;
        TranslateMessage(&message);
        DispatchMessageW(&message);
        if (message.message != WM_TIMER && message.message != WM_PAINT)
            return true;
    }
    if (!changed && wantsIdle && track.IsRunning())
        track.Idle(GetTimeSeconds());
    RunNextEvent();
    CIdler::RunNext();
    CTimer::FireDue(GetTimeSeconds());
    return false;
}

}  // namespace Velmar
