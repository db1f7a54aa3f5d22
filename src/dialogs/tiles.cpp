#include "dialogs/runner.h"
#include "filters/tiles/globals.h"

namespace Project {

ResultCode RunTilesDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
