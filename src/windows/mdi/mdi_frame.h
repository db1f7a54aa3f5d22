#pragma once
// The application's main window, which keeps its document windows inside: in the one MDI pane among its
// views.

#include "foundation/ident/framework_ids.h"
#include "windows/window/window.h"

namespace Velmar {

class CMDIPane;

class CMDIFrame : public CWindow {
public:
    // The placement's type is ignored. The pane is found by its identifier; 0 is none.
    CMDIFrame(CExecutable* supervisor, WindowPlacement placement, CObjID paneId = kMDIFrame_MDIPane);

    CMDIPane* GetMDIPane() const;
    HWND GetMDIClient() const override;

    LRESULT HandleMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    // Closing the frame ends the application.
    bool HandleCommand(CCommandMessage& message) override;

private:
    CObjID m_paneId;
};

}  // namespace Velmar
