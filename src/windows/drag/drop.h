#pragma once
// What is being dragged over a view, and may be dropped there: where, with which keys, and what the source
// allows. The view chooses the action.

#include "foundation/run/event_record.h"

#include <memory>
#include <wrl/client.h>

struct IDataObject;

namespace Velmar {

class CDrag;

enum DropAction : uint32_t {
    kDrop_None = 0,
    kDrop_Move = 1,
    kDrop_Copy = 2,
    kDrop_Link = 3,
    kDrop_Other = 5,  // the receiver did something that the source doesn't know
};

// What the system's bits for a drop that is done come to.
DropAction GetActionOfEffect(DWORD effect);

// What a data object offers.
enum DropFormat : uint32_t { kDropFormat_Files = 1, kDropFormat_VirtualFiles = 2 };

class CDrop {
public:
    // The system drags: the point is the screen's, keys and effects are the system's bits.
    CDrop(IDataObject* data, DWORD keys, const POINTL& point, DWORD allowedEffects);
    // A drag that stays inside the application.
    CDrop(std::shared_ptr<CDrag> drag, const CEventRecord& event);
    ~CDrop();

    CDrag* GetDrag() const { return m_drag.get(); }  // null when it comes from elsewhere
    const CEventRecord& GetEvent() const { return m_event; }
    IDataObject* GetData() const { return m_data.Get(); }  // null for a drag inside the application

    // Which of the wanted formats there are.
    uint32_t GetFormats(uint32_t wanted) const;
    bool IsAsyncCapable() const;

    bool CanMove() const { return m_allowedEffects & kEffect_Move; }
    bool CanCopy() const { return m_allowedEffects & kEffect_Copy; }
    bool CanLink() const { return m_allowedEffects & kEffect_Link; }

    // Control copies, Shift moves, both together link. Without keys the proposed action stays, or the first
    // one that is allowed is taken.
    void ChooseAction(DropAction proposed);
    void SetAction(DropAction action) { m_action = action; }
    DropAction GetAction() const { return m_action; }
    DWORD GetEffect() const;

private:
    enum Effect : DWORD { kEffect_Copy = 1, kEffect_Move = 2, kEffect_Link = 4 };

    std::shared_ptr<CDrag> m_drag;
    CEventRecord m_event;
    DropAction m_action = kDrop_None;
    Microsoft::WRL::ComPtr<IDataObject> m_data;
    DWORD m_keys = 0;
    DWORD m_allowedEffects = 0;
};

// The system's number for a format of dragged data.
enum class DragFormat { FileGroupDescriptor, FileContents, TargetClass, PerformedEffect };
CLIPFORMAT GetDragClipboardFormat(DragFormat format);

}  // namespace Velmar
