#include "foundation/run/window_services.h"

namespace Velmar {

// There are no windows yet: nothing to hover over, to close, or to take a key.

void TrackHover(const CEventRecord&) {}

void ClearMouseOver() {}

bool OfferToTipsAndPopups(const MSG&)
{
    return true;
}

bool OfferKeyToWindows(CKeyboardMessage&)
{
    return false;
}

void SetApplicationActive(bool) {}

}  // namespace Velmar
