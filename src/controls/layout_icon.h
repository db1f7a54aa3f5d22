#pragma once

#include "foundation/run/process.h"
#include "imaging/picture/state_icon.h"
#include "layout/build/layout_context.h"

#include <string>

namespace Velmar {

// An icon that a layout text gives to a control. Where the application's ground is dark, the one with "_dbg"
// behind its name takes its place, if there is one.
inline CStateIcon GetLayoutIcon(const CLayoutContext& context, const char* name)
{
    constexpr float kDarkest = 0.47f;  // that the usual icons are for
    if (CProcess::Current()->GetBaseScaleFactor() < kDarkest) {
        const CStateIcon icon = context.GetIcon((std::string(name) + "_dbg").c_str());
        if (icon.GetWidth() > 0)
            return icon;
    }
    return context.GetIcon(name);
}

}  // namespace Velmar
