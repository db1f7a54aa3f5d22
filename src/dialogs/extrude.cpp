#include "dialogs/runner.h"
#include "filters/extrude/globals.h"

namespace Project {

ResultCode RunExtrudeDialog()
{
    return RunFilterDialog() ? kNoError : kUserCancelled;
}

}  // namespace Project
