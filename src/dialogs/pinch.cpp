#include "dialogs/runner.h"
#include "filters/pinch/globals.h"

namespace Project {

ResultCode RunPinchDialog()
{
    const bool accepted = RunFilterDialog();
    PinchStoreParameters(false);
    return accepted ? kNoError : kUserCancelled;
}

}  // namespace Project
