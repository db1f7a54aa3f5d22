#pragma once
// A scroll pane that may have a context menu and a field to edit a text in its place. Whatever moves the
// content or takes the keys away hides the field.

#include "controls/scroll/scroll_pane.h"
#include "controls/text/edit_string.h"

namespace Velmar {

class CMenu;

// Where a context menu comes up: a point of the sheet, and which point of the menu lies there, as fractions
// of its width and height.
struct MenuPlacement {
    CPointD point;
    CPointD alignment = {};
};

class CSheet : public CScrollPane {
public:
    CSheet(CView& enclosingView, const ViewPlacement& placement);

    CMenu* GetContextMenu() const { return m_contextMenu; }
    void SetContextMenu(CMenu* menu) { m_contextMenu = menu; }  // the caller's; may be null

    // A new field over the rectangle, with the text selected when it gets the keys.
    CEditString& BeginEdit(const CRectD& rect, const CFont& font, const CString& text, const EditStyle& style,
                           bool makeTarget);
    void HideEditor();
    CEditString* GetActiveEditor() const;  // null while nothing is edited

    void Dispose() override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    // For a click at this point.
    virtual MenuPlacement GetMenuPlacement(const CPointD& click) const;
    // The menu's target is the sheet.
    void PopupMenu(CMenu& menu, const CMouseEvent& event)
    {
        PopupMenu(menu, event, GetMenuPlacement(event.position));
    }
    void PopupMenu(CMenu& menu, const CMouseEvent& event, const MenuPlacement& placement);
    // Makes the field for BeginEdit, in the sheet. An override may make one of another class, as for numbers.
    virtual CEditString& CreateEditor(const ViewPlacement& placement, const CFont& font,
                                      const EditStyle& style);
    // A key that the sheet gets while it can use it.
    virtual bool HandleSheetKey(CKeyboardMessage& message);

    void FrameChanged(const CRectD& delta) override;
    void DidScroll(double dx, double dy) override;
    void Deactivated() override;
    void TargetChainLeft() override;

private:
    void DeleteEditor();

    CMenu* m_contextMenu = nullptr;
    CEditString* m_editor = nullptr;  // a subview
};

// What sheets are told by layout texts.
ViewPlacement GetLayoutSheetPlacement(const CLayoutContext& context, const CView& parent);

}  // namespace Velmar
