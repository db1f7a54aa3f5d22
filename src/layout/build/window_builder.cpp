#include "layout/build/window_builder.h"

#include "layout/build/layout_properties.h"

namespace Velmar {

static CWindowBuilder<CWindow> s_windowBuilder;
static CWindowBuilder<CDialog> s_dialogBuilder;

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

std::unique_ptr<CWindow> CWindowBuilder<CWindow>::CreateWindow(CExecutable* owner,
                                                               const CLayoutContext& context)
{
    return std::make_unique<CWindow>(owner, GetLayoutWindowPlacement(context));
}

std::unique_ptr<CWindow> CWindowBuilder<CDialog>::CreateWindow(CExecutable* owner,
                                                               const CLayoutContext& context)
{
    return std::make_unique<CDialog>(owner, GetLayoutWindowPlacement(context));
}

}  // namespace Velmar
