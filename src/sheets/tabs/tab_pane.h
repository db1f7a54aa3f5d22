#pragma once

#include "sheets/tabs/tab_panel.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CTabDock;

// A panel in a dock, which shows one of its panels at a time. The views of the panel lie in it.
class CTabPane : public CPane {
public:
    // In a dock it is the pane of the client that the dock takes in just now.
    CTabPane(CView& enclosingView, const ViewPlacement& placement);
    explicit CTabPane(CTabDock& dock);  // as large as the client says
    ~CTabPane() override;

    CTabDock* GetDock() const;  // null while no dock has it
    CTabPanelClient* GetClient() const { return m_client; }
    void ForgetClient() { m_client = nullptr; }
    CString GetTitle() const { return m_client ? m_client->GetTitle() : CString(); }
    CMenu* GetMenu() const { return m_client ? m_client->GetMenu() : nullptr; }

    void SetPlace(const TabPanelPlace& place);
    void Select();  // its dock shows it

    TabPanelSizes GetSizes() const;
    void StoreSize();  // for the client, as it is now

protected:
    void FrameChanged(const CRectD& delta) override;

private:
    CTabPanelClient* m_client = nullptr;
};

}  // namespace Velmar
