#pragma once
// The builders of the zoom panel and of the combo with it, which differ in their names only.

#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

template <class Pane>
class CZoomBuilder : public CPaneBuilder<CPane> {
public:
    // The constant is the pane's width in a scroll gap.
    CZoomBuilder(const char* className, const char* widthConstant)
        : CPaneBuilder<CPane>(className)
        , m_widthConstant(widthConstant)
    {
    }

    void DefineConstants(CLayoutProperties& layout) override
    {
        layout.SetInteger(m_widthConstant, static_cast<int32_t>(Pane::GetDefaultSize(true).x));
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const CPointD size = Pane::GetDefaultSize(context.GetFlag("in_scroll_gap"));
        context.geometry.width = context.geometry.width.value_or(size.x);
        context.geometry.height = context.geometry.height.value_or(size.y);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<Pane>(parent, GetLayoutPlacement(context, parent), context.GetFlag("in_scroll_gap"));
    }

private:
    const char* m_widthConstant;
};

}  // namespace Velmar
