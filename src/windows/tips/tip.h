#pragma once

namespace Velmar {

// The help tips of views.
class CTip {
public:
    // For all tips. The host decides whether its user sees any.
    static void EnableTips(bool enable) { s_areEnabled = enable; }
    static bool AreTipsEnabled() { return s_areEnabled; }

private:
    static inline bool s_areEnabled = true;
};

} // namespace Velmar
