/*
 * Creates the windows that layout texts name and gives them their place, size and title. Classes
 * that need only an owner and a placement use the general template, and each static object
 * registers under the string passed to it. ApplyWindowProperties takes the size from the context's
 * geometry, so the layout has to be measured first; a dimension still missing counts as 0.
 */
#include "layout/build/window_builder.h"

#include "windows/mdi/mdi_frame.h"
#include "windows/popup/popup.h"
#include "windows/popup/window_kinds.h"
#include "windows/window/dialog.h"

namespace Velmar {

// The frame takes a third argument, the identifier of its MDI pane. This has to stand before
// s_mdiFrameBuilder, which would otherwise use the general template.
template <>
class CWindowBuilder<CMDIFrame> : public CWindowBuilderBase {
public:
    using CWindowBuilderBase::CWindowBuilderBase;

    std::unique_ptr<CWindow> CreateWindow(CExecutable* owner, const CLayoutContext& context) override
    {
        return std::make_unique<CMDIFrame>(owner, GetLayoutWindowPlacement(context),
                                           context.GetItemId("mdi_id", kMDIFrame_MDIPane));
    }
};

static CWindowBuilder<CWindow> s_windowBuilder("CWindow");
static CWindowBuilder<CDialog> s_dialogBuilder("CDialog");
static CWindowBuilder<CPopup> s_popupBuilder("CPopup");
static CWindowBuilder<CDocumentWindow> s_documentWindowBuilder("CDocumentWindow");
static CWindowBuilder<CFloater> s_floaterBuilder("CFloater");
static CWindowBuilder<CToolbar> s_toolbarBuilder("CToolbar");
static CWindowBuilder<CAlert> s_alertBuilder("CAlert");
static CWindowBuilder<CMDIFrame> s_mdiFrameBuilder("CMDIFrame");

void CWindowBuilderBase::ApplyWindowProperties(CWindow& window, const CLayoutContext& context)
{
    const CPointD size = {context.geometry.width.value_or(0), context.geometry.height.value_or(0)};
    auto state = window.GetWindowState();
    // The size that was saved with the place may be that of another language.
    if (state.GetState() != kWinState_Default)
        state.SetSize(GetLayoutPair(context, "window_size"));
    state.SetDefaultSize(size);
    // Each coordinate is replaced on its own: with only window_position_x given, y stays as the
    // state has it.
    const CPointD& position = state.GetPosition();
    state.SetPosition({context.GetDouble("window_position_x", position.x),
                       context.GetDouble("window_position_y", position.y)});
    window.SetWindowState(state);
    // Follows SetWindowState, so that the layout's size is the last one set.
    window.SetSize(size.x, size.y);
    if (context.HasProperty("window_title"))
        window.SetTitle(context.GetString("window_title"));
}

}  // namespace Velmar
