#include "windows/tips/tip.h"
#include "windows/view/view.h"

namespace Velmar {

void CView::AddTip(const CString& text, TipKind kind)
{
    AttachTip(std::make_unique<CTip>(*this, text, kind));
}

void CView::AttachTip(std::unique_ptr<CTip> tip)
{
    if (tip)
        m_tips.push_back(std::move(tip));
}

void CView::RemoveAllTips()
{
    CTip::ClearHelpTextOf(*this);
    m_tips.clear();
}

const CTip* CView::FindTip(uint32_t kind, uint32_t fallback) const
{
    const CTip* oldest = nullptr;
    for (size_t i = m_tips.size(); i-- > 0;) {
        if (m_tips[i]->GetKind() == kind)
            return m_tips[i].get();
        if (m_tips[i]->GetKind() == fallback)
            oldest = m_tips[i].get();
    }
    return oldest;
}

// A view without a tip of its own shows that of the view around it.
void CView::ShowTip(const CEventRecord& event)
{
    if (const CTip* tip = FindTip(IsEnabled() ? kTip_Enabled : kTip_Disabled, kTip_Always))
        return CTip::Activate(tip);
    CView* enclosing = GetEnclosingView();
    if (!enclosing)
        return CTip::HideActive();
    CEventRecord outside = event;
    outside.position = LocalToParent(event.position);
    enclosing->ShowTip(outside);
}

void CView::UpdateHelpText()
{
    for (const CView* view = this; view; view = view->GetEnclosingView()) {
        const uint32_t kind = view->IsEnabled() ? kTip_HelpEnabled : kTip_HelpDisabled;
        if (const CTip* tip = view->FindTip(kind, kTip_Help))
            return CTip::ShowHelpText(*tip);
    }
    CTip::ClearHelpText();
}

}  // namespace Velmar
