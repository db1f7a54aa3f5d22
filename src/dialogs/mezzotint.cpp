#include "dialogs/runner.h"
#include "filters/mezzotint/globals.h"

namespace Project {

ResultCode RunMezzotintDialog()
{
    MezzotintGlobals& globals = *mezzotintGlobals;
    if (!RunFilterDialog())
        return kGeneralFailure;
    ParametersOf<MezzotintParameters>(*globals.record).type = globals.type;
    return kNoError;
}

}  // namespace Project
