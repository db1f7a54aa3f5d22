#include "layout/build/window_builder.h"

#include "windows/popup/popup.h"
#include "windows/popup/window_kinds.h"
#include "windows/window/dialog.h"

namespace Velmar {

static CWindowBuilder<CWindow> s_windowBuilder("CWindow");
static CWindowBuilder<CDialog> s_dialogBuilder("CDialog");
static CWindowBuilder<CPopup> s_popupBuilder("CPopup");
static CWindowBuilder<CDocumentWindow> s_documentWindowBuilder("CDocumentWindow");
static CWindowBuilder<CFloater> s_floaterBuilder("CFloater");
static CWindowBuilder<CToolbar> s_toolbarBuilder("CToolbar");
static CWindowBuilder<CAlert> s_alertBuilder("CAlert");

void CWindowBuilderBase::ApplyWindowProperties(CWindow& window, const CLayoutContext& context)
{
    const CPointD size = {context.geometry.width.value_or(0), context.geometry.height.value_or(0)};
    auto state = window.GetWindowState();
    state.SetDefaultSize(size);
    window.SetWindowState(state);
    window.SetContentSize(size.x, size.y);
    if (context.HasProperty("window_title"))
        window.SetTitle(context.GetString("window_title"));
}

}  // namespace Velmar
