#include "dialogs/runner.h"
#include "filters/wind/globals.h"

namespace Project {

ResultCode RunWindDialog()
{
    return RunFilterDialog({}, WindStoreParameters);
}

}  // namespace Project
