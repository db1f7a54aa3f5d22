#include "dialogs/runner.h"
#include "filters/fibers/globals.h"

namespace Project {

ResultCode RunFibersDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
