#pragma once
// The part of an MDI frame in which its document windows live: a pane around the system's window for them,
// which follows the pane's place and state.

#include "windows/pane/pane.h"

namespace Velmar {

class CMDIPane : public CPane {
public:
    CMDIPane(CView& enclosingView, ViewPlacement placement);
    ~CMDIPane() override;

    HWND GetClientWindow() const { return m_client; }  // null when the pane stands in no window
    HWND GetNativeWindow() override { return m_client ? m_client : CPane::GetNativeWindow(); }

    // A command that the area's native window sends. Answers whether it was handled.
    virtual bool HandleClientCommand(uint16_t /*id*/, uint16_t /*code*/) { return false; }

protected:
    // All messages of the area's native window, such as clicks beside the documents. Who overrides it calls
    // it for the others.
    virtual LRESULT HandleClientMessage(const MSG& message);

    void FrameChanged(const CRectD& delta) override;
    void SetWorldScale(float oldScale, float newScale) override;
    void Draw(const CViewRegion& request) override;
    void Shown() override;
    void Hidden() override;
    void Enabled() override;
    void Disabled() override;

private:
    static LRESULT CALLBACK ClientProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam);

    void CreateClient();
    HWND ReleaseClient();
    void PlaceClient();
    CRectI GetClientRect() const;  // in pixels of the window
    bool HandleClientKey(const MSG& message);

    HWND m_client = nullptr;
    WNDPROC m_previousProcedure = nullptr;
};

}  // namespace Velmar
