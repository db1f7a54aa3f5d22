#pragma once
// Shows one of its case panes and hides the others. Cases count from 1, in the order of the subviews; 0 is
// none.

#include "controls/switch/case_pane.h"

#include <vector>

namespace Velmar {

class CSwitchPane : public CPane {
public:
    // Shows the case of that identifier once all its subviews are built.
    CSwitchPane(CView& enclosingView, const ViewPlacement& placement, CObjID caseId = {});

    uint32_t CountCases() const { return static_cast<uint32_t>(GetCases().size()); }
    CCasePane* GetCase(uint32_t number) const;  // null when there is none of that number
    uint32_t GetCaseNumber(CObjID id) const;

    CObjID GetCurrentCaseId() const { return m_currentId; }
    uint32_t GetCurrentCaseNumber() const { return GetCaseNumber(m_currentId); }
    CCasePane* GetCurrentCase() const { return GetCase(GetCurrentCaseNumber()); }

    // Where no case matches, none is shown.
    void ShowCaseByNumber(uint32_t number);
    void ShowCaseById(CObjID id);  // all cases that share it

protected:
    void Initialize() override;

private:
    std::vector<CCasePane*> GetCases() const;

    CObjID m_currentId;
};

}  // namespace Velmar
