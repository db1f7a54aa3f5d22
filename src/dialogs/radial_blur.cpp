#include "dialogs/runner.h"
#include "filters/radial_blur/globals.h"

namespace Project {

ResultCode RunRadialBlurDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
