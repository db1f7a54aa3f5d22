#pragma once

#include "controls/menu/menu.h"

#include <optional>

namespace Project {

// The zooms that a preview offers: at its zoom panel, and under the right mouse button.
class PZoomMenu : public Velmar::CMenu {
public:
    PZoomMenu();

    // Nothing for a command that isn't one of the menu's.
    static std::optional<double> GetZoom(Velmar::CObjID command);
};

}  // namespace Project
