#include "dialogs/runner.h"
#include "filters/color_halftone/globals.h"

namespace Project {

ResultCode RunColorHalftoneDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
