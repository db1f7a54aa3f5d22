#pragma once
// The docks of an enclosure, one under another. Each gets a share of the height, within the limits of the
// panel that it shows. When the enclosure grows, one dock stretches: the last one that can.

#include "foundation/run/messenger_watch.h"
#include "sheets/tabs/tab_dock.h"
#include "sheets/tabs/tab_enclosure.h"

namespace Velmar {

class CTabStack : public CPane {
public:
    // In the enclosure's view.
    CTabStack(CView& enclosingView, CTabEnclosure& enclosure, const CRectD& frame);

    CTabEnclosure& GetEnclosure() const { return m_enclosure; }

    uint32_t CountDocks() const { return static_cast<uint32_t>(CountSubviews()); }
    CTabDock& GetDock(uint32_t index) const { return static_cast<CTabDock&>(*GetSubview(index)); }
    // An empty one. Who has changed the docks or their panels calls FitToDocks afterwards.
    CTabDock& InsertDock(uint32_t index);
    void RemoveDock(CTabDock& dock);
    void PanelsChanged();  // tells the clients where their panels are now

    // Shares out the enclosure's height, by the docks' present heights or by the weights from the last time.
    // The first one also tells the enclosure.
    void FitToDocks();
    void Layout();
    bool IsFitting() const { return m_isFitting; }  // sizes don't count yet

    TabPanelSizes GetSizes() const;
    void UpdateWeights();

    // While the enclosure changes its height, this dock stretches. The count stands for none of them.
    void SetStretchDock(uint32_t index);
    void ChooseStretchDock();

    // Whether a dock among those can take another height: up to that one, or below it.
    bool CanResizeAbove(uint32_t index) const { return CanResize(0, index + 1); }
    bool CanResizeBelow(uint32_t index) const { return CanResize(index + 1, CountDocks()); }

    void PlaceDocks(double width, const std::vector<double>& heights);

    // While an enclosure takes over the size of its stack, that isn't to change the stack again.
    class KeptSize {
    public:
        explicit KeptSize(CTabStack& stack);
        ~KeptSize();
        KeptSize(const KeptSize&) = delete;
        KeptSize& operator=(const KeptSize&) = delete;

    private:
        CTabStack& m_stack;
        const CMessengerWatch m_watch;
        uint32_t m_binding;
    };

private:
    bool CanResize(uint32_t first, uint32_t end) const;

    CTabEnclosure& m_enclosure;
    bool m_isFitting = false;
};

}  // namespace Velmar
