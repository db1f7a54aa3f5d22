#include "dialogs/runner.h"

#include "host/frame/filter.h"
#include "host/frame/format.h"

namespace Project {

bool RunFilterDialog()
{
    return static_cast<PFilter*>(Velmar::CLumenoFilter::Current())->RunDialog();
}

// Formats without a plug-in class have no dialog.
bool RunFormatDialog()
{
    auto* format = dynamic_cast<PFormat*>(Velmar::CLumenoFormat::Current());
    return format && format->RunDialog();
}

ResultCode RunFilterDialog(void (*storeParameters)(bool reset))
{
    if (!RunFilterDialog())
        return kUserCancelled;
    storeParameters(false);
    return kNoError;
}

}  // namespace Project
