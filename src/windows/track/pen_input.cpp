/*
 * Turns a window's pointer messages into event records that carry a pen's pressure. Observe tells
 * pens from other pointers and keeps track of the contact; Update passes the pressure to the
 * process and, during a contact, posts the samples. The pending mark is set at the contact and
 * lasts until a mouse button's release or Reset, not just until the pen lifts. PumpPointerMessages
 * fetches waiting pointer messages ahead of others and dispatches them.
 */
#include "windows/track/pen_input.h"

#include "foundation/base/system_function.h"
#include "foundation/run/input_state.h"
#include "foundation/run/process.h"
#include "foundation/run/thread_variable.h"
#include "foundation/run/window_services.h"

#include <algorithm>
#include <vector>

namespace Velmar {

namespace {

constexpr UINT kWM_NCPointerUp = 0x243;

CThreadVariable<bool> s_isPumping;

template <class Routine>
Routine FindRoutine(const char* name)
{
    return FindSystemFunction<Routine>(L"user32.dll", name);
}

void PostSample(const POINTER_PEN_INFO& sample)
{
    const bool hasPressure = sample.penMask & PEN_MASK_PRESSURE;
    const bool erases = sample.penFlags & (PEN_FLAG_INVERTED | PEN_FLAG_ERASER);
    // The system's pressure runs to 1024, so 512 becomes 0.5; a pen that reports none counts as
    // full pressure. Milliseconds become seconds.
    PostEvent({PointFromIntPoint(sample.pointerInfo.ptPixelLocationRaw), GetModifierState(true),
               sample.pointerInfo.dwTime / 1000.0, hasPressure ? sample.pressure / 1024.0f : 1.0f, erases});
}

void SetPressure(float pressure)
{
    if (auto* process = CProcess::Current())
        process->SetPenPressure(pressure);
}

}  // namespace

const PenRoutines& PenRoutines::OfSystem()
{
    static const PenRoutines routines = {
        .getType = FindRoutine<decltype(getType)>("GetPointerType"),
        .getInfo = FindRoutine<decltype(getInfo)>("GetPointerPenInfo"),
        .getHistory = FindRoutine<decltype(getHistory)>("GetPointerPenInfoHistory"),
    };
    return routines;
}

void CPenInput::Observe(const MSG& message)
{
    if (!m_routines.Exist())
        return;
    const UINT32 pointer = GET_POINTERID_WPARAM(message.wParam);
    switch (message.message) {
    case WM_POINTERDOWN:
        if (IsPen(pointer)) {
            // Set before Update, which posts samples only during a contact.
            m_isDown = true;
            SetPenPending(true);
            Update(pointer);
        }
        break;
    case WM_POINTERUPDATE:
        if (IsPen(pointer))
            Update(pointer);
        // Done for every kind of pointer, not just a pen.
        SetCursorPos(GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam));
        break;
    case WM_POINTERUP:
    case WM_POINTERCAPTURECHANGED:
        m_isDown = false;
        break;
    case WM_POINTERLEAVE:
        SetPressure(-1);
        break;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
    case WM_MBUTTONUP:
        SetPenPending(false);
        ClearEvents();
        break;
    }
}

void CPenInput::Reset()
{
    m_isDown = false;
    SetPenPending(false);
}

bool CPenInput::IsPen(UINT32 pointer) const
{
    POINTER_INPUT_TYPE type;
    // The type is looked at only after the call has succeeded; until then it is uninitialised.
    return m_routines.getType(pointer, &type) && type == PT_PEN;
}

void CPenInput::Update(UINT32 pointer)
{
    POINTER_PEN_INFO info;
    if (!m_routines.getInfo(pointer, &info)) {
        // Without details of the pen, a contact still yields an event at the cursor.
        if (m_isDown)
            PostEvent(CEventRecord::FromCursor(true));
        return;
    }
    // No pressure is passed on as -1, as when the pen leaves; 500 gives 0.5, and 1024 is cut from
    // 1.024 to 1.
    SetPressure(info.pressure == 0 ? -1.0f : std::min(info.pressure * 0.001f, 1.0f));
    if (m_isDown)
        PostSamples(pointer, info);
}

// With those that the system has kept since the last message.
void CPenInput::PostSamples(UINT32 pointer, const POINTER_PEN_INFO& newest)
{
    UINT32 count = newest.pointerInfo.historyCount;
    std::vector<POINTER_PEN_INFO> samples(count);
    if (count < 2 || !m_routines.getHistory(pointer, &count, samples.data()))
        return PostSample(newest);
    // On return, count may be the number available, which can exceed the buffer: with room for 5
    // and a count of 8, 5 remain and no blank samples are added.
    samples.resize(std::min<size_t>(count, samples.size()));
    std::ranges::for_each(samples, PostSample);
}

void PumpPointerMessages()
{
    // A dispatched message may lead back here; the inner call then leaves the work to the outer
    // one.
    if (s_isPumping)
        return;
    s_isPumping = true;
    // Clears the flag on each way out, an exception included.
    struct Pumped {
        ~Pumped() { s_isPumping = false; }
    } const pumped;
    MSG message;
    while (PeekMessageW(&message, nullptr, kWM_NCPointerUp, WM_POINTERHWHEEL, PM_REMOVE | PM_NOYIELD)) {
        // The system hands out this one whatever is asked for.
        if (message.message == WM_QUIT)
            return PostQuitMessage(static_cast<int>(message.wParam));
        DispatchMessageW(&message);
        if (message.message == kWM_NCPointerUp || message.message == WM_POINTERUP)
            return;
    }
}

}  // namespace Velmar
