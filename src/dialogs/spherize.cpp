#include "dialogs/runner.h"
#include "filters/spherize/globals.h"

namespace Project {

ResultCode RunSpherizeDialog()
{
    return RunFilterDialog({}, SpherizeStoreParameters);
}

}  // namespace Project
