#include "dialogs/runner.h"
#include "filters/lens_flare/globals.h"

namespace Project {

ResultCode RunLensFlareDialog()
{
    return RunFilterDialog() ? kNoError : kGeneralFailure;
}

}  // namespace Project
