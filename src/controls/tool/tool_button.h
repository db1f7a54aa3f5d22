#pragma once

#include "controls/buttons/custom_button.h"
#include "controls/tool/tool_set.h"

namespace Velmar {

// Stands for the tool of a set, or for the item of a tool, that has the same identifier as the button. A
// press chooses it at once; the button is on while it is the current one.
class CToolButton : public CCustomButton {
public:
    CToolButton(CView& enclosingView, const ViewPlacement& placement, CObjID toolSetId);
    ~CToolButton() override;

    CToolItem* GetItem() const;  // its own, or the tool's current one
    bool ScalesIconsWithFont() const override { return true; }

protected:
    void Clicked(uint32_t modifiers, double time) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;
    void Draw(const CViewRegion& request) override;

private:
    friend class CToolSet;

    void ShowChoice();

    CToolSet* m_toolSet;
};

}  // namespace Velmar
