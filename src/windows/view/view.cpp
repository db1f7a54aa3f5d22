/*
 * Builds and takes down the tree of views and searches it. A view holds raw pointers to the panes
 * it owns, and each pane points back to its enclosing view; inserting and removing change both
 * sides together. Searches go down through the subviews or up through the enclosing views.
 * InitializeTree runs once the tree is built, and the destructor deletes what is still in it.
 */
#include "windows/view/view.h"

#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/tips/tip.h"
#include "windows/track/tracker.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

CView::CView(CMessenger* supervisor, CContext* context, const ViewPlacement& placement)
    : m_position(TopLeft(placement.frame))
    , m_options(placement.options)
    , m_binding(placement.binding)
{
    // A frame from (10, 20) to (110, 70) gives the position (10, 20) and bounds of 100 by 50 that
    // begin at zero.
    const CPointD size = RectSize(placement.frame);
    const CPointD imageSize = placement.imageSize.value_or(size);
    m_bounds = {0, 0, size.x, size.y};
    m_image = m_layout = {0, 0, imageSize.x, imageSize.y};

    if (!HasOption(kView_Invisible))
        m_state |= kShown;
    if (!HasOption(kView_Disabled))
        m_state |= kEnabledSelf;

    SetSupervisor(supervisor);
    CMessenger::SetId(placement.id);
    SetContext(context);
    SetTargetOptions(HasOption(kView_Target), HasOption(kView_Bullseye), HasOption(kView_TabStop));
    CView::UpdateImageRect();
}

CView::~CView()
{
    LetGoOfPointer();
    CTracker::ForgetView(*this);
    DeleteSubviews();
}

void CView::SetContext(CContext* context)
{
    m_context = context;
    m_port = context;
}

CWindow* CView::GetWindow() const
{
    return dynamic_cast<CWindow*>(m_context);
}

CExecutable* CView::GetExecutable() const
{
    return dynamic_cast<CExecutable*>(m_context);
}

size_t CView::IndexOfSubview(const CPane* pane) const
{
    return std::find(m_subviews.begin(), m_subviews.end(), pane) - m_subviews.begin();
}

void CView::InsertSubview(size_t index, CPane* pane)
{
    if (!pane)
        return;
    // The pane leaves its old parent before the index is clamped, as that may be this view: moving
    // the first of three panes to index 3 finds two left and appends it.
    if (CView* before = pane->GetEnclosingView())
        before->RemoveSubview(pane);
    m_subviews.insert(m_subviews.begin() + std::min(index, m_subviews.size()), pane);
    pane->SetEnclosingView(this);
}

void CView::RemoveSubview(CPane* pane)
{
    if (!pane)
        return;
    pane->SetTargetEnabled(false);
    pane->SetTargetActive(false);
    // Invalidated while the pane still has its enclosing view, through which its area is found.
    if (pane->IsVisible())
        pane->Invalidate();
    if (pane->GetEnclosingView() == this)
        pane->SetEnclosingView(nullptr);
    std::erase(m_subviews, pane);
}

void CView::DeleteSubviews()
{
    while (!m_subviews.empty())
        delete m_subviews.back();  // which takes itself out of the list
}

CView* CView::FindViewById(CObjID id, bool deep) const
{
    for (CPane* pane : m_subviews) {
        if (pane->GetId() == id)
            return pane;
    }
    if (!deep)
        return nullptr;
    for (CPane* pane : m_subviews) {
        if (CView* found = pane->FindViewById(id))
            return found;
    }
    return nullptr;
}

CView* CView::FindAncestorById(CObjID id, bool all) const
{
    CView* view = GetEnclosingView();
    // Without all, the first mismatch ends the search, so only the direct parent is tested.
    while (view && view->GetId() != id)
        view = all ? view->GetEnclosingView() : nullptr;
    return view;
}

CMessenger* CView::FindMessengerById(CObjID id)
{
    for (CPane* pane : m_subviews) {
        if (CMessenger* found = pane->FindById(id))
            return found;
    }
    return nullptr;
}

void CView::InitializeTree()
{
    // The subviews are visited even when this view is initialized already, so panes added later
    // get their turn.
    for (size_t i = m_subviews.size(); i-- > 0;)
        m_subviews[i]->InitializeTree();
    if (IsInitialized())
        return;
    Initialize();
    m_state |= kInitialised;
}

void CView::ResetView()
{
    if (CMessenger* subTarget = GetSubTarget())
        ClearSubTarget(subTarget);
    if (CMessenger* supervisor = GetSupervisor())
        supervisor->ClearSubTarget(this);
    // This clears kInitialised too, so a later InitializeTree calls Initialize again.
    m_state = 0;
    m_options = 0;
    m_mode = Mode::None;
    m_position = {};
    m_bounds = m_image = m_layout = {};
}

}  // namespace Velmar
