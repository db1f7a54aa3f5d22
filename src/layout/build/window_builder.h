#pragma once

#include "layout/build/layout_properties.h"
#include "layout/build/view_builder.h"

namespace Velmar {

// For every class of windows that is made of an owner and a placement.
template <class Window>
class CWindowBuilder : public CWindowBuilderBase {
public:
    using CWindowBuilderBase::CWindowBuilderBase;

    std::unique_ptr<CWindow> CreateWindow(CExecutable* owner, const CLayoutContext& context) override
    {
        return std::make_unique<Window>(owner, GetLayoutWindowPlacement(context));
    }
};

}  // namespace Velmar
