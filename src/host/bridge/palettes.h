#pragma once

#include "host/suites.h"

namespace Velmar {

// Takes the host's floating palettes and bars away while a dialog is up, and shows those again that it took.
class HostPalettes {
public:
    // The suite, when the host has it, does everything; else the host's windows are looked for.
    void Hide(const PaletteSuite* suite, void* hostWindow);
    void Show(const PaletteSuite* suite, void* hostWindow);

private:
    // Bit n stands for the n-th window of its class, in the system's order.
    uint32_t m_hiddenPalettes = 0;
    uint32_t m_hiddenBars = 0;
};

} // namespace Velmar
