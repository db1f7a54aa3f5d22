#include "dialogs/runner.h"
#include "filters/smart_blur/globals.h"

namespace Project {

ResultCode RunSmartBlurDialog()
{
    return RunFilterDialog({}, SmartBlurStoreParameters);
}

}  // namespace Project
