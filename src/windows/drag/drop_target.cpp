/*
 * Registers a window with the system as a place to drop on and passes each report to the view
 * under the pointer. DragEnter, DragOver and Drop run through Ask, which builds a CDrop, lets the
 * views choose and returns the effect. The keys and point it stores serve DragLeave, for which the
 * system gives none. CRegistration ties the target to the window's life, while the system may hold
 * the target longer, so the window can be forgotten.
 */
#include "foundation/error/reporter.h"
#include "windows/desktop/desktop.h"
#include "windows/drag/com_object.h"
#include "windows/drag/drop.h"
#include "windows/window/window.h"

#include <ole2.h>
#include <shlobj.h>

namespace Velmar {

namespace {

using Microsoft::WRL::ComPtr;

// Where the system reports what is dragged over a window. It passes that on to the view under the pointer.
class CWinDragTarget final : public CComObject<IDropTarget> {
public:
    explicit CWinDragTarget(CWindow& window)
        : m_window(&window)
    {
        // If this fails, m_image stays null and the drag goes on without the picture; each use
        // tests for it.
        CoCreateInstance(CLSID_DragDropHelper, nullptr, CLSCTX_INPROC_SERVER, IID_PPV_ARGS(&m_image));
    }

    void ForgetWindow()
    {
        // Cleared first, so later calls from the system find no window and Ask answers with no
        // effect.
        m_window = nullptr;
        if (m_data)
            EndDrag();
    }

    STDMETHODIMP DragEnter(IDataObject* data, DWORD keys, POINTL point, DWORD* effect) override
    {
        m_data = data;
        if (m_image && m_window) {
            POINT place{point.x, point.y};
            m_image->DragEnter(m_window->GetHWND(), data, &place, *effect);
        }
        return Ask(keys, point, effect, [this](CDrop& drop) {
            CDesktop::Instance()->SetDragWindow(m_window);
            return CView::DragOverView(FindTarget(drop), drop);
        });
    }

    STDMETHODIMP DragOver(DWORD keys, POINTL point, DWORD* effect) override
    {
        if (m_image) {
            POINT place{point.x, point.y};
            m_image->DragOver(&place, *effect);
        }
        return Ask(keys, point, effect, [this](CDrop& drop) {
            CView* target = FindTarget(drop);
            CView* previous = CView::GetDropTargetView();
            if (!target && IsOurs(previous) && !previous->CanAcceptDrag(drop)) {
                // The views asked by FindTarget may have changed the action, so it is chosen
                // afresh before the previous view is asked.
                drop.ChooseAction(kDrop_None);
                target = previous->GetDropTarget(drop);
            }
            return CView::DragOverView(target, drop);
        });
    }

    STDMETHODIMP DragLeave() override
    {
        if (m_image)
            m_image->DragLeave();
        ReportExceptions([&] {
            CView* previous = CView::GetDropTargetView();
            if (!IsOurs(previous))
                return;
            CDrop drop(m_data.Get(), m_keys, m_point, m_effect);
            // Cleared before the call, so no target view is left behind if DragLeave throws.
            CView::SetDropTargetView(nullptr);
            previous->DragLeave(drop);
        });
        EndDrag();
        return S_OK;
    }

    STDMETHODIMP Drop(IDataObject* data, DWORD keys, POINTL point, DWORD* effect) override
    {
        m_data = data;
        if (m_image) {
            POINT place{point.x, point.y};
            m_image->Drop(data, &place, *effect);
        }
        Ask(keys, point, effect, [this](CDrop& drop) {
            CView* target = FindTarget(drop);
            // The view handles the drop before Ask reads the effect, so it can still change the
            // action while it does so.
            if (target)
                target->Drop(drop);
            return target != nullptr;
        });
        CView::SetDropTargetView(nullptr);
        EndDrag();
        return S_OK;
    }

private:
    // Has the drop handled and gives the system the effect of the action that the view has chosen. The work
    // answers whether a view takes the drop.
    template <class Work>
    HRESULT Ask(DWORD keys, const POINTL& point, DWORD* effect, Work work)
    {
        m_keys = keys;
        m_point = point;
        // Stays so if the window is gone, no view takes the drop or something throws.
        m_effect = DROPEFFECT_NONE;
        const ComPtr<CWinDragTarget> self(this);  // a view may close the window
        ReportExceptions([&] {
            if (!m_window)
                return;
            // On entry *effect holds what the source allows, and on return what was chosen: copy |
            // move (3) comes in, and a view that picks copy sends back 1.
            CDrop drop(m_data.Get(), keys, point, *effect);
            if (work(drop))
                m_effect = drop.GetEffect();
        });
        *effect = m_effect;
        return S_OK;
    }

    CView* FindTarget(CDrop& drop) const
    {
        // Needs a window, which Ask has checked. The action is chosen first so that GetDropTarget
        // can see it and change it.
        drop.ChooseAction(kDrop_None);
        const CPointD point = m_window->PortToViewPoint(drop.GetEvent().position);
        return m_window->FindViewAt(PointFromIntPoint(IntPointFromPoint(point)))->GetDropTarget(drop);
    }

    // The drop target view is shared by all windows, so it may belong to another one, which this
    // target must leave alone.
    bool IsOurs(const CView* view) const { return m_window && view && view->GetWindow() == m_window; }

    void EndDrag()
    {
        if (auto* desktop = CDesktop::Instance(false))
            desktop->SetDragWindow(nullptr);
        m_data = nullptr;
    }

    CWindow* m_window;           // null when it is gone
    ComPtr<IDataObject> m_data;  // while something is dragged
    DWORD m_keys = 0;
    POINTL m_point = {};
    DWORD m_effect = DROPEFFECT_NONE;
    ComPtr<IDropTargetHelper> m_image;  // draws what is dragged
};

// Holds OLE and the registration for as long as it lives. OLE must be started on this thread
// before RegisterDragDrop, so m_hasOle is the first member. OleInitialize also succeeds when OLE
// is already running, and that call needs its own OleUninitialize too.
class CRegistration final : public CDropRegistration {
public:
    explicit CRegistration(CWindow& window)
        : m_hasOle(SUCCEEDED(OleInitialize(nullptr)))
        , m_window(window.GetHWND())
    {
        m_target = new CWinDragTarget(window);
        RegisterDragDrop(m_window, m_target.Get());
    }
    ~CRegistration() override
    {
        // The target lets go of the window before the system is told, so a late call can't reach
        // it.
        m_target->ForgetWindow();
        RevokeDragDrop(m_window);
        // Released by hand because members go only after this body, when OLE would already be
        // closed, and the target holds a COM helper.
        m_target = nullptr;
        if (m_hasOle)
            OleUninitialize();
    }

private:
    bool m_hasOle;  // this thread's, as long as the window stands
    HWND m_window;
    ComPtr<CWinDragTarget> m_target;
};

}  // namespace

// The caller owns the result and must destroy it while the window still exists, as the target
// keeps a plain pointer to it.
std::unique_ptr<CDropRegistration> RegisterDropTarget(CWindow& window)
{
    return std::make_unique<CRegistration>(window);
}

}  // namespace Velmar
