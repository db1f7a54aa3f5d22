#include "foundation/run/event_record.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/thread_variable.h"
#include "foundation/run/time.h"

#include <list>

namespace Velmar {

namespace {

CThreadVariable<std::list<CEventRecord>> s_postedEvents;
CThreadVariable<bool> s_isPenPending;

CObjID ButtonOfMessage(const MSG& message)
{
    switch (message.message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_LBUTTONDBLCLK:
        return kMouseButton_Primary;
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_RBUTTONDBLCLK:
        return kMouseButton_Context;
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
    case WM_MBUTTONDBLCLK:
        return kMouseButton_Tertiary;
    case WM_XBUTTONDOWN:
    case WM_XBUTTONUP:
    case WM_XBUTTONDBLCLK:
        return GET_XBUTTON_WPARAM(message.wParam) == XBUTTON1 ? kMouseButton_Backward : kMouseButton_Forward;
    default:
        return 0;
    }
}

CObjID KindOfMessage(const MSG& message)
{
    switch (message.message) {
    case WM_MOUSEMOVE:
        return kMessage_MouseMoved;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
    case WM_MBUTTONUP:
    case WM_XBUTTONUP:
        return kMessage_MouseUp;
    default:
        return ButtonOfMessage(message) != 0 ? kMessage_MouseDown : CObjID();
    }
}

}  // namespace

CEventRecord CEventRecord::FromMessage(const MSG& message)
{
    return {PointFromIntPoint(message.pt), GetModifierState(true), MessageTimeSeconds(message)};
}

CEventRecord CEventRecord::FromCursor(bool synchronous)
{
    return {GetCursorPosition(), GetModifierState(synchronous), GetTimeSeconds()};
}

CMouseEvent::CMouseEvent(const CEventRecord& record, CObjID button, CObjID kind, uint32_t clickCount)
    : CEventRecord(record)
    , button(button)
    , kind(kind)
    , clickCount(clickCount)
{
}

CMouseEvent::CMouseEvent(const MSG& message)
    : CMouseEvent(FromMessage(message), ButtonOfMessage(message), KindOfMessage(message))
{
}

void CMouseEvent::Set(const CEventRecord& record, CObjID newButton, CObjID newKind)
{
    *this = CMouseEvent(record, newButton, newKind);
}

void PostEvent(const CEventRecord& record)
{
    s_postedEvents->push_back(record);
}

bool TakeEvent(CEventRecord& record)
{
    if (s_postedEvents->empty())
        return false;
    record = s_postedEvents->front();
    s_postedEvents->pop_front();
    return true;
}

void ClearEvents()
{
    s_postedEvents->clear();
}

bool IsPenPending()
{
    return s_isPenPending;
}

void SetPenPending(bool pending)
{
    s_isPenPending = pending;
}

}  // namespace Velmar
