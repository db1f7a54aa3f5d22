/*
 * Ties the views of a panel to its client. Pane and client can point at each other, and whichever
 * goes first clears the other's pointer. A visible pane writes each new size down in its client,
 * except while the stack is fitting its docks. Panes made from a layout text also take their
 * client's size limits from there.
 */
#include "sheets/tabs/tab_pane.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "sheets/tabs/tab_stack.h"

#include <algorithm>

namespace Velmar {

static ViewPlacement ForPanel(ViewPlacement placement)
{
    placement.options |= kView_Invisible | kView_Target;
    placement.binding = kBind_FixedTopLeft;
    return placement;
}

CTabPanelClient::CTabPanelClient() = default;

CTabPanelClient::~CTabPanelClient()
{
    if (pane)
        pane->SetClient(nullptr);
    // The spare pane is destroyed after this body, and its destructor looks into its client, which
    // is partly gone by then.
    if (sparePane)
        sparePane->SetClient(nullptr);
}

CTabPane::CTabPane(CView& enclosingView, const ViewPlacement& placement, CTabPanelClient* client)
    : CPane(enclosingView, ForPanel(placement))
    , m_client(client)
{
    // The base identifier marks the pane as one that SetPlace may number: at index 2 it becomes
    // the base plus 2.
    if (!GetId())
        SetId(kTab_PaneBase);
}

CTabPane::CTabPane(CTabDock& dock, CTabPanelClient& client)
    : CTabPane(dock, {.frame = dock.GetPaneFrame(client.sizes.size)}, &client)
{
}

CTabPane::~CTabPane()
{
    // The drag holds a reference to this pane, so it has to end first.
    if (auto* dock = GetDock())
        dock->CancelDragOf(*this);
    // The client may have another pane by now, or keep this one only as its spare.
    if (m_client && m_client->pane == this)
        m_client->SetPane(nullptr);
}

CTabDock* CTabPane::GetDock() const
{
    return dynamic_cast<CTabDock*>(GetEnclosingView());
}

// An identifier of its own stays.
void CTabPane::SetPlace(const TabPanelPlace& place)
{
    if (GetId() >= kTab_PaneBase && GetId() < kTab_PaneBase + kTab_RangeSize)
        SetId(kTab_PaneBase + place.index);
    if (m_client)
        m_client->place = place;
}

void CTabPane::Select()
{
    CTabDock* dock = GetDock();
    if (dock && dock->GetCurrentPane() != this)
        dock->ShowPane(*this);
}

// ---- its size --------------------------------------------------------------------------------------------

TabPanelSizes CTabPane::GetSizes() const
{
    const CPointD size = RectSize(GetFrame());
    // Without a client all three sizes are the frame's, which leaves no room for another height.
    return m_client ? m_client->sizes : TabPanelSizes{size, size, size};
}

void CTabPane::StoreSize()
{
    const CTabDock* dock = GetDock();
    if (!m_client || !dock)
        return;
    const CPointD size = RectSize(GetFrame());
    // While the dock is folded away only the width is taken over, so the panel's height outlasts
    // the folding: 206 by 96 with a new width of 220 is stored as 220 by 96.
    m_client->SizeChanged({size.x, dock->IsCollapsed() ? m_client->sizes.size.y : size.y});
}

void CTabPane::FrameChanged(const CRectD& delta)
{
    CPane::FrameChanged(delta);
    const CTabDock* dock = GetDock();
    // Frames set during the fitting are the stack's doing and would overwrite the sizes it works
    // from.
    if (dock && IsVisible() && !dock->GetStack().IsFitting())
        StoreSize();
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CTabPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CTabPane")
    {
    }

    void DefineConstants(CLayoutProperties& layout) override
    {
        layout.SetInteger("kTab_DefaultPanelWidth", 206);
        layout.SetInteger("kTab_DefaultPanelHeight", 96);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        ViewPlacement placement = GetLayoutPlacement(context, parent);
        // Taken from the text's frame before the dock replaces that with its own.
        const CPointD size = RectSize(placement.frame);
        if (const auto* dock = dynamic_cast<CTabDock*>(&parent))
            placement.frame = dock->GetPaneFrame(size);
        auto* client = context.GetClient<CTabPanelClient>();
        if (client) {
            // Limits that the text leaves out equal the size, so such a panel is fixed. A minimum
            // above the maximum wins: height 96 with a minimum of 120 and no maximum gives 120 for
            // both.
            const CPointD minimum = GetLayoutPair(context, "panel_min", size);
            const CPointD maximum = GetLayoutPair(context, "panel_max", size);
            client->sizes = {.size = size,
                             .minimum = minimum,
                             .maximum = {std::max(maximum.x, minimum.x), std::max(maximum.y, minimum.y)}};
        }
        return &MakePane<CTabPane>(parent, placement, client);
    }
};

static CPaneBuilder<CTabPane> s_tabPaneBuilder;

}  // namespace Velmar
