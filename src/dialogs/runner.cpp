#include "dialogs/runner.h"

#include "host/frame/filter.h"

namespace Project {

bool RunFilterDialog()
{
    return static_cast<PFilter*>(Velmar::CLumenoFilter::Current())->RunDialog();
}

ResultCode RunFilterDialog(void (*storeParameters)(bool reset))
{
    if (!RunFilterDialog())
        return kUserCancelled;
    storeParameters(false);
    return kNoError;
}

}  // namespace Project
