#pragma once
// One of the contents that a switch pane shows by turns. Who lets the user choose shows its title.

#include "windows/pane/pane.h"

namespace Velmar {

class CCasePane : public CPane {
public:
    CCasePane(CView& enclosingView, const ViewPlacement& placement, const CString& title)  // or its key
        : CPane(enclosingView, placement)
        , m_title(CString(title).Localize())
    {
        SetTargetOptions(true, HasOption(kView_Bullseye), HasOption(kView_TabStop));
    }

    const CString& GetTitle() const { return m_title; }
    virtual void SetTitle(const CString& title) { m_title = title; }

private:
    CString m_title;
};

}  // namespace Velmar
