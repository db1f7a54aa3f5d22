#include "dialogs/runner.h"
#include "filters/twirl/globals.h"

namespace Project {

ResultCode RunTwirlDialog()
{
    const bool accepted = RunFilterDialog();
    TwirlStoreParameters(false);
    return accepted ? kNoError : kUserCancelled;
}

}  // namespace Project
