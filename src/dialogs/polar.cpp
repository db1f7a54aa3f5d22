#include "dialogs/runner.h"
#include "filters/polar/globals.h"

namespace Project {

ResultCode RunPolarDialog()
{
    return RunFilterDialog({}, PolarStoreParameters);
}

}  // namespace Project
