// Tab and Shift+Tab go from one tab stop to the next, in the order of the subviews.

#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "windows/pane/pane.h"
#include "windows/view/view.h"

namespace Velmar {

bool CView::HandleKey(CKeyboardMessage& message)
{
    constexpr uint32_t kTab = 9;
    const uint32_t modifiers = message.GetModifiers();
    // Shift is left out of the test, as it only turns the direction round. With Control, Alt or
    // Command the key is no Tab for this purpose.
    const bool isTab = message.IsCharOf(kTab) && !HasOption(kView_NoTabNavigate) &&
                       !(modifiers & (kModifier_Control | kModifier_Alt | kModifier_Command));
    if (!isTab || !IsVisible() || !IsActive() || !IsEnabled())
        return CMessenger::HandleKey(message);

    CView* next = FindNextTabStop(nullptr, !(modifiers & kModifier_Shift));
    if (next && CanResign(0)) {
        next->RevealInScrollers();
        next->TakeFocus();
    }
    // The key counts as handled even if no stop was found or the present target would not resign.
    return true;
}

bool CView::CanTabTo() const
{
    return HasOption(kView_TabStop) && IsTargetable();
}

bool CView::TakeFocus()
{
    return MakeTarget(HasOption(kView_SupressSurrenders));
}

bool CView::FocusFirstTabStop(bool forward)
{
    CView* first = FindNextTabStop(nullptr, forward);
    return first && first->MakeTarget(first->HasOption(kView_SupressSurrenders));
}

CView* CView::FindFirstTabStop()
{
    if (!IsTargetEnabled())
        return nullptr;
    // A view comes before its own subviews here, and after them in FindLastTabStop, so that going
    // backwards reverses the order.
    if (CanTabTo())
        return IsVisible() ? this : nullptr;
    return FindTabStopAfter(0);
}

CView* CView::FindLastTabStop()
{
    if (!IsTargetEnabled())
        return nullptr;
    if (CView* stop = FindTabStopBefore(m_subviews.size()))
        return stop;
    return CanTabTo() && IsVisible() ? this : nullptr;
}

CView* CView::FindTabStopAfter(size_t index) const
{
    for (; index < m_subviews.size(); ++index) {
        if (CView* stop = m_subviews[index]->FindFirstTabStop())
            return stop;
    }
    return nullptr;
}

CView* CView::FindTabStopBefore(size_t index) const
{
    // The index itself is left out: 2 looks at subview 1 and then 0, and 0 looks at none. Testing
    // before the decrement keeps the unsigned index from wrapping inside the loop.
    while (index-- > 0) {
        if (CView* stop = m_subviews[index]->FindLastTabStop())
            return stop;
    }
    return nullptr;
}

// Beyond the last one it begins again at the first.
CView* CView::FindNextTabStop(const CPane* current, bool forward)
{
    if (!IsTargetEnabled())
        return nullptr;
    if (forward) {
        // Starts behind the current subview, or at the first one when there is none. With three
        // subviews and the last one current, the search starts at 3, finds nothing and begins
        // again.
        CView* stop = FindTabStopAfter(current ? IndexOfSubview(current) + 1 : 0);
        return stop ? stop : FindFirstTabStop();
    }
    if (!current)
        return FindLastTabStop();
    if (CView* stop = FindTabStopBefore(IndexOfSubview(current)))
        return stop;
    // Nothing lies before the current subview, so the view itself is next, and if it is no stop,
    // the search goes on from the last.
    return CanTabTo() ? this : FindLastTabStop();
}

}  // namespace Velmar
