#include "dialogs/runner.h"
#include "filters/ripple/globals.h"

namespace Project {

ResultCode RunRippleDialog()
{
    return RunFilterDialog({}, RippleStoreParameters);
}

}  // namespace Project
