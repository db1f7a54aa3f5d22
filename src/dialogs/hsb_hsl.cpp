#include "dialogs/runner.h"
#include "filters/hsb_hsl/globals.h"

namespace Project {

ResultCode RunHSBHSLDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
