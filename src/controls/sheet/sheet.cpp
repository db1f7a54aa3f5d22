/*
 * Keeps a single text field over a scrolling pane for editing in place. BeginEdit deletes the
 * previous field and makes a new one, while HideEditor only hides and disables it, so the field
 * and its text last until the next BeginEdit or Dispose. Scrolling, resizing, deactivation and
 * loss of the target hide the field before the base class acts.
 */
#include "controls/sheet/sheet.h"

#include "controls/menu/menu.h"
#include "foundation/ident/identifiers.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

namespace {

const CObjID kSheet_EditField = RegisterItemId("Velmar/Sheet/EditField");

ViewPlacement WithSheetOptions(ViewPlacement placement)
{
    // The first option is forced on and the second off, whatever the caller passed; the rest go
    // through unchanged.
    placement.options = (placement.options | kView_InvalidOnActivate) & ~kView_DrawParts;
    return placement;
}

}  // namespace

CSheet::CSheet(CView& enclosingView, const ViewPlacement& placement)
    : CScrollPane(enclosingView, WithSheetOptions(placement))
{
}

void CSheet::Dispose()
{
    DeleteEditor();
    CScrollPane::Dispose();
}

MenuPlacement CSheet::GetMenuPlacement(const CPointD& click) const
{
    constexpr double kDistance = 4;  // so that the release doesn't choose the first item
    // A click at x = 100 gives a menu at x = 104, at the same height.
    return {{click.x + kDistance, click.y}};
}

void CSheet::PopupMenu(CMenu& menu, const CMouseEvent& event, const MenuPlacement& placement)
{
    // The copy takes its position from the placement, converted from view to port coordinates, so
    // the menu opens there and not at the click.
    CMouseEvent onScreen = event;
    onScreen.position = ViewToPortPoint(placement.point);
    menu.Popup(this, onScreen, placement.alignment);
}

// ---- the field -------------------------------------------------------------------------------------------

CEditString& CSheet::BeginEdit(const CRectD& rect, const CFont& font, const CString& text,
                               const EditStyle& style, bool makeTarget)
{
    // The old field dies before the arguments are read, so none of them may refer into it.
    DeleteEditor();
    // The text stays where it was drawn, inside the field's frame.
    const CRectD frame = {rect.left - 1, rect.top, rect.right + 1, rect.bottom + 1};
    // A rect of 10, 20, 50, 30 gives a frame of 9, 20, 51, 31, then cut to the sheet's bounds.
    m_editor = &CreateEditor({.frame = IntersectRects(frame, GetBounds()),
                              .options = kView_TabStop | kView_TargetRing,
                              .binding = kBind_Sizeable,
                              .id = kSheet_EditField},
                             font, style);
    m_editor->Enable();
    m_editor->SetText(CString(text).Localize());
    m_editor->Show();
    DrawVisibleNow();
    if (makeTarget) {
        m_editor->BecomeTarget(false);
        m_editor->SelectAll();
    }
    return *m_editor;
}

CEditString& CSheet::CreateEditor(const ViewPlacement& placement, const CFont& font, const EditStyle& style)
{
    return MakePane<CEditString>(*this, placement, font, style);
}

void CSheet::HideEditor()
{
    if (!GetActiveEditor())
        return;
    m_editor->Hide();
    m_editor->Disable();
}

void CSheet::DeleteEditor()
{
    HideEditor();
    // The member is null before the destructor runs, so code called from there finds no field.
    delete std::exchange(m_editor, nullptr);
}

CEditString* CSheet::GetActiveEditor() const
{
    // A hidden field stays in m_editor but counts as none here, which makes repeated HideEditor
    // calls harmless.
    return m_editor && m_editor->IsVisible() && m_editor->IsEnabled() ? m_editor : nullptr;
}

void CSheet::FrameChanged(const CRectD& delta)
{
    HideEditor();
    CScrollPane::FrameChanged(delta);
}

void CSheet::DidScroll(double dx, double dy)
{
    HideEditor();
    CScrollPane::DidScroll(dx, dy);
}

void CSheet::Deactivated()
{
    HideEditor();
    CScrollPane::Deactivated();
}

void CSheet::TargetChainLeft()
{
    HideEditor();
    CScrollPane::TargetChainLeft();
}

// ---- keys ------------------------------------------------------------------------------------------------

bool CSheet::HandleKey(CKeyboardMessage& message)
{
    // The scroll pane gets the key only when the sheet can't take it or HandleSheetKey declines
    // it.
    return (IsVisible() && IsActive() && IsEnabled() && HandleSheetKey(message)) ||
           CScrollPane::HandleKey(message);
}

bool CSheet::HandleSheetKey(CKeyboardMessage& message)
{
    CEditString* editor = GetActiveEditor();
    if (!editor || !editor->IsActive() || !editor->IsInTargetChain() || !message.IsEnter())
        return false;
    // Enter hands the target on while the field is still enabled, and only then hides it.
    editor->PassTargetOn(false);
    HideEditor();
    return true;
}

// ---- the layout ------------------------------------------------------------------------------------------

ViewPlacement GetLayoutSheetPlacement(const CLayoutContext& context, const CView& parent)
{
    constexpr uint32_t kBinding = kBind_Sizeable | kBind_Scrollable | kBind_LimitLeft | kBind_LimitTop;
    return GetLayoutPlacement(context, parent, {.fallback = kView_ContextClick}, {.fallback = kBinding});
}

template <>
class CPaneBuilder<CSheet> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSheet")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSheet>(parent, GetLayoutSheetPlacement(context, parent));
    }
};
// Nothing else here uses this object; constructing it is what hands the name to the base builder.
static CPaneBuilder<CSheet> s_sheetBuilder;

}  // namespace Velmar
