#include "dialogs/runner.h"
#include "filters/deinterlace/globals.h"

namespace Project {

ResultCode RunDeinterlaceDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
