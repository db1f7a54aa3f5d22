/*
 * Turns what the system reports about a drag into a position with modifiers, a set of formats and
 * an action, and turns the chosen action back into the system's effect. A view is given the CDrop,
 * calls ChooseAction or SetAction, and GetEffect then yields the answer for the source. Format
 * numbers come from one table, which the source side of a drag uses too.
 */
#include "windows/drag/drop.h"

#include "foundation/run/input_state.h"
#include "foundation/run/time.h"
#include "windows/drag/drag.h"

#include <ole2.h>
#include <shldisp.h>
#include <shlobj.h>

namespace Velmar {

using Microsoft::WRL::ComPtr;

CDrop::CDrop(IDataObject* data, DWORD keys, const POINTL& point, DWORD allowedEffects)
    : m_drag(std::dynamic_pointer_cast<CDrag>(CTracker::Current()))
    , m_data(data)
    , m_keys(keys)
    , m_allowedEffects(allowedEffects)
{
    uint32_t modifiers = 0;
    SetFlagBit(modifiers, kModifier_Control | kModifier_Command, keys & MK_CONTROL);
    SetFlagBit(modifiers, kModifier_Alt, keys & MK_ALT);
    SetFlagBit(modifiers, kModifier_Shift, keys & MK_SHIFT);
    m_event = {{static_cast<double>(point.x), static_cast<double>(point.y)}, modifiers, GetTimeSeconds()};
}

// Data, keys and allowed effects stay empty, so CanMove, CanCopy and CanLink are false and
// ChooseAction keeps whatever is proposed.
CDrop::CDrop(std::shared_ptr<CDrag> drag, const CEventRecord& event)
    : m_drag(std::move(drag))
    , m_event(event)
{
}

CDrop::~CDrop() = default;

uint32_t CDrop::GetFormats(uint32_t wanted) const
{
    ComPtr<IEnumFORMATETC> formats;
    if (!m_data || wanted == 0 || FAILED(m_data->EnumFormatEtc(DATADIR_GET, &formats)) || !formats)
        return 0;
    uint32_t found = 0;
    // Stops as soon as all wanted formats are found. The result may hold others as well: if only
    // files (1) are wanted and a descriptor is listed first, it is 3, so test single bits.
    for (FORMATETC format; (found & wanted) != wanted && formats->Next(1, &format, nullptr) == S_OK;) {
        // The enumerator leaves the device description to the caller to free; null is allowed.
        CoTaskMemFree(format.ptd);
        if (format.cfFormat == CF_HDROP)
            found |= kDropFormat_Files;
        else if (format.cfFormat == GetDragClipboardFormat(DragFormat::FileGroupDescriptor))
            found |= kDropFormat_VirtualFiles;
    }
    return found;
}

bool CDrop::IsAsyncCapable() const
{
    ComPtr<IDataObjectAsyncCapability> capability;
    BOOL isAsync = FALSE;
    return m_data && SUCCEEDED(m_data.As(&capability)) && SUCCEEDED(capability->GetAsyncMode(&isAsync)) &&
           isAsync;
}

void CDrop::ChooseAction(DropAction proposed)
{
    const bool shift = m_keys & MK_SHIFT;
    const bool control = m_keys & MK_CONTROL;
    m_action = proposed;
    // The order matters, as each later match replaces the earlier one. With all effects allowed,
    // Control and Shift go from move to copy to link; if linking isn't allowed, they end at copy.
    // With no keys and nothing proposed, move is taken first.
    if (CanMove() && (m_action == kDrop_None || shift))
        m_action = kDrop_Move;
    if (CanCopy() && (m_action == kDrop_None || control))
        m_action = kDrop_Copy;
    if (CanLink() && (m_action == kDrop_None || (control && shift)))
        m_action = kDrop_Link;
}

DropAction GetActionOfEffect(DWORD effect)
{
    // Several bits give one action, with move first: copy | move (3) is kDrop_Move. Bits other
    // than these three alone give kDrop_Other.
    return effect == DROPEFFECT_NONE  ? kDrop_None
           : effect & DROPEFFECT_MOVE ? kDrop_Move
           : effect & DROPEFFECT_COPY ? kDrop_Copy
           : effect & DROPEFFECT_LINK ? kDrop_Link
                                      : kDrop_Other;
}

DWORD CDrop::GetEffect() const
{
    switch (m_action) {
    case kDrop_Move:
        return DROPEFFECT_MOVE;
    case kDrop_Copy:
        return DROPEFFECT_COPY;
    case kDrop_Link:
        return DROPEFFECT_LINK;
    default:
        return DROPEFFECT_NONE;
    }
}

CLIPFORMAT GetDragClipboardFormat(DragFormat format)
{
    // The entries must stand in the order of DragFormat, which is the index. They are registered
    // once, at the first call.
    static const CLIPFORMAT formats[] = {
        static_cast<CLIPFORMAT>(RegisterClipboardFormatW(L"FileGroupDescriptorW")),
        static_cast<CLIPFORMAT>(RegisterClipboardFormatW(L"FileContents")),
        static_cast<CLIPFORMAT>(RegisterClipboardFormatW(L"TargetCLSID")),
        static_cast<CLIPFORMAT>(RegisterClipboardFormatW(L"Performed DropEffect")),
    };
    return formats[static_cast<int>(format)];
}

}  // namespace Velmar
