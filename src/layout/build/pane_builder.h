#pragma once

#include "layout/build/view_builder.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CFramePane;

// What the builders of all panes derive from. Its default size only adds the cushions to a size that is given
// or was found, so builders call it last.
template <>
class CPaneBuilder<CPane> : public CPaneBuilderBase {
public:
    explicit CPaneBuilder(const char* className = "CPane")
        : CPaneBuilderBase(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

// Leaves room for the frame around what is in it.
template <>
class CPaneBuilder<CFramePane> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CFramePane")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

}  // namespace Velmar
