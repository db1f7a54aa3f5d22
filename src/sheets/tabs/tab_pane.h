#pragma once

#include "sheets/tabs/tab_panel.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CTabDock;

// A panel in a dock, which shows one of its panels at a time. The views of the panel lie in it.
class CTabPane : public CPane {
public:
    CTabPane(CView& enclosingView, const ViewPlacement& placement, CTabPanelClient* client = nullptr);
    CTabPane(CTabDock& dock, CTabPanelClient& client);  // as large as the client says
    ~CTabPane() override;

    CTabDock* GetDock() const;  // null while no dock has it
    CTabPanelClient* GetClient() const { return m_client; }
    void SetClient(CTabPanelClient* client) { m_client = client; }
    CString GetTitle() const { return m_client ? m_client->GetTitle() : CString(); }
    CMenu* GetMenu() const { return m_client ? m_client->GetMenu() : nullptr; }

    void SetPlace(const TabPanelPlace& place);
    void Select();  // its dock shows it

    TabPanelSizes GetSizes() const;
    void StoreSize();  // for the client, as it is now

protected:
    void FrameChanged(const CRectD& delta) override;

private:
    CTabPanelClient* m_client;
};

}  // namespace Velmar
