#pragma once

#include "controls/choice/radio_popup.h"

namespace Velmar {

class CSwitchPane;

// Lists the cases of a switch pane, which may be anywhere in the window, and shows the chosen one.
class CSwitchPopup : public CRadioPopup {
public:
    CSwitchPopup(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                 const RadioStyle& style, CObjID switchId);

    CSwitchPane* GetSwitchPane() const;  // null when there is none of that identifier
    // After a change of the cases, and after the program has shown another one.
    void RebuildItems();
    void SyncChoice();

protected:
    void Initialize() override;
    void ReportChoice(uint32_t previous) override;

private:
    CObjID m_switchId;
};

}  // namespace Velmar
