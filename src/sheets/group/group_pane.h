#pragma once
// A group of controls, with a frame around it if the layout says so. Of the radio buttons that lie directly
// in it one at most is on; their values hold the choice, the group keeps none of its own. When the user makes
// another choice, the supervisors get a CValMsg<CObjID> of the kind kValue_Committed with the identifiers of
// the buttons. The arrow keys move from button to button.

#include "controls/button_control.h"
#include "windows/pane/frame_pane.h"

namespace Velmar {

class CGroupPane : public CFramePane {
public:
    using CFramePane::CFramePane;

    // The radio button that is on; 0 when there is none.
    CObjID GetSelectedId() const;
    void SetSelectedId(CObjID id);  // reports nothing
    // As the user does. A button that isn't in the group turns off those that are.
    void SelectButton(const CButtonControl& button);

    // Buttons of any kind that can be the target now; null when there is none. After the last one comes the
    // first.
    CPane* GetFirstButton() const;
    CPane* GetLastButton() const;
    CPane* GetNextButton(const CPane* start, bool forward) const;

    bool HandleCommand(CCommandMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

private:
    template <class Visit>
    void ForEachRadio(Visit visit) const;
    CPane* FindButton(size_t index, bool forward) const;
};

}  // namespace Velmar
