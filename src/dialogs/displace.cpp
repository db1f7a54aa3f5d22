#include "dialogs/runner.h"
#include "filters/displace/globals.h"
#include "host/bridge/lumeno_error.h"

namespace Project {

ResultCode RunDisplaceDialog()
{
    return RunFilterDialog() ? kNoError : kGeneralFailure;
}

bool ChooseDisplacementMap(Velmar::CFile&)
{
    throw Velmar::CLumenoError(kDialogUnavailable);
}

}  // namespace Project
