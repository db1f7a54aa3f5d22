// Whether a view is shown, enabled and active. Each of these holds for a view when it holds for the view
// itself and for all its parents; who changes tells the subviews.
//
// A field reports its text when it can no longer be edited, and that it is edited when its window is active
// again. Whoever hears of that may take views away.

#include "foundation/error/reporter.h"
#include "foundation/run/messenger_watch.h"
#include "windows/pane/pane.h"
#include "windows/view/view.h"

namespace Velmar {

// Answers whether the view is still there.
template <class Function>
static bool TellSubviews(const CView& view, Function tell)
{
    const CMessengerWatch watch(view);
    std::vector<CPane*> subviews(view.CountSubviews());
    for (size_t i = 0; i < subviews.size(); ++i)
        subviews[i] = view.GetSubview(i);
    for (CPane* pane : subviews) {
        if (!watch.IsThere())
            return false;
        if (view.IndexOfSubview(pane) < view.CountSubviews())
            tell(*pane);
    }
    return watch.IsThere();
}

// Takes one step after the other as long as the view is there, and answers whether it still is.
template <class... Steps>
static bool TakeSteps(CView& view, Steps... steps)
{
    const CMessengerWatch watch(view);
    ((watch.IsThere() ? (view.*steps)() : void()), ...);
    return watch.IsThere();
}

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

// With all that is in it, or not at all.
void CView::Show()
{
    if (IsShown())
        return;
    SetState(kShown, true);
    if (!Has(kShownInParent))
        return;
    const CMessengerWatch self(*this);
    try {
        if (!TakeSteps(*this, &CView::UpdateMessengerState, &CView::Shown))
            return;
        Invalidate();
        TellSubviews(*this, [](CPane& pane) { pane.SetShownInParent(true); });
    } catch (...) {
        if (self.IsThere())
            ReportExceptions([this] { CView::Hide(); });
        if (self.IsThere())
            SetState(kShown, false);
        throw;
    }
}

void CView::Hide()
{
    if (!IsShown())
        return;
    const bool wasVisible = IsVisible();
    if (wasVisible) {
        if (!TellSubviews(*this, [](CPane& pane) { pane.SetShownInParent(false); }))
            return;
        ForgetMouseOverView(*this);
        Invalidate();
        Hidden();
    }
    SetState(kShown, false);
    if (wasVisible)
        UpdateMessengerState();
}

void CView::MarkSubviewsHidden()
{
    for (CPane* pane : m_subviews) {
        pane->SetState(kShownInParent, false);
        pane->MarkSubviewsHidden();
    }
}

void CView::SetShownInParent(bool shown)
{
    const bool wasVisible = IsVisible();
    SetState(kShownInParent, shown);
    const bool isVisible = IsVisible();
    if (isVisible && !wasVisible && !TakeSteps(*this, &CView::UpdateMessengerState, &CView::Shown))
        return;
    const bool isThere = TellSubviews(*this, [&](CPane& pane) { pane.SetShownInParent(isVisible); });
    if (isThere && wasVisible && !isVisible) {
        ForgetMouseOverView(*this);
        Hidden();
        UpdateMessengerState();
    }
}

void CView::WindowShown()
{
    TellSubviews(*this, [](CPane& pane) { pane.WindowShown(); });
}

// ---- enabled ----

void CView::Enable()
{
    if (Has(kEnabledSelf))
        return;
    SetState(kEnabledSelf, true);
    if (!Has(kEnabledInParent) || !TakeSteps(*this, &CView::UpdateMessengerState, &CView::Enabled))
        return;
    if (IsVisible())
        Invalidate();
    TellSubviews(*this, [](CPane& pane) { pane.SetEnabledInParent(true); });
}

void CView::Disable()
{
    if (!Has(kEnabledSelf))
        return;
    SetState(kEnabledSelf, false);
    if (!Has(kEnabledInParent))
        return;
    if (!TellSubviews(*this, [](CPane& pane) { pane.SetEnabledInParent(false); }))
        return;
    if (IsVisible())
        Invalidate();
    const CMessengerWatch self(*this);
    Disabled();
    if (self.IsThere())
        UpdateMessengerState();
}

void CView::SetEnabledInParent(bool enabled)
{
    const bool wasEnabled = IsEnabled();
    SetState(kEnabledInParent, enabled);
    const bool isEnabled = IsEnabled();
    if (isEnabled && !wasEnabled && !TakeSteps(*this, &CView::UpdateMessengerState, &CView::Enabled))
        return;
    const CMessengerWatch self(*this);
    TellSubviews(*this, [&](CPane& pane) { pane.SetEnabledInParent(isEnabled); });
    if (!self.IsThere() || !wasEnabled || isEnabled)
        return;
    Disabled();
    if (self.IsThere())
        UpdateMessengerState();
}

// ---- active ----

// Of views in each other that look different in an inactive window, the outermost has all of them drawn.
static void InvalidateActivation(CView& view)
{
    const auto asks = [](const CView& each) { return each.HasOption(kView_InvalidOnActivate); };
    const CView* around = view.GetEnclosingView();
    while (around && !asks(*around))
        around = around->GetEnclosingView();
    if (!around && asks(view) && view.IsVisible())
        view.Invalidate();
}

void CView::Activate()
{
    if (IsActive())
        return;
    SetState(kActiveWindow, true);
    const CMessengerWatch self(*this);
    Activated();
    if (self.IsThere() && IsTarget())
        FocusNativeWindow();
    if (self.IsThere() && TellSubviews(*this, [](CPane& pane) { pane.Activate(); }))
        InvalidateActivation(*this);
}

void CView::Deactivate()
{
    if (!IsActive())
        return;
    SetState(kActiveWindow, false);
    if (!TellSubviews(*this, [](CPane& pane) { pane.Deactivate(); }))
        return;
    InvalidateActivation(*this);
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
    const CMessengerWatch self(*this);
    SetTargetEnabled(isUsable && HasOption(kView_Target));
    if (self.IsThere())
        SetTargetActive(isUsable && HasOption(kView_Bullseye));
}

}  // namespace Velmar
