// Whether a view is shown, enabled and active. Each of these holds for a view when it holds for the view
// itself and for all its parents; who changes tells the subviews.

#include "foundation/run/messenger_watch.h"
#include "windows/pane/pane.h"
#include "windows/view/view.h"

namespace Velmar {

void CView::SetState(State state, bool on)
{
    m_state = on ? m_state | state : m_state & ~state;
}

void CView::AdoptParentState(const CView* parent)
{
    SetContext(parent ? parent->m_context : nullptr);
    SetState(kShownInParent, parent && parent->IsVisible());
    SetState(kEnabledInParent, parent && parent->IsEnabled());
    SetState(kActiveWindow, parent && parent->IsActive());
    m_mode = parent ? parent->m_mode : Mode::None;
    for (size_t i = 0; i < CountSubviews(); ++i) {
        GetSubview(i)->AdoptParentState(this);
        GetSubview(i)->UpdateMessengerState();
    }
}

// ---- shown ----

void CView::Show()
{
    if (IsShown())
        return;
    SetState(kShown, true);
    if (!Has(kShownInParent))
        return;
    UpdateMessengerState();
    Shown();
    Invalidate();
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetShownInParent(true);
}

void CView::Hide()
{
    if (!IsShown())
        return;
    const bool wasVisible = IsVisible();
    if (wasVisible) {
        for (size_t i = 0; i < CountSubviews(); ++i)
            GetSubview(i)->SetShownInParent(false);
        ForgetMouseOverView(*this);
        Invalidate();
        Hidden();
    }
    SetState(kShown, false);
    if (wasVisible)
        UpdateMessengerState();
}

void CView::SetShownInParent(bool shown)
{
    const bool wasVisible = IsVisible();
    SetState(kShownInParent, shown);
    const bool isVisible = IsVisible();
    if (isVisible && !wasVisible) {
        UpdateMessengerState();
        Shown();
    }
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetShownInParent(isVisible);
    if (wasVisible && !isVisible) {
        ForgetMouseOverView(*this);
        Hidden();
        UpdateMessengerState();
    }
}

// ---- enabled ----

void CView::Enable()
{
    if (Has(kEnabledSelf))
        return;
    SetState(kEnabledSelf, true);
    if (!Has(kEnabledInParent))
        return;
    UpdateMessengerState();
    Enabled();
    if (IsVisible())
        Invalidate();
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetEnabledInParent(true);
}

void CView::Disable()
{
    if (!Has(kEnabledSelf))
        return;
    SetState(kEnabledSelf, false);
    if (!Has(kEnabledInParent))
        return;
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetEnabledInParent(false);
    if (IsVisible())
        Invalidate();
    Disabled();
    UpdateMessengerState();
}

void CView::SetEnabledInParent(bool enabled)
{
    const bool wasEnabled = IsEnabled();
    SetState(kEnabledInParent, enabled);
    const bool isEnabled = IsEnabled();
    if (isEnabled && !wasEnabled) {
        UpdateMessengerState();
        Enabled();
    }
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetEnabledInParent(isEnabled);
    if (wasEnabled && !isEnabled) {
        Disabled();
        UpdateMessengerState();
    }
}

// ---- active ----

void CView::Activate()
{
    if (IsActive())
        return;
    SetState(kActiveWindow, true);
    if (HasOption(kView_InvalidOnActivate) && IsVisible())
        Invalidate();
    Activated();
    if (IsTarget())
        FocusNativeWindow();
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->Activate();
}

void CView::Deactivate()
{
    if (!IsActive())
        return;
    SetState(kActiveWindow, false);
    if (HasOption(kView_InvalidOnActivate) && IsVisible())
        Invalidate();
    // A field reports its text now, and whoever hears of it may take this view away.
    const CMessengerWatch self(*this);
    for (size_t i = 0; self.IsThere() && i < CountSubviews(); ++i)
        GetSubview(i)->Deactivate();
    if (!self.IsThere())
        return;
    ForgetMouseOverView(*this);
    Deactivated();
}

// ---- the window's size ----

void CView::SetMode(Mode mode)
{
    if (m_mode == mode)
        return;
    m_mode = mode;
    // A window that is minimised ends with itself, else it begins with itself.
    if (mode != Mode::Minimized)
        ModeChanged();
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->SetMode(mode);
    if (mode == Mode::Minimized)
        ModeChanged();
}

// ---- options ----

void CView::SetOption(uint32_t options, bool on)
{
    m_options = on ? m_options | options : m_options & ~options;
}

void CView::SetTargetOptions(bool target, bool bullseye, bool tabStop)
{
    SetOption(kView_TabStop, tabStop);
    SetOption(kView_Bullseye, bullseye || tabStop);
    SetOption(kView_Target, target || bullseye || tabStop);
    UpdateMessengerState();
}

void CView::UpdateMessengerState()
{
    const bool isUsable = IsVisible() && IsEnabled();
    SetTargetEnabled(isUsable && HasOption(kView_Target));
    SetTargetActive(isUsable && HasOption(kView_Bullseye));
}

}  // namespace Velmar
