#pragma once

#include "host/suites.h"

#include <vector>

namespace Velmar {

// Takes the host's floating palettes and bars away while a dialog is up, and shows those again that it took.
class HostPalettes {
public:
    // The suite, when the host has it, does everything; else the host's windows are looked for.
    void Hide(const PaletteSuite* suite, void* hostWindow);
    void Show(const PaletteSuite* suite);
    bool AreHidden() const { return m_areHidden; }

private:
    bool m_areHidden = false;
    std::vector<void*> m_hidden;
};

}  // namespace Velmar
