#include "dialogs/runner.h"

#include "host/bridge/lumeno_error.h"
#include "host/frame/export.h"
#include "host/frame/filter.h"
#include "host/frame/format.h"

namespace Project {

bool RunFilterDialog()
{
    return static_cast<PFilter*>(Velmar::CLumenoFilter::Current())->RunDialog();
}

bool RunFormatDialog()
{
    auto* format = dynamic_cast<PFormat*>(Velmar::CLumenoFormat::Current());
    if (!format)  // only its main is called
        throw Velmar::CLumenoError(kDialogUnavailable);
    return format->RunDialog();
}

bool RunExportDialog()
{
    return static_cast<PExport*>(Velmar::CLumenoExport::Current())->RunDialog();
}

ResultCode RunFilterDialog(void (*storeParameters)(bool reset))
{
    if (!RunFilterDialog())
        return kUserCancelled;
    storeParameters(false);
    return kNoError;
}

}  // namespace Project
